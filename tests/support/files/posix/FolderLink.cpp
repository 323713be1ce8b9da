/*
 * Makes a symbolic link to a folder and takes it away on destruction, but only while the path
 * still is a link.
 */
#include "tests/support/files/FolderLink.h"

#include "common/files/Entries.h"

namespace tessarine::test {

FolderLink::FolderLink(const std::filesystem::path& folder, std::filesystem::path link) : m_link(std::move(link)) {
    create_directory_symlink(folder, m_link);
}

FolderLink::~FolderLink() {
    if (std::error_code ignored; entryKind(m_link) == EntryKind::Link)
        removeEntry(m_link, ignored);
}

} // namespace tessarine::test
