#include "commons/Runtime/Utilities/Hashing/hashing.h"

#include <boost/locale/encoding_utf.hpp>
#include <boost/uuid/detail/md5.hpp>

namespace Talvero::Commons::inline Utilities {

// Takes whole seeds at a time, where the published hash takes bytes.
uint32_t FNV1::ComputeHash(std::initializer_list<uint32_t> seeds) {
  uint32_t hash = 0x811c9dc5;
  for (uint32_t seed : seeds) hash = (hash ^ seed) * 0x01000193;
  return hash;
}

uint32_t HashingUtilities::Djb2(std::string_view text) {
  uint32_t hash = 5381;
  for (char16_t unit : boost::locale::conv::utf_to_utf<char16_t>(text.data(), text.data() + text.size()))
    hash = hash * 33 + unit;
  return hash;
}

uint32_t StringUtility::AsUintSeed(std::string_view source) {
  boost::uuids::detail::md5 md5;
  md5.process_bytes(source.data(), source.size());
  boost::uuids::detail::md5::digest_type words;
  md5.get_digest(words);
  // The last word never took part, and seeds must stay what they are.
  return __builtin_bswap32(words[0] ^ words[1] ^ words[2]);
}

}  // namespace Talvero::Commons::inline Utilities
