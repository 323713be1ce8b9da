// Loaded into a real program with LD_PRELOAD, this stands between it and the C library and carries out a FaultPlan.

#include "tests/journeys/losses/preload/FaultPlan.h"

#include <algorithm>
#include <cerrno>
#include <csignal>
#include <cstdarg>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <ctime>

#include <dirent.h>
#include <dlfcn.h>
#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

/// The function that this library's own of that name hides.
#define HIDDEN(name) reinterpret_cast<decltype(&name)>(dlsym(RTLD_NEXT, #name))

namespace {

using tessarine::test::FaultPlan;

FaultPlan* mapPlan() {
    const char* path = std::getenv(tessarine::test::kFaultPlanVariable);
    const int file = path ? open(path, O_RDWR) : -1;
    if (file < 0)
        return nullptr;
    void* memory = mmap(nullptr, sizeof(FaultPlan), PROT_READ | PROT_WRITE, MAP_SHARED, file, 0);
    close(file);
    return memory == MAP_FAILED ? nullptr : static_cast<FaultPlan*>(memory);
}

FaultPlan* const plan = mapPlan();

bool isWatched(int file);

bool isWatched(const char* path) {
    // A folder that a program holds goes by its number.
    int folder = 0;
    if (plan && std::sscanf(path, "/proc/self/fd/%d/", &folder) == 1)
        return isWatched(folder);
    return plan && std::strncmp(path, plan->folder, std::strlen(plan->folder)) == 0;
}

bool isWatched(int file) {
    char link[32];
    char path[PATH_MAX] = {};
    std::snprintf(link, sizeof link, "/proc/self/fd/%d", file);
    return readlink(link, path, sizeof path - 1) > 0 && isWatched(path);
}

void delay() {
    ++plan->operations;
    constexpr long kNanoseconds = 1000;
    const timespec pause{0, plan->delayMicroseconds * kNanoseconds};
    if (pause.tv_nsec > 0)
        clock_nanosleep(CLOCK_MONOTONIC, 0, &pause, nullptr);
}

/// For a look at a file, which only takes its time.
void look(const char* path) {
    if (path && isWatched(path))
        delay();
}

bool isDeadlyStep() {
    delay();
    return plan->steps++ == plan->deadlyStep;
}

void die() {
    plan->struck = true;
    kill(getpid(), SIGKILL);
}

void step(auto file) {
    if (isWatched(file) && isDeadlyStep())
        die();
}

/// How many of `size` bytes at `offset` the disk has room for. Overwriting takes none.
std::int64_t takeRoom(int file, std::int64_t offset, std::int64_t size) {
    struct stat status {};
    fstat(file, &status);
    const std::int64_t growth = std::clamp<std::int64_t>(offset + size - status.st_size, 0, size);
    const std::int64_t granted = std::clamp<std::int64_t>(plan->capacity - plan->usedBytes, 0, growth);
    plan->usedBytes += granted;
    return size - growth + granted;
}

/// `writeFirst` writes that many of the bytes. As with a real disk, a write is cut short and only the next one fails.
ssize_t writeStep(int file, std::int64_t offset, std::size_t size, auto writeFirst) {
    if (isDeadlyStep()) {
        constexpr std::size_t kShortestTorn = 64;
        writeFirst(size < kShortestTorn ? 0 : size * plan->tornPercent / 100);
        die();
    }
    const auto fitting = static_cast<std::size_t>(takeRoom(file, offset, static_cast<std::int64_t>(size)));
    if (fitting == size)
        return writeFirst(size);
    plan->struck = true;
    const ssize_t written = fitting > 0 ? writeFirst(fitting) : -1;
    errno = ENOSPC;
    return written;
}

} // namespace

extern "C" {

ssize_t write(int file, const void* bytes, std::size_t size) {
    static const auto hidden = HIDDEN(write);
    const auto writeFirst = [&](std::size_t count) { return hidden(file, bytes, count); };
    return isWatched(file) ? writeStep(file, lseek(file, 0, SEEK_CUR), size, writeFirst) : writeFirst(size);
}

ssize_t pwrite64(int file, const void* bytes, std::size_t size, off64_t offset) {
    static const auto hidden = HIDDEN(pwrite64);
    const auto writeFirst = [&](std::size_t count) { return hidden(file, bytes, count, offset); };
    return isWatched(file) ? writeStep(file, offset, size, writeFirst) : writeFirst(size);
}

/// The C library's own calls of `write` cannot be stood in for, so a stream is watched here.
std::size_t fwrite(const void* items, std::size_t itemSize, std::size_t count, std::FILE* stream) {
    static const auto hidden = HIDDEN(fwrite);
    if (itemSize == 0 || !isWatched(fileno(stream)))
        return hidden(items, itemSize, count, stream);
    const ssize_t written = writeStep(fileno(stream), std::ftell(stream), itemSize * count, [&](std::size_t size) {
        const std::size_t taken = hidden(items, 1, size, stream);
        return std::fflush(stream) == 0 ? static_cast<ssize_t>(taken) : -1;
    });
    return std::max<ssize_t>(written, 0) / itemSize;
}

int fsync(int file) {
    step(file);
    return HIDDEN(fsync)(file);
}

int fdatasync(int file) {
    step(file);
    return HIDDEN(fdatasync)(file);
}

int rename(const char* from, const char* to) noexcept {
    step(to);
    return HIDDEN(rename)(from, to);
}

int unlink(const char* path) noexcept {
    step(path);
    return HIDDEN(unlink)(path);
}

int remove(const char* path) noexcept {
    step(path);
    return HIDDEN(remove)(path);
}

int link(const char* from, const char* to) noexcept {
    step(to);
    return HIDDEN(link)(from, to);
}

int open64(const char* path, int flags, ...) {
    va_list rest;
    va_start(rest, flags);
    const auto mode = (flags & (O_CREAT | O_TMPFILE)) != 0 ? va_arg(rest, mode_t) : 0;
    va_end(rest);
    // A program that makes a file so counts on nobody else having it.
    if ((flags & O_EXCL) != 0)
        step(path);
    else
        look(path);
    return HIDDEN(open64)(path, flags, mode);
}

int open(const char* path, int flags, ...) __attribute__((alias("open64")));

std::FILE* fopen(const char* path, const char* mode) {
    look(path);
    return HIDDEN(fopen)(path, mode);
}

std::FILE* fdopen(int file, const char* mode) noexcept {
    if (isWatched(file))
        delay();
    return HIDDEN(fdopen)(file, mode);
}

int statx(int folder, const char* path, int flags, unsigned mask, struct statx* result) noexcept {
    look(path);
    return HIDDEN(statx)(folder, path, flags, mask, result);
}

DIR* opendir(const char* path) {
    look(path);
    return HIDDEN(opendir)(path);
}

/// An editor takes over the lock files of a killed one after eight seconds of short pauses, which no test can spare.
/// On a slow disk a colleague's lock is worth the wait.
int nanosleep(const timespec* pause, timespec* rest) {
    constexpr long kLongestNanoseconds = 500'000;
    const bool isFull = plan && plan->delayMicroseconds > 0;
    const timespec shortened{pause->tv_sec, isFull ? pause->tv_nsec : std::min(pause->tv_nsec, kLongestNanoseconds)};
    return HIDDEN(nanosleep)(&shortened, rest);
}

} // extern "C"
