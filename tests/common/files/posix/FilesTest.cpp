/*
 * Exercises the file functions against real links, pipes, modes and forked processes. Many tests
 * share a fixture that builds a stranger's project next to the user's own files, confines its
 * links, and then checks both the result of a call and that the user's files kept their content.
 * Other tests leave locks and drafts behind by ending a child with _exit, which runs no
 * destructors. Such children must be waited for before the parent judges what they left.
 */
#include "common/files/Files.h"
#include "common/files/Entries.h"
#include "common/files/LinkGuard.h"
#include "common/files/LockHolder.h"
#include "common/files/OpenFile.h"
#include "common/files/Paths.h"
#include "common/files/ProcessMark.h"
#include "common/files/ResolvedPath.h"
#include "common/files/SaveLock.h"
#include "tests/support/files/FullDisk.h"
#include "tests/support/files/TemporaryFolder.h"

#include <gmock/gmock.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

namespace tessarine {
namespace {

namespace fs = std::filesystem;
using testing::ElementsAre;
using testing::HasSubstr;

TEST(ContainedPath, RefusesWhatLeavesTheFolder) {
    // Both kinds of slash separate folders here, and a drive letter counts as an absolute path.
    // Names that come out as the folder itself, such as "ui/..", are refused as well, since they
    // name no file in it.
    for (const char* name : {"../a.png", "ui/../../a.png", "/a.png", "..\\a.png", "", ".", "ui/..", "C:\\a.png"})
        EXPECT_FALSE(containedPath("project/imgs", name)) << name;
    // The backslash becomes a slash, "old/.." cancels out and the leading "./" goes, which leaves
    // ui/a..png. Two dots inside a name are no step upwards.
    EXPECT_EQ(containedPath("project/imgs", "./ui\\old/../a..png"), fs::path("project/imgs/ui/a..png"));
}

TEST(ContainedPath, NamesNothingHidden) {
    // One part that begins with a dot is enough, wherever it stands. "..a.png" is no step upwards,
    // but it is hidden.
    for (const char* name : {".git/hooks/pre-commit", "ui\\.svn/entries", ".bashrc", "..a.png"})
        EXPECT_FALSE(containedPath("project", name)) << name;
    // The rule is for the name alone; the folder it is resolved in may itself be hidden.
    EXPECT_TRUE(containedPath(".local/project", "a.png"));
}

/// A stranger's project beside the files of its user, and a link of that user's by which it is reached.
class StrangersProject : public testing::Test {
protected:
    StrangersProject() {
        m_folder.write("home/secret", "mine");
        m_folder.write("project/real/a", "theirs");
        // The tests go in by this link, while the project's real path is a second way to the same
        // files. Confinement has to hold for both.
        fs::create_directory_symlink(m_folder / "project", m_folder / "way");
        fs::create_symlink("../home/secret", m_folder / "project/file");
        // A relative target counts from the folder that holds the link, so "../home" is the user's
        // folder beside the project.
        fs::create_directory_symlink("../home", m_folder / "project/folder");
        fs::create_symlink("real/a", m_folder / "project/inside");
        confineLinks(m_folder / "way");
    }

    [[nodiscard]] fs::path at(const std::string& name) const { return m_folder / ("way/" + name); }

    const test::TemporaryFolder m_folder;
};

TEST_F(StrangersProject, ALinkThatLeadsOutIsNeverFollowed) {
    for (const std::string name : {"file", "folder/secret"}) {
        EXPECT_FALSE(containedPath(at(""), name)) << name;
        EXPECT_FALSE(readFile(at(name))) << name;
        EXPECT_FALSE(copyFile(at(name), at("copy"))) << name;
        // The same file by its real path, which was not the one given to confineLinks.
        EXPECT_FALSE(readFile(m_folder / ("project/" + name))) << name;
    }
    EXPECT_FALSE(writeFile(at("folder/new"), "x"));
    EXPECT_FALSE(makeFolder(at("folder/sub")));
    EXPECT_FALSE(removeFolder(at("folder/sub")));
    for (const OpenFor purpose : {OpenFor::Writing, OpenFor::Appending}) {
        std::error_code error;
        // These open the existing file in place, so following the link would change the user's own
        // file. They must fail instead.
        EXPECT_FALSE(openToWrite(at("file"), purpose, error));
        EXPECT_FALSE(openToWrite(at("folder/secret"), purpose, error));
    }
    // A whole new file may be written here, because it takes the place of the link and leaves the
    // link's target alone. That is why project/file reads "saved" below while home/secret still
    // reads "mine".
    EXPECT_TRUE(writeFile(at("file"), "saved"));

    ASSERT_TRUE(copyFolder(at(""), m_folder / "copied"));
    // symlink_status looks at the link itself, so this shows that no link was copied, whatever it
    // might lead to.
    EXPECT_FALSE(fs::exists(fs::symlink_status(m_folder / "copied/folder")));
    EXPECT_EQ(m_folder.read("project/file"), "saved");
    EXPECT_EQ(m_folder.read("home/secret"), "mine");
}

// Everything is prepared while real is a plain folder: a lock, a resolved path, an unfinished
// draft and a held folder. Then real is swapped for a link to the user's home. Each prepared
// object must now either fail or keep to the folder it began with.
TEST_F(StrangersProject, ALinkThatComesOnlyAfterTheCheckIsNotFollowed) {
    m_folder.write("home/a", "mine");
    auto lock = std::make_unique<SaveLock>(at("real/a"));
    // Files named like the lock and its marker lie in the user's folder. A lock that released
    // itself by path would follow the new link and delete these.
    for (const std::string& name : {std::string(), '.' + processMark()})
        m_folder.write("home/.saving-lock-a" + name, "");
    const fs::path checked = pathToOpen("read", at("real/a")).valueOr({});
    AtomicFile file(at("real/a"));
    file.write("saved");
    const Result<HeldFolder> held = HeldFolder::of("remove", at("real/a"));
    ASSERT_TRUE(held);
    fs::rename(at("real"), at("moved"));
    fs::create_directory_symlink("../home", at("real"));

    std::error_code error;
    // The path was resolved before the swap, so opening it has to notice that one of its folders
    // has become a link.
    EXPECT_FALSE(openResolved(checked, error));
    EXPECT_FALSE(file.commit());
    // The held folder is still the original one under its new name, so the entry that goes is
    // moved/a and not home/a.
    EXPECT_TRUE(removeEntry(held->entry(), error));
    EXPECT_FALSE(fs::exists(at("moved/a")));
    lock.reset();
    EXPECT_TRUE(m_folder.exists("home/.saving-lock-a"));
    EXPECT_EQ(m_folder.read("home/a"), "mine");
}

TEST_F(StrangersProject, ALinkInsideItWorks) {
    EXPECT_EQ(readFile(at("inside")).valueOr({}), "theirs");
    EXPECT_TRUE(containedPath(at(""), "inside"));
    // With the default durability a link that stays inside is followed, so its target receives the
    // new content.
    ASSERT_TRUE(writeFile(at("inside"), "new"));
    EXPECT_EQ(m_folder.read("project/real/a"), "new");
}

TEST_F(StrangersProject, ALinkToAHiddenPlaceIsOnlyReadWhereGitAnnexKeepsArt) {
    const std::string config = ".git/config";
    const std::string login = ".git/annex/creds/id";
    const std::string annexed = ".git/annex/objects/a1/key/key";
    // Each file contains its own name, so a single comparison at the end shows whether it was
    // changed.
    for (const std::string& name : {config, login, annexed})
        m_folder.write("project/" + name, name);
    fs::create_symlink(config, at("log"));
    fs::create_symlink(login, at("intro"));
    fs::create_directory_symlink(".git", at("sub"));
    // git-annex keeps the content of large files under .git/annex/objects and puts links to it in
    // the working tree. Links to that place are therefore readable, and those to other hidden
    // places are not.
    fs::create_symlink("../" + annexed, at("real/art"));
    for (const std::string name : {"log", "intro", "sub/config"}) {
        EXPECT_FALSE(containedPath(at(""), name)) << name;
        EXPECT_FALSE(readFile(at(name))) << name;
    }
    // Hidden files are refused as targets of links, not as such: the direct path is still
    // readable.
    EXPECT_EQ(readFile(at(config)).valueOr({}), config) << "without a link";
    EXPECT_TRUE(containedPath(at(""), "real/art"));
    EXPECT_EQ(readFile(at("real/art")).valueOr({}), annexed);

    // Here the link is a folder on the way. It can't be replaced by the new file, so the write is
    // refused.
    EXPECT_FALSE(writeFile(at("sub/config"), "order"));
    for (const std::string name : {"log", "real/art"}) {
        // Here the link is the file itself, so the write replaces it, even where it was readable,
        // and the hidden target stays as it was.
        ASSERT_TRUE(writeFile(at(name), "new")) << name;
        EXPECT_EQ(readFile(at(name)).valueOr({}), "new");
    }
    for (const std::string& name : {config, annexed})
        EXPECT_EQ(m_folder.read("project/" + name), name);
}

TEST_F(StrangersProject, ReadsTheArtThatGitAnnexKeepsForTheRepositoryAroundIt) {
    const std::string annexed = ".git/annex/objects/a1/key/key";
    m_folder.write("game/" + annexed, "art");
    m_folder.write("game/.git/annex/creds/id", "login");
    // One folder above the game lies another repository. Its art must stay closed, or a project
    // could reach into whatever happens to surround it.
    m_folder.write(annexed, "of a repository further out");
    fs::create_directories(m_folder / "game/levels/one");
    confineLinks(m_folder / "game/levels");
    const fs::path link = m_folder / "game/levels/one/art";
    for (const auto& [target, isArt] : {std::pair<std::string, bool>{annexed, true},
                                        {".git/annex/creds/id", false},
                                        {".git/annex/objects", false},
                                        {"../" + annexed, false}}) {
        // From game/levels/one two steps up lead to game, whose repository is the nearest. The
        // last target goes one step further, to the outer repository, and is refused. The bare
        // objects folder is refused too, as it is no stored file.
        fs::create_symlink("../../" + target, link);
        EXPECT_EQ(isLedOutside(link), !isArt) << target;
        EXPECT_EQ(!readFile(link), !isArt) << target;
        // The next round makes a link of the same name, which would fail if this one were still
        // there.
        fs::remove(link);
    }
}

TEST_F(StrangersProject, ReadsTheArtThatGitAnnexKeepsForASubmodule) {
    const std::string modules = "game/.git/modules/";
    const std::string annexed = "/annex/objects/a1/key/key";
    m_folder.write(modules + "art/heroes" + annexed, "art");
    // The module's name need not match its place: the working tree in levels belongs to the module
    // "game".
    m_folder.write(modules + "game" + annexed, "art");
    m_folder.write(modules + "art/heroes/annex/creds/id", "login");
    fs::create_directories(m_folder / "game/art/heroes");
    fs::create_directories(m_folder / "game/levels");
    // In a submodule .git is itself a link to the repository's modules folder, so reading the art
    // passes through two links, and the second is found only by resolving the first.
    fs::create_directory_symlink("../../.git/modules/art/heroes", m_folder / "game/art/heroes/.git");
    fs::create_directory_symlink("../.git/modules/game", m_folder / "game/levels/.git");
    fs::create_symlink(".git" + annexed, m_folder / "game/art/heroes/art");
    fs::create_symlink(".git/annex/creds/id", m_folder / "game/art/heroes/login");
    fs::create_symlink(".git" + annexed, m_folder / "game/levels/art");
    // The project holds the submodule, or lies in it.
    for (const char* project : {"game", "game/levels", "game/art/heroes"}) {
        confineLinks(m_folder / project);
        EXPECT_EQ(readFile(m_folder / "game/art/heroes/art").valueOr({}), "art") << project;
        EXPECT_EQ(readFile(m_folder / "game/levels/art").valueOr({}), "art") << project;
    }
    // The way through .git is the same as for the art, but the target is not among the stored
    // objects.
    EXPECT_FALSE(readFile(m_folder / "game/art/heroes/login"));
}

TEST_F(StrangersProject, WhatIsWrittenUnaskedReplacesALink) {
    // Derived files are written without asking anyone, so the link is replaced even though it
    // stays inside the project.
    ASSERT_TRUE(writeFile(at("inside"), "new", Durability::Derived));
    EXPECT_EQ(m_folder.read("project/inside"), "new");
    EXPECT_EQ(m_folder.read("project/real/a"), "theirs");
}

TEST_F(StrangersProject, NothingThatMightNeverEndIsRead) {
    // Opening a pipe for reading normally waits until someone writes to it, and /dev/zero has no
    // end. One that lies outside the project is tried too, since this rule doesn't depend on
    // confinement.
    ASSERT_EQ(mkfifo(at("pipe").c_str(), 0600), 0);
    fs::create_symlink("pipe", at("link"));
    const fs::path nearby = m_folder / "nearby";
    ASSERT_EQ(mkfifo(nearby.c_str(), 0600), 0);
    for (const fs::path& path : {at("pipe"), at("link"), nearby, fs::path("/dev/zero")}) {
        EXPECT_THAT(readFile(path).reason(), HasSubstr("no ordinary file"));
        EXPECT_FALSE(copyFile(path, at("copy")));
        // Whoever looks only whether it can be opened must not wait for it either.
        std::error_code error;
        EXPECT_FALSE(openFile(path, OpenFor::Reading, error));
    }
}

TEST_F(StrangersProject, AFileThatIsAllGapsFillsNoMemory) {
    // Growing a file this way leaves a gap that needs hardly any disk space, yet its size is a
    // trillion bytes. The size has to be judged before memory is set aside for it.
    fs::resize_file(at("real/a"), 1'000'000'000'000);
    EXPECT_THAT(readFile(at("real/a")).reason(), HasSubstr("too large"));
}

TEST_F(StrangersProject, NamesFoldersWhoseFilesAreTheirOwn) {
    // Somebody else's folder in there may be a link.
    m_folder.write("shared/art/a", "art");
    fs::create_symlink("../home/secret", m_folder / "shared/text.db");
    fs::create_directory_symlink("../home", m_folder / "shared/exports");
    EXPECT_TRUE(readFile(m_folder / "shared/text.db"));
    // Links to files directly in this folder may no longer lead out, but a link to a folder, such
    // as exports, is still followed.
    confineNamedFiles(m_folder / "shared");
    EXPECT_FALSE(readFile(m_folder / "shared/text.db"));
    EXPECT_TRUE(writeFile(m_folder / "shared/exports/new", "x"));

    fs::create_symlink("../../home/secret", m_folder / "shared/art/b");
    // The stricter form: ordinary files in the folder stay readable, links that leave it do not.
    confineNamedFolder(m_folder / "shared/art");
    EXPECT_TRUE(readFile(m_folder / "shared/art/a"));
    EXPECT_FALSE(readFile(m_folder / "shared/art/b"));

    // What the project holds may still lead anywhere within it.
    fs::create_directory(at("texts"));
    fs::create_symlink("../real/a", at("texts/text.xml"));
    // This folder lies in the confined project, whose wider bounds continue to apply, so a link to
    // a neighbouring folder works.
    confineNamedFiles(at("texts"));
    EXPECT_TRUE(readFile(at("texts/text.xml")));
}

TEST_F(StrangersProject, AWideFolderThatItNamesHoldsNoOther) {
    fs::create_directories(m_folder / "words");
    fs::create_symlink("../home/secret", m_folder / "words/text.db");
    confineLinks(m_folder / "project");
    // The wide folder contains both words and home. If it set the bounds, the link in words would
    // count as staying inside; the narrower folder has to decide.
    confineNamedFolder(m_folder.path());
    confineNamedFiles(m_folder / "words");
    EXPECT_FALSE(pathToOpen("read", m_folder / "words/text.db"));
}

TEST(RemoveLinksWithin, LeavesOnlyWhatLiesThere) {
    const test::TemporaryFolder folder;
    folder.write("home/a", "mine");
    folder.write("made/b", "");
    fs::create_directory_symlink("../home", folder / "made/imgs");
    fs::create_directory_symlink("home", folder / "link");
    EXPECT_TRUE(removeLinksWithin(folder / "made/"));
    EXPECT_THAT(folder.files(), ElementsAre("home/a", "link", "made/b"));
    // The slash at the end would make the system look through the link. The call has to notice the
    // link all the same and fail, or it would clean up a folder elsewhere.
    EXPECT_FALSE(removeLinksWithin(folder / "link/"));
    // A missing folder holds no links, so there is nothing to do and that is a success.
    EXPECT_TRUE(removeLinksWithin(folder / "none"));
}

TEST(IsWithinFolder, SeesThroughLinksAndLookalikeNames) {
    const test::TemporaryFolder folder;
    folder.write("project/a", "");
    folder.write("project2/a", "");
    fs::create_directory_symlink(folder / "project2", folder / "project/out");

    // The file need not exist yet, so that a path can be checked before it is written.
    EXPECT_TRUE(isWithinFolder(folder / "project/", folder / "project/new/file"));
    EXPECT_TRUE(isWithinFolder(folder / "project", folder / "project/"));
    // As plain text "project2/a" begins with "project", so the comparison must go by whole folder
    // names.
    EXPECT_FALSE(isWithinFolder(folder / "project", folder / "project2/a"));
    EXPECT_FALSE(isWithinFolder(folder / "project", folder / "project/out/a"));
}

TEST(WriteFile, KeepsPermissionsAndLinks) {
    const test::TemporaryFolder folder;
    fs::permissions(folder.write("real", "old"), fs::perms::owner_all);
    fs::create_symlink("real", folder / "link");

    // The new content arrives as a new file, so the old mode, here with the run bit, has to be
    // carried over to it.
    ASSERT_TRUE(writeFile(folder / "link", "new"));

    EXPECT_EQ(folder.read("real"), "new");
    EXPECT_TRUE(fs::is_symlink(folder / "link"));
    EXPECT_EQ(fs::status(folder / "real").permissions(), fs::perms::owner_all);
}

TEST(WriteFile, AFullDiskLeavesTheOldFileAndNoLitter) {
    const test::TemporaryFolder folder;
    folder.write("a.xml", "old");
    // The small write fails only when it is flushed.
    for (const std::size_t size : {100, 1'000'000}) {
        Status written;
        {
            // The disk is full only within this block, so there is room again when the results are
            // examined.
            const test::FullDisk disk(10);
            written = writeFile(folder / "a.xml", std::string(size, 'x'));
        }
        EXPECT_THAT(written.reason(), HasSubstr("a.xml"));
        EXPECT_EQ(folder.read("a.xml"), "old");
        EXPECT_THAT(folder.files(), ElementsAre("a.xml"));
    }
}

TEST(WriteFile, SweepsAwayTheDraftsOfEndedProgramsOnly) {
    const test::TemporaryFolder folder;
    // The first child is collected at once. With WNOWAIT the second remains as an ended process
    // whose number still exists, and its draft must count as abandoned too.
    for (const int collectLater : {0, WNOWAIT}) {
        if (fork() == 0) {
            // The draft stays behind because _exit skips the destructor that would remove it.
            const AtomicFile unfinished(folder / "a");
            _exit(0);
        }
        siginfo_t ended;
        waitid(P_ALL, 0, &ended, WEXITED | collectLater);
    }
    // The second has swept away the first one's.
    ASSERT_EQ(folder.files().size(), 1);
    const std::string living = ".saving-" + processMark() + "-1";
    // The prefix ".saving-" has 8 characters, so the search finds the hyphen after the first part
    // of the mark. That part is replaced by 1 and the rest kept, which makes a draft of a machine
    // whose processes can't be looked up here. It has to stay.
    const std::string ofAnotherMachine = ".saving-1-" + folder.files().front().substr(living.find('-', 8) + 1);
    for (const std::string& name : {living, ofAnotherMachine})
        folder.write(name, "");

    const test::TemporaryFolder copy;
    ASSERT_TRUE(copyFolder(folder.path(), copy.path()));
    // Drafts are no content of a folder, so a copy leaves them all out, living or not.
    EXPECT_THAT(copy.files(), testing::IsEmpty());
    ASSERT_TRUE(writeFile(folder / "b", "1"));
    EXPECT_THAT(folder.files(), testing::UnorderedElementsAre(living, ofAnotherMachine, "b"));
    // Collects the second child, which WNOWAIT had left waiting.
    wait(nullptr);
}

TEST(MakeFolder, LetsTheGroupInWhereItMayAlreadyWrite) {
    const mode_t former = umask(022);
    const test::TemporaryFolder folder;
    // With this umask a new folder would get 0755. Where the folder around it is writable for the
    // group, that right is added: 0770 around gives 0775. The leading 2 makes new entries belong
    // to the folder's group, and new folders inherit it.
    for (const auto& [around, made] : {std::pair(02775, 02775), {0755, 0755}, {0770, 0775}}) {
        const fs::path shared = folder / std::to_string(around);
        ASSERT_TRUE(makeFolder(shared));
        // Set afterwards, since the umask would have taken bits away from the mode at creation.
        fs::permissions(shared, static_cast<fs::perms>(around));
        ASSERT_TRUE(makeFolder(shared / "a/b"));
        EXPECT_EQ(fs::status(shared / "a/b").permissions(), static_cast<fs::perms>(made));
    }
    umask(former);
}

TEST(WriteFile, RespectsWriteProtection) {
    const test::TemporaryFolder folder;
    fs::permissions(folder.write("a", "old"), fs::perms::owner_read);
    // Renaming a new file over an old one needs rights on the folder only, so the protection of
    // the file itself has to be checked expressly.
    EXPECT_FALSE(writeFile(folder / "a", "new"));
    EXPECT_EQ(folder.read("a"), "old");
}

TEST(SaveLock, LetsProgramsThatSaveInOneInstantSeeEachOther) {
    constexpr int kPrograms = 4;
    constexpr int kSaves = 25;
    const test::TemporaryFolder folder;
    folder.write("count", "");
    // Left by one that was killed in its save.
    if (fork() == 0) {
        // This lock is left lying when the child exits, and the programs below must get past it.
        const SaveLock held(folder / "count");
        _exit(0);
    }
    wait(nullptr);
    for (int program = 0; program < kPrograms; ++program) {
        if (fork() != 0)
            continue;
        for (int save = 0; save < kSaves; ++save) {
            const SaveLock lock(folder / "count");
            // Reading, adding one character and writing back is safe only under the lock. If two
            // programs overlapped, one character would be lost and the count would end below 4 *
            // 25 = 100.
            if (!writeFile(folder / "count", folder.read("count") + 'x', Durability::Derived))
                _exit(1);
        }
        // A child must not return from the test, or it would go on with the other tests and remove
        // the folder under its siblings.
        _exit(0);
    }
    for (int program = 0; program < kPrograms; ++program)
        wait(nullptr);
    EXPECT_EQ(folder.read("count").size(), kPrograms * kSaves);
    EXPECT_THAT(folder.files(), ElementsAre("count"));
}

TEST(SaveLock, AStrangersLinkOrFolderInItsPlaceHoldsNobodyUp) {
    const test::TemporaryFolder folder;
    fs::create_symlink("nowhere", folder / ".saving-lock-a");
    folder.write(".saving-lock-b/mine", "");
    const auto start = std::chrono::steady_clock::now();
    for (const char* name : {"a", "b"})
        const SaveLock lock(folder / name);
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(10));
    EXPECT_THAT(folder.files(), ElementsAre(".saving-lock-b/mine"));
}

TEST(Locks, OneThatCannotBeRemovedStillTellsThatItIsAbandoned) {
    const test::TemporaryFolder folder;
    folder.write("lock/obstacle", "");
    folder.write("lock." + processMark() + "99", "");
    // A folder with content stands where the lock should be, so removal fails. The marker of the
    // ended process must then stay, since it is what tells others that nobody holds the lock.
    EXPECT_FALSE(removeAbandonedLock(folder / "lock"));
    const std::optional<LockHolder> holder = lockHolder(folder / "lock");
    EXPECT_TRUE(holder && !holder->isRunning);
}

TEST(Locks, OfAFolderThatIsClosedToTheUserAreNeitherMadeNorTakenForGone) {
    const test::TemporaryFolder folder;
    fs::permissions(fs::path(folder.write("closed/file", "")).parent_path(), fs::perms::none);
    // Root may go anywhere.
    const bool wasRoot = seteuid(54321) == 0;
    const std::error_code error = makeLock(folder / "closed/lock", "Ann");
    const bool isHeld = isMarkerHeld(folder / "closed/file");
    ASSERT_TRUE(!wasRoot || seteuid(0) == 0);
    // Without this the temporary folder could not be emptied at the end.
    fs::permissions(folder / "closed", fs::perms::owner_all);
    EXPECT_EQ(error, std::errc::permission_denied);
    // A marker that can't be looked at may still belong to someone, so it counts as held.
    EXPECT_TRUE(isHeld);
}

TEST(CopyFile, AFailedCopyKeepsTheTarget) {
    const test::TemporaryFolder folder;
    folder.write("target", "old");
    // The source is missing although replacing is allowed, so the target must not be touched
    // before the source has been opened.
    EXPECT_FALSE(copyFile(folder / "missing", folder / "target", IfExists::Replace));
    EXPECT_FALSE(copyFile(folder.write("source", "new"), folder / "target"));
    // Skipping an existing target counts as success, while the default in the line above refuses
    // it.
    EXPECT_TRUE(copyFile(folder / "source", folder / "target", IfExists::Skip));
    EXPECT_EQ(folder.read("target"), "old");
}

TEST(CopyFile, TakesNoRunBitAlong) {
    const test::TemporaryFolder folder;
    fs::permissions(folder.write("hook", "#!/bin/sh"), fs::perms::owner_all);
    ASSERT_TRUE(copyFile(folder / "hook", folder / "copy"));
    // The copy has mode 0600 although its source had 0700, so copied scripts can't be run
    // directly.
    EXPECT_EQ(fs::status(folder / "copy").permissions(), fs::perms::owner_read | fs::perms::owner_write);
}

TEST(Folders, CopyingAndRemovingNeverFollowALink) {
    const test::TemporaryFolder folder;
    folder.write("outside/keep", "mine");
    folder.write("from/sub/.hidden", "1");
    // Some file systems don't tell .Git from .git, so the repository folder is left out of the
    // copy in any spelling.
    folder.write("from/sub/.Git/config", "theirs");
    folder.write("from/trap/keep", "theirs");
    fs::create_directory_symlink(folder / "outside", folder / "from/link");
    fs::create_directories(folder / "to");
    // The source has a real folder of this name. Merging into it through the link would overwrite
    // outside/keep.
    fs::create_directory_symlink(folder / "outside", folder / "to/trap");

    ASSERT_TRUE(copyFolder(folder / "from", folder / "to", IfExists::Replace));
    EXPECT_EQ(folder.read("to/sub/.hidden"), "1");
    EXPECT_FALSE(folder.exists("to/sub/.Git"));
    EXPECT_TRUE(fs::is_symlink(folder / "to/link"));
    // A copy into its own subfolder would keep finding what it has just made.
    EXPECT_FALSE(copyFolder(folder / "from", folder / "from/sub/again"));

    // Despite the slash at the end it is the link that goes, not the content of the folder behind
    // it.
    ASSERT_TRUE(removeFolder(folder / "from/link/"));
    ASSERT_TRUE(removeFolder(folder / "from"));
    ASSERT_TRUE(removeFolder(folder / "to"));
    EXPECT_THAT(folder.files(), ElementsAre("outside/keep"));
    EXPECT_EQ(folder.read("outside/keep"), "mine");
}

TEST(Folders, OnlyThoseWithoutFilesAreSweptAway) {
    const test::TemporaryFolder folder;
    folder.write("a/full/file", "");
    fs::create_directories(folder / "a/empty/deeper");

    // Nested empty folders have to go from the inside out: empty becomes removable once deeper is
    // gone.
    ASSERT_TRUE(removeEmptyFolders(folder / "a"));

    EXPECT_FALSE(folder.exists("a/empty"));
    EXPECT_TRUE(folder.exists("a/full/file"));
}

} // namespace
} // namespace tessarine
