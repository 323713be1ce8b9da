#pragma once

// Somebody who shares a project may put a link into a path just after it has been resolved and checked. What is done
// here then fails.

#include "common/files/OpenFile.h"
#include "common/files/Result.h"

#include <chrono>
#include <cstdint>
#include <filesystem>
#include <memory>
#include <string_view>

namespace tessarine {

/// Whether something is there. A file gets its name back first when a program was killed between taking it away and
/// putting the new version there. Asked before one is opened, replaced or made anew, or counts as deleted.
[[nodiscard]] bool isStored(const std::filesystem::path& path);

/// Opens an ordinary file, which is put back if need be. Fails as `pathToOpen` does.
Result<OpenFile> openToRead(std::string_view verb, const std::filesystem::path& path);
/// The same by what `pathToOpen` has given.
[[nodiscard]] OpenFile openResolved(const std::filesystem::path& real, std::error_code& error);

[[nodiscard]] std::uint64_t sizeOfOpen(std::FILE* file);
/// For a library that insists on a name. It leads to this very file while that is open, and on Windows is `real`.
[[nodiscard]] std::filesystem::path nameWhileOpen(std::FILE* file, const std::filesystem::path& real);

/// For anything but reading. A file that has to be whole is written by `AtomicFile` instead.
[[nodiscard]] OpenFile openToWrite(const std::filesystem::path& path, OpenFor purpose, std::error_code& error);
/// Removes a file, a link or an empty folder. True only if it was this call that removed it.
bool removeEntry(const std::filesystem::path& path);

// For the entry of a `HeldFolder`, unless that is a link.
bool setAccess(const std::filesystem::path& entry, std::filesystem::perms permissions);
void setWriteTime(const std::filesystem::path& entry, std::chrono::milliseconds sinceEpoch);

/// The folder of a file that is about to be written, moved or removed. It stays the same one from then on, whatever
/// takes its name.
class HeldFolder {
public:
    /// Fails when a link leads that folder out of a confined one. The entry itself may be a link.
    static Result<HeldFolder> of(std::string_view verb, const std::filesystem::path& entry);

    /// The entry's path; valid for as long as this lives.
    [[nodiscard]] const std::filesystem::path& entry() const { return m_entry; }

private:
    using Handle = std::shared_ptr<const void>;

    HeldFolder(std::filesystem::path entry, Handle handle) : m_entry(std::move(entry)), m_handle(std::move(handle)) {}

    /// Changes `real` to a path that leads nowhere else while the handle lives. Null where no link could come.
    static Handle hold(std::filesystem::path& real, std::error_code& error);

    std::filesystem::path m_entry;
    Handle m_handle;
};

} // namespace tessarine
