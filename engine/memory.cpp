// Where the heap takes its memory from. The system hands it out page by page, as each is touched for the first time:
// that takes up to 20 microseconds, and the first frame of a screen touches hundreds. Large pages are 512 times as few.
#include <malloc.h>
#include <sys/mman.h>
#include <unistd.h>

#include <cstdint>
#include <cstdlib>

namespace Engine {

static uintptr_t EndOfHeap() { return reinterpret_cast<uintptr_t>(sbrk(0)); }

[[maybe_unused]] static const bool hasLargePages = [] {
  constexpr uintptr_t LargePage = 2 << 20;
  mallopt(M_TOP_PAD, 512 << 20);        // addresses to grow into: only what is used takes memory
  mallopt(M_MMAP_THRESHOLD, 32 << 20);  // pictures lie there, too, instead of in new pages each time
  const uintptr_t first = (EndOfHeap() + LargePage - 1) / LargePage * LargePage;
  void* volatile grown = std::malloc(LargePage);
  std::free(grown);
  return EndOfHeap() > first && madvise(reinterpret_cast<void*>(first), EndOfHeap() - first, MADV_HUGEPAGE) == 0;
}();

}  // namespace Engine
