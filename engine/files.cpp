#include "engine/files.h"

#include <fcntl.h>
#include <unistd.h>

#include <cstdlib>
#include <fstream>
#include <system_error>

#include "engine/log.h"

namespace Engine::Files {

static Path FindContent() {
  const Path program = std::filesystem::read_symlink("/proc/self/exe");
  for (Path folder = program.parent_path(); folder != folder.root_path(); folder = folder.parent_path()) {
    if (std::filesystem::is_directory(folder / "content")) return folder / "content";
  }
  throw std::runtime_error(fmt::format("There is no folder \"content\" beside or above {}.", program.string()));
}

static Path PlayersData() {
  if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data) return Path(data) / "drenwick";
  if (const char* home = std::getenv("HOME"); home && *home) return Path(home) / ".local/share/drenwick";
  throw std::runtime_error("Neither XDG_DATA_HOME nor HOME tells where to store files; use --data.");
}

static Path data;

const Path& Content() {
  static const Path content = FindContent();
  return content;
}

const Path& Data() {
  if (data.empty()) data = PlayersData();
  return data;
}

Path Private() { return Data() / "private"; }

void SetData(Path folder) { data = std::filesystem::absolute(folder); }

std::optional<std::string> Read(const Path& file) {
  if (!std::filesystem::exists(file)) return std::nullopt;
  std::string text(std::filesystem::file_size(file), '\0');
  if (!std::ifstream(file, std::ios::binary).read(text.data(), text.size()))
    throw std::runtime_error(fmt::format("{} can't be read.", file.string()));
  return text;
}

namespace {

// A file or folder of the system, closed at the end.
class Descriptor {
 public:
  Descriptor(const Path& path, int flags) : path(path), number(open(path.c_str(), flags | O_CLOEXEC, 0644)) {
    Check(number >= 0);
  }
  ~Descriptor() { close(number); }

  void Write(std::string_view text) {
    while (!text.empty()) {
      const ssize_t written = write(number, text.data(), text.size());
      Check(written >= 0 || errno == EINTR);
      if (written > 0) text.remove_prefix(written);
    }
  }
  void Flush() { Check(fsync(number) == 0); }

 private:
  void Check(bool fine) const {
    if (!fine) throw std::system_error(errno, std::generic_category(), path.string());
  }
  const Path& path;
  int number;
};

}  // namespace

void Write(const Path& file, std::string_view text) {
  const Path folder = file.parent_path();
  Path neighbour = file;
  neighbour += ".new";
  std::filesystem::create_directories(folder);
  {
    Descriptor descriptor(neighbour, O_WRONLY | O_CREAT | O_TRUNC);
    descriptor.Write(text);
    descriptor.Flush();
  }
  std::filesystem::rename(neighbour, file);
  Descriptor(folder, O_RDONLY | O_DIRECTORY).Flush();
}

void SetAside(const Path& file) {
  Path aside = file;
  aside += ".damaged";
  std::filesystem::rename(file, aside);
  Log::Warning("{} is damaged; it is now called {}.", file.string(), aside.filename().string());
}

}  // namespace Engine::Files
