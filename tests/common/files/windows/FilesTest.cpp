/*
 * Pins down how Windows spells paths and links, and which of them a project may use. The tests of
 * names and computers work on strings whose files need not exist. targetIn() turns the raw bytes
 * of a link into a path, and staysOnComputer() follows links from one to the next, supplied here
 * by a map instead of a disk. The remaining tests use real files in a temporary folder.
 */
#include "common/files/Files.h"
#include "common/files/Entries.h"
#include "common/files/LinkGuard.h"
#include "common/files/OtherComputers.h"
#include "common/files/Paths.h"
#include "common/files/windows/LinkTarget.h"
#include "common/files/windows/Patience.h"
#include "tests/support/files/TemporaryFolder.h"

#include <gmock/gmock.h>

#include <map>

namespace tessarine {
namespace {

namespace fs = std::filesystem;

TEST(ContainedPath, NamesNoDeviceStreamOrDrive) {
    // Windows takes CON, NUL and COM1 for devices even with an extension, and drops a dot or space
    // at the end of a name. A colon starts a stream or, after a single letter, ends a drive; C:a
    // is relative to that drive's current folder.
    for (const char* name :
         {"CON", "ui/nul.txt", "COM1.png", "a.", "ui /a", "a?b", "a.png:hidden", "C:a", "c:/a", "\\\\server\\a"})
        EXPECT_FALSE(containedPath("project", name)) << name;
    EXPECT_TRUE(containedPath("project", "ui/Иконка.png"));
    EXPECT_TRUE(containedPath("project", "ui/"));
}

// Wine opens long paths without the prefix too.
TEST(SystemPath, HasThePrefixThatALongOneNeeds) {
    const std::wstring longName(250, L'a');
    EXPECT_EQ(systemPath(L"C:/art/./a.png"), L"C:\\art\\a.png");
    // The share is the root here, so ".." cannot climb above it.
    EXPECT_EQ(systemPath(L"//server/share/../a"), L"\\\\server\\share\\a");
    // With the prefix Windows no longer tidies a path, so slashes and ".." must be resolved before
    // it is added. The drive and 250 letters make 253 characters: under MAX_PATH, which is 260,
    // but over the 248 that a new folder may have.
    EXPECT_EQ(systemPath(L"C:/art/../" + longName), L"\\\\?\\C:\\" + longName);
    EXPECT_EQ(systemPath(L"//server/share/" + longName), L"\\\\?\\UNC\\server\\share\\" + longName);
}

TEST(IsWithinFolder, IgnoresCaseAndSeparators) {
    const test::TemporaryFolder folder;
    folder.write("Проект/a", "");
    EXPECT_TRUE(isWithinFolder(folder / "проект", folder / "ПРОЕКТ\\new/file"));
    // проект2 begins with the same letters but is another folder: whole names must match.
    EXPECT_FALSE(isWithinFolder(folder / "проект", folder / "проект2"));
}

TEST(CheckComputer, LetsAProjectNameOnlyItsOwn) {
    // Spellings of network and device paths, with either slash, with a port, or with no server at
    // all. A project that lies on a share itself may not use them either.
    for (const char* path : {"//server/share/art", "\\\\server\\share", "\\\\?\\UNC\\server\\share",
                             "\\??\\UNC\\server\\share", "//./UNC/server/share", "//./UNC/", "//", "//server@80/share",
                             "\\\\.\\pipe\\a", "\\\\?\\GLOBALROOT\\Device\\Mup\\server"}) {
        EXPECT_FALSE(checkComputer("C:/game", path)) << path;
        EXPECT_FALSE(checkComputer("//studio/games/one", path)) << path;
    }
    // What remains allowed: drives, relative paths, and the project's own computer, also in other
    // case or behind the prefix.
    for (const char* path : {"D:/art", "../art", "art", "", "//STUDIO/art", "\\\\?\\UNC\\studio\\art"})
        EXPECT_TRUE(checkComputer("//studio/games/one", path)) << path;
}

// Lays out the bytes of a reparse point: tag, header, flags, then the names. A symbolic link has
// one ULONG of flags and a mount point has none, so flags is a list. Offsets are in bytes from the
// start of the names: "x" takes 2, so the target begins at 2.
std::vector<char> linkTo(ULONG tag, std::wstring_view target, std::vector<ULONG> flags) {
    const auto size = static_cast<USHORT>(target.size() * sizeof(wchar_t));
    // The shown name comes first, as it may.
    const USHORT header[] = {size, 0, 2, size, 0, 2};
    std::vector<char> data(reinterpret_cast<const char*>(&tag), reinterpret_cast<const char*>(&tag + 1));
    const auto append = [&](const auto& items) {
        const auto* bytes = reinterpret_cast<const char*>(std::data(items));
        data.insert(data.end(), bytes, bytes + std::size(items) * sizeof(*std::data(items)));
    };
    append(header);
    append(flags);
    append(std::wstring_view(L"x"));
    append(target);
    return data;
}

TEST(TargetIn, TellsWhereALinkLeads) {
    const std::vector<char> link = linkTo(IO_REPARSE_TAG_SYMLINK, L"\\??\\UNC\\server\\art", {0});
    EXPECT_EQ(targetIn(link), L"\\\\server\\art");
    EXPECT_EQ(targetIn(linkTo(IO_REPARSE_TAG_SYMLINK, L"..\\art", {1})), L"..\\art");
    EXPECT_EQ(targetIn(linkTo(IO_REPARSE_TAG_MOUNT_POINT, L"\\??\\C:\\art", {})), L"C:\\art");
    EXPECT_EQ(targetIn(linkTo(IO_REPARSE_TAG_MOUNT_POINT, L"\\??\\Volume{1-2}\\", {})), "");
    // The result is one of the paths that CheckComputer above expects to be refused.
    EXPECT_EQ(targetIn(linkTo(IO_REPARSE_TAG_MOUNT_POINT, L"\\Device\\Mup\\server", {})),
              L"\\\\?\\GLOBALROOT\\Device\\Mup\\server");
    // Cut at any point, down to no bytes at all, the data must give an empty target and not a part
    // of one.
    for (std::size_t size = 0; size < link.size(); ++size)
        EXPECT_EQ(targetIn({link.begin(), link.begin() + static_cast<std::ptrdiff_t>(size)}), "") << size;
}

TEST(StaysOnComputer, AlsoWhenLinksLeadOn) {
    // "on" leads to art\more, that to ..\out, which counted from art is out, and that to
    // \\server\art. "ring" leads to itself without end, which counts as leaving. C:\games leads to
    // another computer too, yet a.png in C:/games/one passes: a link above the home is not held
    // against it.
    const std::map<fs::path, fs::path> links{{L"C:\\games", L"\\\\nas\\games"},
                                             {L"C:\\games\\one\\out", L"\\\\server\\art"},
                                             {L"C:\\games\\one\\on", L"art\\more"},
                                             {L"C:\\games\\one\\art\\more", L"..\\out"},
                                             {L"C:\\games\\one\\ring", L"ring"},
                                             {L"C:\\games\\art", L"\\\\server\\art"},
                                             {L"\\\\studio\\game\\in", L"\\\\STUDIO\\art"},
                                             {L"\\\\studio\\game\\out", L"\\\\server\\art"}};
    const auto stays = [&](const char* home, const char* path) {
        return staysOnComputer(home, path, [&](const fs::path& entry) {
            const auto link = links.find(entry);
            return link == links.end() ? fs::path() : link->second;
        });
    };
    for (const char* path : {"out", "out/a.png", "on", "on/a.png", "ring/a", "../art/a.png", "art/../out"})
        EXPECT_FALSE(stays("C:/games/one", ("C:/games/one/" + std::string(path)).c_str())) << path;
    // "outer" merely begins like "out", and art is a plain folder in which only "more" leads on.
    // ../one2 leaves the home but not the computer.
    for (const char* path : {"a.png", "art/a.png", "outer/a", "", "../one2/a"})
        EXPECT_TRUE(stays("C:/games/one", ("C:/games/one/" + std::string(path)).c_str())) << path;
    EXPECT_TRUE(stays("//studio/game", "//studio/game/in/a.png"));
    EXPECT_FALSE(stays("//studio/game", "//studio/game/out/a.png"));
}

TEST(WriteFile, RespectsWriteProtectionAndSaysWhyItFails) {
    const test::TemporaryFolder folder;
    const auto path = folder.write("a", "old");
    std::filesystem::permissions(path, std::filesystem::perms::owner_read);
    EXPECT_FALSE(writeFile(path, "new"));
    EXPECT_EQ(folder.read("a"), "old");
    EXPECT_TRUE(removeFolder(folder.path()));
    // The folder is gone by now, so the path is missing and not just the file. Without its first
    // letter the text matches both "Path" and "path".
    EXPECT_THAT(writeFile(path, "new").reason(), testing::EndsWith("ath not found"));
}

} // namespace
} // namespace tessarine
