#include "ui/error-clipboard.h"

#include <execinfo.h>

#include "engine/data/assets.h"
#include "engine/data/describe.h"
#include "engine/input.h"
#include "engine/log.h"
#include "engine/time.h"
#include "engine/window.h"

namespace Talvero::UI {

// The calls that led here, the latest first: "build/dev/drenwick(+0x1f2a40)", which addr2line turns into a line of the
// source.
static std::vector<std::string> StackTrace() {
  constexpr int Listening = 7;  // calls in a development build that only bring the error here
  void* calls[32];
  const int count = backtrace(calls, std::size(calls));
  char** names = backtrace_symbols(calls, count);
  std::vector<std::string> trace(names + std::min(Listening, count), names + count);
  std::free(names);
  return trace;
}

void ErrorClipboardHelper::OnCreated() {
  notice->SetActive(false);
  Log::TellErrors([self = Ref<ErrorClipboardHelper>(this)](std::string_view text) {
    if (self) self->Hear(std::string(text), StackTrace());
  });
}

void ErrorClipboardHelper::Hear(const std::string& condition, const std::vector<std::string>& stackTrace) {
  lastErrorTime = Time::UnscaledNow();
  for (Entry& entry : logs)
    if (entry.condition == condition) return void(++entry.count);
  const auto end = stackTrace.begin() + std::min<size_t>(linesPerStackTrace, stackTrace.size());
  logs.push_back({condition, fmt::format("{}", fmt::join(stackTrace.begin(), end, "\n")), 1});
}

bool ErrorClipboardHelper::ShouldShow() const {
  return !logs.empty() && Time::UnscaledNow() - lastErrorTime < retentionSeconds;
}

void ErrorClipboardHelper::Update() {
  notice->SetActive(ShouldShow());
  if (ShouldShow() && Input::Tapped()) Window::CopyText(Report());
}

std::string ErrorClipboardHelper::Report() const {
  std::string report;
  for (size_t i = 0; i < std::min<size_t>(maxLogsToCopy, logs.size()); ++i)
    report += fmt::format("{}{} x {} \n {}", i ? "\n\n" : "", logs[i].condition, logs[i].count, logs[i].stackTrace);
  return report;
}

void WatchForErrors() { KeepAcrossScenes(Clone(Assets::NeedTemplate("error-notice"))); }

REGISTER(ErrorClipboardHelper)

}  // namespace Talvero::UI
