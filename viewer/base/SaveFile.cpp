/*
 * Makes the parent folder and then the file writable by their owner before handing the bytes to
 * writeFile.
 */
#include "viewer/base/SaveFile.h"

#include "common/files/Entries.h"
#include "common/files/ResolvedPath.h"

namespace tessarine::viewer {
namespace {

void unprotect(const std::filesystem::path& entry) {
    using std::filesystem::perms;
    const std::filesystem::file_status status = statusAt(entry);
    // A path that does not exist yet is skipped, and the other permission bits stay.
    if (std::filesystem::exists(status) && (status.permissions() & perms::owner_write) == perms::none)
        setAccess(resolvedPath(entry), status.permissions() | perms::owner_write);
}

} // namespace

Status writeSave(const std::filesystem::path& path, std::string_view bytes, Durability durability) {
    unprotect(path.parent_path());
    unprotect(path);
    return writeFile(path, bytes, durability);
}

} // namespace tessarine::viewer
