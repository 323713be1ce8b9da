// What must hold on every system, above all where they differ.

#include "common/files/Entries.h"
#include "common/files/Files.h"
#include "common/files/LinkGuard.h"
#include "common/files/LockHolder.h"
#include "common/files/Names.h"
#include "common/files/OpenFile.h"
#include "common/files/Paths.h"
#include "common/files/ProcessMark.h"
#include "common/files/ResolvedPath.h"
#include "tests/support/files/FolderLink.h"
#include "tests/support/files/TemporaryFolder.h"

#include <gmock/gmock.h>

#include <atomic>
#include <future>

namespace tessarine {
namespace {

TEST(Systems, AFileThatAnotherProgramReadsIsReplacedAndRemoved) {
    const test::TemporaryFolder folder;
    const auto path = folder.write("Игра.xml", "old\n");
    std::error_code error;
    // The reader stays open during both the replacement and the removal, which Windows may refuse
    // for a file in use.
    OpenFile reader = openFile(path, OpenFor::Reading, error);
    ASSERT_TRUE(reader);

    const Status written = writeFile(path, "new\n");
    EXPECT_TRUE(written) << written.reason();
    EXPECT_EQ(folder.read("Игра.xml"), "new\n");
    // The open handle still belongs to the replaced file, so it yields the four bytes of "old\n"
    // although the name already leads to the new content.
    std::string kept(4, ' ');
    EXPECT_EQ(std::fread(kept.data(), 1, kept.size(), reader.get()), 4);
    EXPECT_EQ(kept, "old\n");
    EXPECT_TRUE(removeEntry(path, error)) << error;
    // Closed before the folder is listed, because on Windows a removed file can keep its name
    // until its last handle is closed.
    reader.reset();
    EXPECT_THAT(folder.files(), testing::IsEmpty());
}

TEST(Systems, AFileWhoseReplacementWasCutShortIsPutBackForItsReader) {
    const test::TemporaryFolder folder;
    // This is the state between moving the old file aside and putting the new one in its place.
    // Reading a.xml finds nothing there and renames the remainder back, so one file is left.
    folder.write("a.xml.replaced", "old");
    EXPECT_EQ(readFile(folder / "a.xml").valueOr({}), "old");
    EXPECT_THAT(folder.files(), testing::ElementsAre("a.xml"));
    // Beside the new file it is only a remainder.
    folder.write("a.xml.replaced", "older");
    // The remainder may be put back only while a.xml is missing. Otherwise "older" would overwrite
    // newer content.
    EXPECT_EQ(readFile(folder / "a.xml").valueOr({}), "old");
}

// Three readers find the file missing at once, and one of them renames it back. The others fail to
// find the remainder and must look for the file again instead of reporting an error. Several
// rounds give the race more chances to show.
TEST(Systems, AllWhoMissAFileAtOnceFindItPutBack) {
    constexpr int kRounds = 10;
    const test::TemporaryFolder folder;
    for (int round = 0; round < kRounds; ++round) {
        const std::string name = std::to_string(round);
        folder.write(name + ".replaced", "old");
        // Declared after the name that the tasks refer to. The destructor of a future from
        // std::async waits for its task, so the name outlives them even if an assertion leaves the
        // loop early.
        std::vector<std::future<Result<std::string>>> readers(3);
        for (auto& reader : readers)
            reader = std::async(std::launch::async, [&] { return readFile(folder / name); });
        for (auto& reader : readers)
            ASSERT_EQ(reader.get().valueOr({}), "old") << name;
    }
}

TEST(Systems, AFileThatOthersReadAgainAndAgainIsReplacedAndNeverMissing) {
    constexpr int kSaves = 5;
    const test::TemporaryFolder folder;
    const auto path = folder.write("a.xml", "0");
    std::atomic<bool> isDone = false;
    std::vector<std::future<int>> readers(3);
    for (auto& reader : readers)
        reader = std::async(std::launch::async, [&] {
            // A miss is a moment in which the file is either not there or can't be read. One such
            // moment in any thread fails the test.
            int missed = 0;
            while (!isDone)
                missed += isStored(path) && readFile(path) ? 0 : 1;
            return missed;
        });
    for (int save = 1; save <= kSaves; ++save) {
        std::error_code error;
        // Held open through the write, so every save meets at least one reader, however the
        // threads are scheduled.
        const OpenFile reader = openFile(path, OpenFor::Reading, error);
        const Status written = writeFile(path, std::to_string(save));
        EXPECT_TRUE(written) << written.reason();
        EXPECT_EQ(readFile(path).valueOr({}), std::to_string(save));
    }
    // The readers loop until this is set, so it must come before get(), which waits for them.
    isDone = true;
    for (auto& reader : readers)
        EXPECT_EQ(reader.get(), 0);
    EXPECT_THAT(folder.files(), testing::ElementsAre("a.xml"));
}

TEST(Systems, OnlyOneProgramMakesAFile) {
    const test::TemporaryFolder folder;
    std::error_code error;
    EXPECT_TRUE(openFile(folder / "замок", OpenFor::Creating, error));
    // The handle of the first call was a temporary and is closed by now. It is the existing file
    // that refuses the second call, not an open handle.
    EXPECT_FALSE(openFile(folder / "замок", OpenFor::Creating, error));
    EXPECT_EQ(error, std::errc::file_exists);
}

TEST(Systems, OnlyOneProgramMakesALockAndLeavesItsNameAndMarkerThere) {
    const test::TemporaryFolder folder;
    // makeLock returns an error code, so false means that the lock was made.
    EXPECT_FALSE(makeLock(folder / "lock", "Ann=1"));
    EXPECT_EQ(makeLock(folder / "lock", "Bob=2"), std::errc::file_exists);
    EXPECT_EQ(folder.read("lock"), "Ann=1");
    EXPECT_TRUE(lockHolder(folder / "lock")->isThisProgram);
    // Removes the lock together with the marker beside it; either one left behind would show in
    // the list.
    EXPECT_TRUE(removeMarkedLock(folder / "lock"));
    EXPECT_THAT(folder.files(), testing::IsEmpty());
}

TEST(Systems, ALockTellsWhetherItsHolderStillRuns) {
    const test::TemporaryFolder folder;
    const auto lock = folder.write("lock", "");
    ASSERT_TRUE(markLock(lock));
    EXPECT_TRUE(isLockHeld(lock));
    EXPECT_TRUE(lockHolder(lock)->isThisProgram);
    ASSERT_TRUE(unmarkLock(lock));

    // Both marks differ from that of this process. With a mark "x-12-34", the first becomes
    // "x-12-3499", which changes the last part, and the second "x-129-34", which keeps the last
    // part and changes the one before it. An equal last part alone must not pass for the same
    // process.
    const std::string noProcess = processMark() + "99";
    std::string formerNamesake = processMark();
    formerNamesake.insert(formerNamesake.rfind('-'), "9");
    for (const std::string& mark : {noProcess, formerNamesake}) {
        folder.write("lock", "");
        // A marker is named after its lock, followed by a dot and the mark of the process that
        // holds it.
        folder.write("lock." + mark, "");
        EXPECT_FALSE(isLockHeld(lock)) << mark;
        // Asking about an abandoned lock also clears it away, with its marker.
        EXPECT_THAT(folder.files(), testing::IsEmpty());
    }

    folder.write("lock", "");
    ASSERT_TRUE(markLock(lock));
    // Ten markers of processes that don't run lie beside the living one. Finding one of them first
    // must not make the lock count as abandoned.
    for (int left = 10; left < 20; ++left)
        folder.write("lock." + processMark() + std::to_string(left), "");
    EXPECT_TRUE(isLockHeld(lock)) << "whoever else was killed there";
}

TEST(Systems, ADeepFolderIsLikeAnyOther) {
    constexpr std::size_t kLongestPlainPathOfWindows = 260;
    const test::TemporaryFolder folder;
    std::filesystem::path deep = folder / "art";
    // Each round adds 21 characters, the separator included, until the folder's path alone has
    // reached the limit. The lock and its marker inside it are longer still.
    while (deep.native().size() < kLongestPlainPathOfWindows)
        deep /= "a folder in a folder";
    ASSERT_TRUE(makeFolder(deep));
    ASSERT_TRUE(writeFile(deep / "lock", ""));
    ASSERT_TRUE(markLock(deep / "lock"));
    EXPECT_TRUE(lockHolder(deep / "lock"));
    EXPECT_TRUE(isLockHeld(deep / "lock"));
    EXPECT_TRUE(copyFolder(folder / "art", folder / "copy of art"));
    EXPECT_TRUE(removeFolder(folder / "copy of art"));
    EXPECT_TRUE(removeFolder(folder / "art"));
}

TEST(Systems, AStrangersLinkToAFolderLeadsNowhere) {
    const test::TemporaryFolder folder;
    folder.write("home/letter", "mine");
    // The path runs through project/art, which becomes a link to the user's home folder in the
    // next step.
    const auto stolen = folder.write("project/a", "theirs").parent_path() / "art/letter";
    const test::FolderLink link(folder / "home", folder / "project/art");
    // Shows that the link works before it is confined, so the refusals below come from
    // confineLinks and not from a broken link.
    EXPECT_EQ(readFile(stolen).valueOr({}), "mine");
    confineLinks(folder / "project");

    EXPECT_FALSE(readFile(stolen));
    EXPECT_FALSE(containedPath(folder / "project", "art/letter"));
    EXPECT_FALSE(isWithinFolder(folder / "project", stolen));
    EXPECT_FALSE(writeFile(stolen, "theirs"));
    EXPECT_FALSE(makeFolder(stolen.parent_path() / "sub"));
    ASSERT_TRUE(copyFolder(folder / "project", folder / "copy"));
    EXPECT_FALSE(folder.exists("copy/art"));
    // Wine leaves the link where it is.
    static_cast<void>(removeFolder(folder / "project"));
    EXPECT_EQ(folder.read("home/letter"), "mine");
}

TEST(Systems, ANewNameSuitsThemAll) {
    // Windows reserves the device names with any ending and in any case, drops a dot or space at
    // the end, and forbids characters such as ? : and |.
    for (const char* name :
         {"CON", "nul.txt", "com1", "LPT².log", "aux .c", "a.", "a ", "a?b", "a:b", "a|b", "a\nb", ""})
        EXPECT_FALSE(isPortableName(name)) << name;
    // A name that merely begins like a device, such as com10 after com1, is allowed.
    for (const char* name : {"console.txt", "com10", "Привет, мир.png", "a b.c"})
        EXPECT_TRUE(isPortableName(name)) << name;
    // Forbidden characters become underscores, and so does a dot at the start or end: "../Who?"
    // turns into "_._Who_". A device name gets an underscore in front. Empty text stays empty,
    // which isPortableName refuses, so callers must handle that case themselves.
    for (const auto& [text, name] : {std::pair("Mystery: The House", "Mystery_ The House"),
                                     {"../Who?", "_._Who_"},
                                     {"Dr.", "Dr_"},
                                     {"nul.txt", "_nul.txt"},
                                     {".", "_"},
                                     {"", ""}})
        EXPECT_EQ(portableName(text), name);
}

} // namespace
} // namespace tessarine
