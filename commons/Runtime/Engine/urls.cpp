#include "commons/Runtime/Engine/urls.h"

#include <boost/url/encode.hpp>
#include <boost/url/rfc/unreserved_chars.hpp>

namespace Talvero::Commons {

std::string EscapeString(std::string_view text) { return boost::urls::encode(text, boost::urls::unreserved_chars); }

}  // namespace Talvero::Commons
