#include "engine/heap.h"

#include <cstdlib>
#include <filesystem>

#ifdef __GLIBC__
#include <malloc.h>
#include <unistd.h>

namespace game {
namespace {

// They spare a software driver most of the time that new textures take. The library reads the wish only when
// a program starts, so this one starts again, before it has done anything else.
[[gnu::constructor(101)]] void StartWithLargePages(int, char** argv) {
  constexpr const char* kWishes = "GLIBC_TUNABLES";
  if (std::getenv(kWishes)) return;
  std::error_code unknown;
  const std::filesystem::path program = std::filesystem::read_symlink("/proc/self/exe", unknown);
  if (unknown) return;
  setenv(kWishes, "glibc.malloc.hugetlb=1", 1);
  execv(program.c_str(), argv);
}

}  // namespace

void SetUpHeap() {
  // Or the heap, and that of each decoding thread, keeps the pixels of every image that was ever loaded.
  mallopt(M_MMAP_THRESHOLD, 256 << 10);
  mallopt(M_ARENA_MAX, 2);
  // A software driver takes and frees some megabytes for each call, which the system would take back each
  // time.
  mallopt(M_TRIM_THRESHOLD, 32 << 20);
}

void TrimHeap() { malloc_trim(0); }

}  // namespace game
#else
void game::SetUpHeap() {}
void game::TrimHeap() {}
#endif
