#include "tests/support/files/TemporaryFolder.h"

#include "common/files/Files.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>

namespace tessarine::test {

namespace fs = std::filesystem;

TemporaryFolder::TemporaryFolder() {
    std::string pattern = (fs::temp_directory_path() / "tessarine-XXXXXX").string();
    if (!mkdtemp(pattern.data())) {
        std::perror("mkdtemp");
        std::abort();
    }
    m_path = fs::canonical(pattern);
}

TemporaryFolder::~TemporaryFolder() {
    static_cast<void>(removeFolder(m_path));
}

fs::path TemporaryFolder::write(std::string_view name, std::string_view bytes) const {
    const fs::path path = m_path / name;
    fs::create_directories(path.parent_path());
    const Status written = writeFile(path, bytes, Durability::Derived);
    EXPECT_TRUE(written) << written.reason();
    return path;
}

std::string TemporaryFolder::read(std::string_view name) const {
    return readFile(m_path / name).valueOr({});
}

bool TemporaryFolder::exists(std::string_view name) const {
    return fs::exists(m_path / name);
}

std::vector<std::string> TemporaryFolder::files() const {
    std::vector<std::string> names;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(m_path)) {
        if (entry.is_symlink() || !entry.is_directory())
            names.push_back(entry.path().lexically_relative(m_path).generic_string());
    }
    std::ranges::sort(names);
    return names;
}

} // namespace tessarine::test
