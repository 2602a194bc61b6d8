#include "engine/drawing/picture-cache.h"

#include <SDL2/SDL_timer.h>

#include <cstdlib>
#include <fstream>
#include <mutex>

namespace Engine::PictureCache {

namespace fs = std::filesystem;

fs::path Folder() {
  if (const char* cache = std::getenv("XDG_CACHE_HOME"); cache && *cache) return fs::path(cache) / "drenwick/pictures";
  const char* home = std::getenv("HOME");
  return fs::path(home ? home : "/tmp") / ".cache/drenwick/pictures";
}

// --- files: our pictures are flat, so most pixels are the same as the one before

// A length and a pixel that is repeated so often, or a negative length and so many different ones.
static std::vector<int32_t> Packed(std::span<const uint32_t> pixels) {
  constexpr size_t None = SIZE_MAX;
  std::vector<int32_t> packed;
  size_t different = None;  // where the length of those that differ stands
  for (size_t i = 0, end; i < pixels.size(); i = end) {
    for (end = i + 1; end < pixels.size() && pixels[end] == pixels[i]; ++end) continue;
    const auto length = int32_t(end - i), pixel = int32_t(pixels[i]);
    if (length > 2) {
      packed.insert(packed.end(), {length, pixel});
      different = None;
      continue;
    }
    if (different == None) {
      different = packed.size();
      packed.push_back(0);
    }
    packed[different] -= length;
    packed.insert(packed.end(), length, pixel);
  }
  return packed;
}

static bool Unpack(std::span<const int32_t> packed, std::span<uint32_t> pixels) {
  while (packed.size() > 1) {
    const bool isRepeated = packed[0] > 0;
    const size_t length = size_t(std::abs(int64_t(packed[0]))), taken = isRepeated ? 1 : length;
    packed = packed.subspan(1);
    if (length == 0 || length > pixels.size() || taken > packed.size()) return false;
    if (isRepeated)
      std::fill_n(pixels.begin(), length, uint32_t(packed[0]));
    else
      std::copy_n(packed.begin(), length, pixels.begin());
    packed = packed.subspan(taken);
    pixels = pixels.subspan(length);
  }
  return pixels.empty();
}

// --- the folder

struct Kept {
  fs::path file;
  fs::file_time_type used;
  uintmax_t bytes;
};

static std::vector<Kept> All() {
  std::vector<Kept> all;
  std::error_code failed;
  for (const fs::directory_entry& entry : fs::directory_iterator(Folder(), failed)) {
    const Kept kept{entry.path(), entry.last_write_time(failed), entry.file_size(failed)};
    if (!failed) all.push_back(kept);  // another game may have deleted it
  }
  return all;
}

static uintmax_t BytesOf(std::span<const Kept> all) {
  uintmax_t bytes = 0;
  for (const Kept& kept : all) bytes += kept.bytes;
  return bytes;
}

// Down to three quarters, so that it needn't be done for each new picture.
static uintmax_t DeleteOldest() {
  std::vector<Kept> all = All();
  std::ranges::sort(all, [](const Kept& a, const Kept& b) { return a.used < b.used; });
  uintmax_t bytes = BytesOf(all);
  std::error_code failed;
  for (const Kept& kept : all) {
    if (bytes <= MostBytes / 4 * 3) break;
    if (fs::remove(kept.file, failed)) bytes -= kept.bytes;
  }
  return bytes;
}

bool Read(const std::string& name, std::span<uint32_t> pixels) {
  const fs::path file = Folder() / name;
  std::ifstream kept(file, std::ios::binary | std::ios::ate);
  if (!kept) return false;
  thread_local std::vector<int32_t> packed;
  packed.resize(size_t(kept.tellg()) / sizeof(int32_t));
  kept.seekg(0).read(reinterpret_cast<char*>(packed.data()), std::streamsize(packed.size() * sizeof(int32_t)));
  std::error_code failed;
  fs::last_write_time(file, fs::file_time_type::clock::now(), failed);
  return kept && Unpack(packed, pixels);
}

void Write(const std::string& name, std::span<const uint32_t> pixels) {
  const std::vector<int32_t> packed = Packed(pixels);
  std::error_code failed;
  fs::create_directories(Folder(), failed);
  const fs::path partial = Folder() / fmt::format("{}.{}", name, SDL_GetPerformanceCounter());
  std::ofstream(partial, std::ios::binary)
      .write(reinterpret_cast<const char*>(packed.data()), std::streamsize(packed.size() * sizeof(int32_t)));
  fs::rename(partial, Folder() / name, failed);

  static std::mutex counting;
  const std::lock_guard lock(counting);
  static uintmax_t bytes = BytesOf(All());
  bytes += packed.size() * sizeof(int32_t);
  if (bytes > MostBytes) bytes = DeleteOldest();
}

}  // namespace Engine::PictureCache
