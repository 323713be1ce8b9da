#pragma once

#include "common/files/OpenFile.h"
#include "common/files/Result.h"

#include <cstdint>
#include <filesystem>
#include <functional>
#include <string_view>

namespace tessarine {

/// Writes a file beside its target and puts it in place in one step, so that the target is always whole, old or new.
/// A replaced file keeps its permissions, and a symbolic link keeps pointing at it, unless it leads out of a folder
/// whose links are confined, or where a `Derived` file goes: these are replaced. Without `commit` nothing changes.
class AtomicFile {
public:
    /// Whether `commit` waits for the disk. `Derived` files, which can be made again, need not outlast a power cut.
    enum class Durability { Precious, Derived };
    /// Called when the new file is whole and about to take its place. A failure keeps the old one.
    using BeforeReplacing = std::function<Status()>;

    explicit AtomicFile(std::filesystem::path target, Durability durability = Durability::Precious);
    ~AtomicFile();
    AtomicFile(const AtomicFile&) = delete;
    AtomicFile& operator=(const AtomicFile&) = delete;

    /// A failure here, or one of opening, is kept and reported by `commit`.
    void write(std::string_view bytes);
    /// Moves the place of the next write, counted from the start of the file.
    void seek(std::uint64_t position);
    Status commit(const BeforeReplacing& mayReplace = {});

private:
    void open();
    void fail(std::error_code error);
    void failWithErrno();
    void discard();

    std::filesystem::path m_target;
    std::filesystem::path m_temporary;
    Durability m_durability;
    OpenFile m_file;
    Status m_status;
};

} // namespace tessarine
