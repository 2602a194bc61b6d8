#include "tests/killed-games.h"

#include <fcntl.h>
#include <signal.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <climits>

static int filesLeft = INT_MAX;
static std::function<void()> lookBefore;

void Talvero::KillAfterFiles(int count) { filesLeft = count; }
void Talvero::BeforeEachFile(std::function<void()> look) { lookBefore = std::move(look); }

// Each file that is written takes the place of the one before by this call.
extern "C" int rename(const char* from, const char* to) noexcept {
  if (filesLeft-- <= 0) kill(getpid(), SIGKILL);
  if (lookBefore) lookBefore();
  return static_cast<int>(syscall(SYS_renameat, AT_FDCWD, from, AT_FDCWD, to));
}
