#pragma once

#include <filesystem>

namespace tessarine::test {

/// A link to a folder, made in the way that any account may on this system: on Windows it is a junction.
class FolderLink {
public:
    FolderLink(const std::filesystem::path& folder, std::filesystem::path link);
    /// Removes the link, if it is still there.
    ~FolderLink();
    FolderLink(const FolderLink&) = delete;
    FolderLink& operator=(const FolderLink&) = delete;

private:
    std::filesystem::path m_link;
};

} // namespace tessarine::test
