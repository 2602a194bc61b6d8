#include "platform/crash-reports.h"

#include <unistd.h>

#include <csignal>

#include "engine/log.h"

namespace Talvero::Platform {

// Put together in advance: a program that has crashed can only write it.
static std::string report;

static void WriteReport(int signal) {
  [[maybe_unused]] const ssize_t written = write(STDERR_FILENO, report.data(), report.size());
  raise(signal);  // and now crash as always
}

void CrashReports::Initialize() {
  Log::TellCaught([own = weak_from_this()](std::string_view what) {
    if (const auto self = std::dynamic_pointer_cast<CrashReports>(own.lock())) self->LogException(what);
  });
  for (const int signal : {SIGSEGV, SIGABRT, SIGBUS, SIGFPE, SIGILL}) {
    struct sigaction present {};
    sigaction(signal, nullptr, &present);
    if (present.sa_handler != SIG_DFL) continue;  // a debugging tool tells more
    struct sigaction wanted {};
    wanted.sa_handler = WriteReport;
    wanted.sa_flags = static_cast<int>(SA_RESETHAND);
    sigaction(signal, &wanted, nullptr);
  }
}

void CrashReports::SetKey(std::string_view key, std::string_view value) {
  keys[std::string(key)] = value;
  Write();
}

void CrashReports::LogException(std::string_view what) {
  caught.emplace_back(what.substr(0, 500));
  if (caught.size() > 10) caught.pop_front();
  Write();
}

void CrashReports::Write() const {
  std::string text = "The game has crashed. What it did last:\n";
  for (const auto& [name, what] : keys) text += fmt::format("  {}: {}\n", name, what);
  for (const std::string& what : caught) text += fmt::format("  went wrong before: {}\n", what);
  report = std::move(text);
}

}  // namespace Talvero::Platform
