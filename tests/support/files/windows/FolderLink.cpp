#include "tests/support/files/FolderLink.h"

#include "common/files/Entries.h"
#include "common/files/Paths.h"

#include <gtest/gtest.h>

#include <chrono>
#include <process.h>
#include <thread>

namespace tessarine::test {

namespace {

namespace fs = std::filesystem;

/// Wine makes no junctions and removes none, but shows the links of its own system as such. This has a program of that
/// system do it, in the link's folder, and waits until it has.
void askHost(const fs::path& link, const char* program, const char* argument, const std::string& other) {
    using namespace std::chrono;
    const EntryKind before = entryKind(link);
    const fs::path workingFolder = fs::current_path();
    fs::current_path(link.parent_path());
    _spawnl(_P_NOWAIT, program, program, argument, other.c_str(), pathToUtf8(link.filename()).c_str(), nullptr);
    fs::current_path(workingFolder);
    for (const auto deadline = steady_clock::now() + 1min; entryKind(link) == before && steady_clock::now() < deadline;)
        std::this_thread::sleep_for(10ms);
}

} // namespace

FolderLink::FolderLink(const fs::path& folder, fs::path link) : m_link(std::move(link)) {
    _wsystem((L"mklink /J \"" + m_link.native() + L"\" \"" + folder.native() + L"\" >nul 2>nul").c_str());
    if (entryKind(m_link) == EntryKind::None)
        askHost(m_link, "Z:\\bin\\ln", "-s", pathToUtf8(folder.lexically_relative(m_link.parent_path())));
    EXPECT_EQ(entryKind(m_link), EntryKind::Link) << pathToUtf8(m_link);
}

FolderLink::~FolderLink() {
    if (std::error_code failed; entryKind(m_link) == EntryKind::Link && !removeEntry(m_link, failed))
        askHost(m_link, "Z:\\bin\\rm", "-f", "--");
}

} // namespace tessarine::test
