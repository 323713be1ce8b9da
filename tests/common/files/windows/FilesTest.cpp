#include "common/files/Files.h"
#include "common/files/Entries.h"
#include "common/files/LinkGuard.h"
#include "common/files/OtherComputers.h"
#include "common/files/Paths.h"
#include "common/files/windows/Patience.h"
#include "tests/support/files/TemporaryFolder.h"

#include <gmock/gmock.h>

namespace tessarine {
namespace {

TEST(ContainedPath, NamesNoDeviceStreamOrDrive) {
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
    EXPECT_EQ(systemPath(L"//server/share/../a"), L"\\\\server\\share\\a");
    EXPECT_EQ(systemPath(L"C:/art/../" + longName), L"\\\\?\\C:\\" + longName);
    EXPECT_EQ(systemPath(L"//server/share/" + longName), L"\\\\?\\UNC\\server\\share\\" + longName);
}

TEST(IsWithinFolder, IgnoresCaseAndSeparators) {
    const test::TemporaryFolder folder;
    folder.write("Проект/a", "");
    EXPECT_TRUE(isWithinFolder(folder / "проект", folder / "ПРОЕКТ\\new/file"));
    EXPECT_FALSE(isWithinFolder(folder / "проект", folder / "проект2"));
}

TEST(CheckComputer, LetsAProjectNameOnlyItsOwn) {
    for (const char* path :
         {"//server/share/art", "\\\\server\\share", "\\\\?\\UNC\\server\\share", "\\??\\UNC\\server\\share",
          "//./UNC/server/share", "//server@80/share", "\\\\.\\pipe\\a", "\\\\?\\GLOBALROOT\\Device\\Mup\\server"}) {
        EXPECT_FALSE(checkComputer("C:/game", path)) << path;
        EXPECT_FALSE(checkComputer("//studio/games/one", path)) << path;
    }
    for (const char* path : {"D:/art", "../art", "art", "", "//STUDIO/art", "\\\\?\\UNC\\studio\\art"})
        EXPECT_TRUE(checkComputer("//studio/games/one", path)) << path;
}

TEST(WriteFile, RespectsWriteProtectionAndSaysWhyItFails) {
    const test::TemporaryFolder folder;
    const auto path = folder.write("a", "old");
    std::filesystem::permissions(path, std::filesystem::perms::owner_read);
    EXPECT_FALSE(writeFile(path, "new"));
    EXPECT_EQ(folder.read("a"), "old");
    EXPECT_TRUE(removeFolder(folder.path()));
    EXPECT_THAT(writeFile(path, "new").reason(), testing::EndsWith("ath not found"));
}

} // namespace
} // namespace tessarine
