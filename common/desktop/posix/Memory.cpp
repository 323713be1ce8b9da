/*
 * Makes malloc hold on to freed memory instead of returning it to the system.
 */
#include "common/desktop/Memory.h"

#include <algorithm>
#include <malloc.h>

namespace tessarine {

void keepFreedMemory(int megabytes) {
    constexpr int kMegabyte = 1 << 20;
    // The library takes no more.
    constexpr int kHighestThreshold = 32;
    // With 64 given, this is 32 MB and the next 64 MB.
    mallopt(M_MMAP_THRESHOLD, std::min(megabytes, kHighestThreshold) * kMegabyte);
    mallopt(M_TRIM_THRESHOLD, megabytes * kMegabyte);
}

} // namespace tessarine
