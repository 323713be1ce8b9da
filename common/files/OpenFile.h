#pragma once

// How a file is opened on every system: with any name, byte for byte, and never in the way of another program that
// replaces or removes it meanwhile.

#include <cstdint>
#include <cstdio>
#include <filesystem>
#include <memory>
#include <system_error>

namespace tessarine {

struct FileCloser {
    void operator()(std::FILE* file) const { std::fclose(file); }
};

using OpenFile = std::unique_ptr<std::FILE, FileCloser>;

enum class OpenFor {
    Reading,
    /// Makes a new file, and fails with `std::errc::file_exists` when anything has that name: of several programs only
    /// one succeeds.
    Creating,
    /// Empties a file that is there.
    Writing,
    Appending,
};

/// Null when it fails, with the reason in `error`.
[[nodiscard]] OpenFile openFile(const std::filesystem::path& path, OpenFor purpose, std::error_code& error);

/// Moves to a place counted from the start of the file, which may have any size.
[[nodiscard]] bool seekFile(std::FILE* file, std::uint64_t position);

/// Waits until the disk has what was written. Call `std::fflush` first.
[[nodiscard]] bool flushToDisk(std::FILE* file);

} // namespace tessarine
