#include "engine/data/files.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cstdlib>
#include <map>
#include <nlohmann/json.hpp>
#include <set>
#include <sstream>
#include <system_error>

#include "engine/application.h"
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

static std::optional<Path> data;

const Path& Content() {
  static const Path content = FindContent();
  return content;
}

const Path& Data() {
  if (!data) data = PlayersData();
  return *data;
}

Path Private() { return Data().empty() ? Path() : Data() / "private"; }
Path Public() { return Data().empty() ? Path() : Data() / "Repositories"; }

static bool isDeleted = false;  // the player has deleted all that is stored: nothing new joins it
static std::string whyNothingIsStored;

const std::string& WhyNothingIsStored() { return whyNothingIsStored; }

void SetData(Path folder) {
  data = folder.empty() ? folder : std::filesystem::absolute(folder);
  isDeleted = false;
  whyNothingIsStored.clear();
}

namespace {

// A file or folder of the system, closed at the end.
class Descriptor {
 public:
  Descriptor(const Path& path, int flags) : path(path), number(open(path.c_str(), flags | O_CLOEXEC, 0644)) {
    Check(number >= 0);
  }
  ~Descriptor() { close(number); }

  std::string Read() {
    std::string text;
    char buffer[1 << 16];
    ssize_t count;
    while ((count = read(number, buffer, sizeof buffer)) != 0) {
      Check(count > 0 || errno == EINTR);
      if (count > 0) text.append(buffer, count);
    }
    return text;
  }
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

std::map<Path, std::string> due;  // texts by file

}  // namespace

void LockData() {
  std::error_code failed;  // then nothing can be stored, which is told when something should be
  std::filesystem::create_directories(Data(), failed);
  const int folder = open(Data().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);  // stays open as long as the game runs
  if (folder >= 0 && flock(folder, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK)
    throw std::runtime_error(fmt::format("The game is running already, with what is stored in {}.", Data().string()));
}

std::optional<std::string> Read(const Path& file) {
  if (const auto soon = due.find(file); soon != due.end()) return soon->second;
  if (!std::filesystem::exists(file)) return std::nullopt;
  return Descriptor(file, O_RDONLY).Read();
}

// The old text stays until the new one is whole. Which of them a power cut leaves is open until the folder is flushed.
static void Exchange(const Path& file, std::string_view text) {
  Path neighbour = file;
  neighbour += ".new";
  std::filesystem::create_directories(file.parent_path());
  {
    Descriptor descriptor(neighbour, O_WRONLY | O_CREAT | O_TRUNC);
    descriptor.Write(text);
    descriptor.Flush();
  }
  std::filesystem::rename(neighbour, file);
}

static void FlushFolder(const Path& folder) {
  try {
    Descriptor(folder, O_RDONLY | O_DIRECTORY).Flush();
  } catch (const std::system_error&) {  // not every disk can do that, and the new texts count already
  }
}

static void Replace(const Path& file, std::string_view text) {
  Exchange(file, text);
  FlushFolder(file.parent_path());
}

void Write(const Path& file, std::string_view text) {
  Replace(file, text);
  due.erase(file);
}

// --- what is stored

void WriteSoon(const Path& file, std::string text) {
  if (!isDeleted) due[file] = std::move(text);
}

// For the day on which the file is damaged or lost. Until then it isn't needed, so it is written without much care.
static Path CopyOf(Path file) { return file += ".copy"; }
static void ExchangeWithCopy(const Path& file, std::string_view text) {
  Exchange(file, text);
  try {
    const Path copy = CopyOf(file);
    Descriptor(copy, O_WRONLY | O_CREAT | O_TRUNC).Write(text);
  } catch (const std::system_error&) {  // the file itself is whole
  }
}

// Several texts are written into one file first. A game that is killed between them finds it at its next start.
static Path Together() { return Data() / "unfinished"; }
static bool isOurs = false;  // this very game is still writing what stands there

static void WriteTogether() {
  std::map<std::string, std::string> texts;
  for (const auto& [file, text] : due) texts[file.lexically_relative(Data()).string()] = text;
  const std::vector<uint8_t> bytes = nlohmann::json::to_cbor(texts);
  Replace(Together(), {reinterpret_cast<const char*>(bytes.data()), bytes.size()});
  isOurs = true;
}

static void SetAside(const Path& file) {
  Path aside = file;
  aside += ".damaged";
  for (int number = 2; std::filesystem::exists(aside); ++number)
    aside.replace_extension(fmt::format(".damaged{}", number));
  std::error_code failed;
  std::filesystem::rename(file, aside, failed);
  if (failed)
    Log::Warning("{} is damaged and can't be set aside: {}", file.string(), failed.message());
  else
    Log::Warning("{} is damaged; it is now called {}.", file.string(), aside.filename().string());
}

static void FinishWriting() {
  const auto bytes = isOurs ? std::nullopt : Read(Together());
  if (!bytes) return;
  std::map<std::string, std::string> texts;
  try {
    texts = nlohmann::json::from_cbor(*bytes).get<std::map<std::string, std::string>>();
  } catch (const nlohmann::json::exception& problem) {  // then the files are as they were before
    Log::Error("The last moment before the game ended is lost: {}", problem.what());
    return SetAside(Together());
  }
  for (const auto& [name, text] : texts) {
    const Path file = Data() / name;
    ExchangeWithCopy(file, text);
    FlushFolder(file.parent_path());
  }
  std::filesystem::remove(Together());
}

bool WriteDue() {
  if (due.empty()) return true;
  std::string problem;
  const auto attempt = [&](const auto& write) {
    try {
      return write(), true;
    } catch (const std::exception& caught) {
      if (problem.empty()) problem = caught.what();
      return false;
    }
  };
  const bool together = due.size() > 1 || isOurs;
  if (!together || attempt(WriteTogether)) {
    std::set<Path> folders;  // flushed once for all their files, as that takes a disk long
    for (auto next = due.begin(); next != due.end();) {
      const auto one = next++;
      if (!attempt([&] { ExchangeWithCopy(one->first, one->second); })) continue;
      folders.insert(one->first.parent_path());
      due.erase(one);
    }
    std::ranges::for_each(folders, FlushFolder);
    if (together && problem.empty())
      attempt([] {
        std::filesystem::remove(Together());
        isOurs = false;
      });
  }
  if (!problem.empty() && whyNothingIsStored.empty())  // told only once
    Log::Error("What happens can't be stored: {}", problem);
  whyNothingIsStored = problem;
  return problem.empty();
}

// --- deleting it

// Stands there until all is gone: a game that is killed meanwhile goes on with it at its next start.
static Path Deletion() { return Data() / "deleted"; }

static void FinishDeleting() {
  for (const Path& stored : {Private(), Public(), Together()}) std::filesystem::remove_all(stored);
  std::error_code none;  // no folder: nothing was ever stored
  for (const auto& file : std::filesystem::directory_iterator(Data(), none))
    if (file.path().filename().string().starts_with("preferences.json")) std::filesystem::remove(file);
  std::filesystem::remove(Deletion());
}

void DeleteStored() {
  if (Data().empty()) return;
  Log::Guarded("deleting", [] { Replace(Deletion(), ""); });  // a full disk has no room for it, and needs none
  FinishDeleting();
  due.clear();
  isOurs = false;
  isDeleted = true;
}

// --- reading it

static void FinishWhatWasBegun() {
  if (Data().empty()) return;
  if (!isDeleted && std::filesystem::exists(Deletion())) FinishDeleting();
  FinishWriting();
}

std::optional<std::string> ReadStored(const Path& file) {
  try {
    FinishWhatWasBegun();
    return Read(file);
  } catch (const std::exception& problem) {
    Application::Quit(fmt::format("What is stored can't be read: {}", problem.what()));
    throw;
  }
}

static Path Losses() { return Private() / "lost"; }  // a name in each line

std::vector<std::string> LostFiles() {
  std::vector<std::string> names;
  std::istringstream lines(Data().empty() ? "" : Read(Losses()).value_or(""));
  for (std::string name; std::getline(lines, name);) names.push_back(name);
  return names;
}

void ForgetLostFiles() { WriteSoon(Losses(), ""); }

bool ReadStored(const Path& file, const std::function<void(std::string_view text)>& read) {
  if (file.empty()) return false;  // kept in memory alone
  bool isDamaged = false;
  for (const Path& source : {file, CopyOf(file)}) {
    const auto text = ReadStored(source);
    if (!text) continue;
    try {
      read(*text);
      if (source != file) WriteSoon(file, *text);
      return true;
    } catch (...) {
      Log::Caught(source.filename().string());
      SetAside(source);
      isDamaged = true;
    }
  }
  if (isDamaged) WriteSoon(Losses(), Read(Losses()).value_or("") + file.filename().string() + "\n");
  return false;
}

}  // namespace Engine::Files
