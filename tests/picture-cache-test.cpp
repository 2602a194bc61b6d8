/*
 * Checks that cached pictures come back unchanged, that missing or damaged files are refused, and
 * that the cache stays within its size limit. The fixture points XDG_CACHE_HOME at a folder named
 * after the process, emptied before and after each test, then restores the variable.
 */
#include "engine/drawing/picture-cache.h"

#include <fmt/format.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <cstdlib>
#include <random>

#include "engine/data/files.h"

namespace Engine {
namespace {

struct PictureCacheTest : testing::Test {
  PictureCacheTest() {
    std::filesystem::remove_all(folder);
    setenv("XDG_CACHE_HOME", folder.c_str(), true);
  }
  ~PictureCacheTest() override {
    before ? setenv("XDG_CACHE_HOME", before->c_str(), true) : unsetenv("XDG_CACHE_HOME");
    std::filesystem::remove_all(folder);
  }
  static std::vector<uint32_t> Noise(size_t size) {
    std::vector<uint32_t> pixels(size);
    // The fixed seed gives equal pixels for equal sizes, with hardly any repeats to shorten.
    std::generate(pixels.begin(), pixels.end(), std::mt19937(1));
    return pixels;
  }

  const char* was = std::getenv("XDG_CACHE_HOME");
  // Copied, since setenv may invalidate the pointer from getenv. Members are initialised before
  // the constructor body changes the variable.
  const std::optional<std::string> before = was ? std::optional<std::string>(was) : std::nullopt;
  // Of its own: several of these programs may run at once.
  const std::filesystem::path folder =
      std::filesystem::temp_directory_path() / fmt::format("drenwick-picture-cache-test-{}", getpid());
};

TEST_F(PictureCacheTest, KeepsEveryPixel) {
  std::vector<uint32_t> picture(500, 0xff2b1b3d);
  // Short runs of 2, 1, 4, 1 and 2 pixels between two long ones.
  for (const uint32_t pixel : {1u, 1u, 2u, 3u, 3u, 3u, 3u, 0u, 5u, 5u}) picture.push_back(pixel);
  picture.insert(picture.end(), 400, 0);
  // The name stays the same, so 910, 300 and then 1 pixel must each fully replace the last.
  for (const std::vector<uint32_t>& pixels : {picture, Noise(300), std::vector<uint32_t>{7}}) {
    PictureCache::Write("picture", pixels);
    std::vector<uint32_t> read(pixels.size());
    ASSERT_TRUE(PictureCache::Read("picture", read));
    EXPECT_EQ(read, pixels);
  }
}

TEST_F(PictureCacheTest, DrawsDamagedPicturesAnew) {
  std::vector<uint32_t> pixels(300);
  EXPECT_FALSE(PictureCache::Read("picture", pixels));
  PictureCache::Write("picture", Noise(300));
  const std::string whole = *Files::Read(PictureCache::Folder() / "picture");
  // Empty, cut short, with surplus data at the end, and zeros as long as 300 raw pixels.
  for (const std::string& damaged : {std::string(), whole.substr(0, 600), whole + whole, std::string(1200, '\0')}) {
    Files::Write(PictureCache::Folder() / "picture", damaged);
    EXPECT_FALSE(PictureCache::Read("picture", pixels));
  }
}

TEST_F(PictureCacheTest, ForgetsWhatWasUsedLongestAgo) {
  const std::vector<uint32_t> large = Noise(1'000'000);
  std::vector<uint32_t> read(large.size());
  uintmax_t bytes = 0;
  for (int i = 0; i < 15; ++i) {
    PictureCache::Write(std::to_string(i), large);
    // Reading "0" after each write keeps it recent, which leaves "1" as the longest unused.
    EXPECT_TRUE(PictureCache::Read("0", read)) << "used all the time";
  }
  for (const auto& file : std::filesystem::directory_iterator(PictureCache::Folder())) bytes += file.file_size();
  EXPECT_LE(bytes, PictureCache::MostBytes);
  EXPECT_FALSE(PictureCache::Read("1", read));
  EXPECT_TRUE(PictureCache::Read("14", read));
}

}  // namespace
}  // namespace Engine
