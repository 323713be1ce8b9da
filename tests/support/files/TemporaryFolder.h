#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

namespace tessarine::test {

/// A fresh folder that goes, with all that is in it, when the test ends.
class TemporaryFolder {
public:
    TemporaryFolder();
    ~TemporaryFolder();
    TemporaryFolder(const TemporaryFolder&) = delete;
    TemporaryFolder& operator=(const TemporaryFolder&) = delete;

    [[nodiscard]] const std::filesystem::path& path() const { return m_path; }
    [[nodiscard]] std::filesystem::path operator/(std::string_view name) const;

    /// Writes a file, with the folders that lead to it, and gives its path.
    std::filesystem::path write(std::string_view name, std::string_view bytes) const;
    /// Empty when the file is missing.
    [[nodiscard]] std::string read(std::string_view name) const;
    [[nodiscard]] bool exists(std::string_view name) const;
    /// The relative paths of all files and links below the folder, sorted.
    [[nodiscard]] std::vector<std::string> files() const;

private:
    std::filesystem::path m_path;
};

} // namespace tessarine::test
