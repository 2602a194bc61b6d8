// For developers: when something goes wrong, a notice tells so for a few seconds, and a tap copies what it was.
#pragma once

#include "commons/talvero.h"
#include "engine/ui/ui.h"

namespace Talvero::UI {

class ErrorClipboardHelper : public Component {
 public:
  Ref<SceneObject> notice;
  float retentionSeconds = 3;  // that it is shown after the last error
  int linesPerStackTrace = 3, maxLogsToCopy = 5;

  void OnCreated() override;
  void Update() override;
  void Hear(const std::string& condition, const std::vector<std::string>& stackTrace);
  std::string Report() const;  // each error once, with how often it came
  DESCRIBE(ErrorClipboardHelper, (Component), notice, retentionSeconds, linesPerStackTrace, maxLogsToCopy)

 private:
  struct Entry {
    std::string condition, stackTrace;
    int count;
  };
  bool ShouldShow() const;

  std::vector<Entry> logs;
  double lastErrorTime = 0;
};

void WatchForErrors();  // until the game ends

}  // namespace Talvero::UI
