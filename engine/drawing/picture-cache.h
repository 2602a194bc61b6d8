// Pictures as they were drawn, kept on the disk for the next start. What wasn't used for the longest time goes first.
#pragma once

#include <cstdint>
#include <filesystem>
#include <span>
#include <string>

namespace Engine::PictureCache {

constexpr uintmax_t MostBytes = 40'000'000;

std::filesystem::path Folder();

// Several threads may call both.
bool Read(const std::string& name, std::span<uint32_t> pixels);
void Write(const std::string& name, std::span<const uint32_t> pixels);  // a full or read-only disk costs time, no more

}  // namespace Engine::PictureCache
