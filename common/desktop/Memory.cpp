/*
 * Sets two limits of glibc's allocator; with another C library it does nothing.
 */
#include "common/desktop/Memory.h"

#include <algorithm>
#include <cstdlib>

#ifdef __GLIBC__
#include <malloc.h>
#endif

namespace tessarine {

void keepFreedMemory([[maybe_unused]] int megabytes) {
#ifdef __GLIBC__
    constexpr int kMegabyte = 1 << 20;
    // The library takes no more.
    constexpr int kHighestThreshold = 32;
    // With 64, the first limit becomes 32 MiB and the second 64.
    mallopt(M_MMAP_THRESHOLD, std::min(megabytes, kHighestThreshold) * kMegabyte);
    mallopt(M_TRIM_THRESHOLD, megabytes * kMegabyte);
#endif
}

} // namespace tessarine
