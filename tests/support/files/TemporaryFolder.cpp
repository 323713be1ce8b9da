/*
 * Makes a folder with a random name below the system's temporary one, hands out paths inside it,
 * and removes it on destruction. Names go in and come out as UTF-8. Reading and writing go through
 * the project's own file helpers, and a failed write shows up as a test failure, while the path is
 * still returned.
 */
#include "tests/support/files/TemporaryFolder.h"

#include "common/files/Entries.h"
#include "common/files/Files.h"
#include "common/files/Paths.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <random>

namespace tessarine::test {

namespace fs = std::filesystem;

TemporaryFolder::TemporaryFolder() {
    const fs::path parent = resolvedPath(fs::temp_directory_path());
    std::random_device random;
    // create_directory gives false when a folder of that name exists, so a taken name leads to
    // another draw and no two objects share a folder.
    do {
        m_path = parent / ("tessarine-" + std::to_string(random()));
    } while (!fs::create_directory(m_path));
    fs::permissions(m_path, fs::perms::owner_all);
}

TemporaryFolder::~TemporaryFolder() {
    static_cast<void>(removeFolder(m_path));
}

fs::path TemporaryFolder::operator/(std::string_view name) const {
    return m_path / pathFromUtf8(name);
}

fs::path TemporaryFolder::write(std::string_view name, std::string_view bytes) const {
    const fs::path path = *this / name;
    fs::create_directories(path.parent_path());
    const Status written = writeFile(path, bytes, Durability::Derived);
    EXPECT_TRUE(written) << written.reason();
    return path;
}

std::string TemporaryFolder::read(std::string_view name) const {
    return readFile(*this / name).valueOr({});
}

bool TemporaryFolder::exists(std::string_view name) const {
    return fs::exists(*this / name);
}

std::vector<std::string> TemporaryFolder::files() const {
    std::vector<std::string> names;
    for (fs::recursive_directory_iterator entry(m_path), end; entry != end; ++entry) {
        if (entryKind(*entry) == EntryKind::Folder)
            continue;
        names.push_back(pathToUtf8(entry->path().lexically_relative(m_path)));
        // A link counts as one entry, and what it points to stays out of the list.
        entry.disable_recursion_pending();
    }
    std::ranges::sort(names);
    return names;
}

} // namespace tessarine::test
