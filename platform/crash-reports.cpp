#include "platform/crash-reports.h"

#include <unistd.h>

#include <csignal>

namespace Talvero::Platform {

// Ready to be written: who has crashed can't put anything together any more.
static std::string report;

static void WriteReport(int signal) {
  [[maybe_unused]] const ssize_t written = write(STDERR_FILENO, report.data(), report.size());
  raise(signal);  // and now crash as always
}

void CrashReports::Initialize() {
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
  std::string text = "The game has crashed. What it did last:\n";
  for (const auto& [name, what] : keys) text += fmt::format("  {}: {}\n", name, what);
  report = std::move(text);
}

}  // namespace Talvero::Platform
