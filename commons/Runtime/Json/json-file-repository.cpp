/*
 * Gives a kind of record its file and a copy beside it: Read and Write work on the file, while
 * Keep, ForgetKept and RestoreKept make the copy, drop it and put it back.
 */
#include "commons/Runtime/Json/json-file-repository.h"

#include "engine/data/files.h"

namespace Talvero::Commons::inline Persistence {

static std::filesystem::path Checked(const std::filesystem::path& directory) {
  if (directory.has_extension())
    throw std::invalid_argument("Directory path " + directory.string() + " looks like a file path, please check");
  return directory;
}

// An empty directory leaves both paths empty, which IsKept reports. backup is made from path, so
// path must be declared first.
RecordFile::RecordFile(const std::filesystem::path& directory, const std::string& recordName)
    : path(directory.empty() ? directory : Checked(directory) / (recordName + "_Store.json")),
      backup(path.empty() ? std::string() : path.string() + ".backup") {}

bool RecordFile::Exists() const { return Files::Read(path).has_value(); }

void RecordFile::Read(const std::function<void(std::string_view text)>& read) const { Files::ReadStored(path, read); }

void RecordFile::Write(std::string text) const { Files::WriteSoon(path, std::move(text)); }

void RecordFile::Keep(std::string_view text) const { Files::Write(backup, text); }
void RecordFile::ForgetKept() const { std::filesystem::remove(backup); }
void RecordFile::RestoreKept() const {
  if (const auto kept = Files::Read(backup)) Files::Write(path, *kept);
  // Runs without a copy too, as removing a file that isn't there does nothing.
  ForgetKept();
}

}  // namespace Talvero::Commons::inline Persistence
