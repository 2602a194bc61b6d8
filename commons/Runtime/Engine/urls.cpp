/*
 * Percent-encodes all but the unreserved characters. As a path "a b/c" gives "a%20b/c", as a plain
 * text "a%20b%2Fc".
 */
#include "commons/Runtime/Engine/urls.h"

#include <boost/url/encode.hpp>
#include <boost/url/rfc/unreserved_chars.hpp>

namespace Talvero::Commons {

std::string EscapeString(std::string_view text) { return boost::urls::encode(text, boost::urls::unreserved_chars); }

std::string EscapePath(std::string_view path) {
  return boost::urls::encode(path, boost::urls::unreserved_chars + boost::urls::grammar::lut_chars('/'));
}

}  // namespace Talvero::Commons
