#include "common/desktop/Desktop.h"
#include "common/desktop/GameFolder.h"
#include "common/desktop/Opening.h"
#include "common/files/Files.h"
#include "common/files/LinkGuard.h"
#include "common/files/Paths.h"
#include "tests/support/files/StandInDesktop.h"

#include <gmock/gmock.h>

#include <chrono>
#include <cstdlib>
#include <thread>

namespace tessarine {
namespace {

namespace fs = std::filesystem;

class Opening : public testing::Test {
protected:
    Opening() {
        test::writeStandInDesktop(m_folder);
        setenv("PATH", (m_folder.path().string() + ':' + m_path).c_str(), 1);
    }
    ~Opening() override { setenv("PATH", m_path.c_str(), 1); }

    /// What the desktop is asked to open; empty when it is not asked.
    [[nodiscard]] std::string openedBy(const Status& asked) const {
        // The program runs on its own, so a granted request is waited for until the line has its
        // line break; a half-written one does not count. A refused request is not waited for.
        // Removing the file afterwards keeps one answer from being read as the next.
        const auto deadline = std::chrono::steady_clock::now() + std::chrono::minutes(1);
        while (asked && !m_folder.read("opened").ends_with('\n') && std::chrono::steady_clock::now() < deadline)
            std::this_thread::yield();
        const std::string line = m_folder.read("opened");
        fs::remove(m_folder / "opened");
        return line.substr(0, line.find('\n'));
    }

    const std::string m_path = std::getenv("PATH");
    const test::TemporaryFolder m_folder;
};

TEST_F(Opening, AnAddressLeadsToAPageOrAMailAndNowhereElse) {
    // A space is encoded so that what follows stays part of the address and cannot become an
    // option of its own. Attachments are dropped from mails whatever the case of the word, also
    // where an ampersand stands without a question mark.
    for (const auto& [address, opened] :
         {std::pair("https://a.example/?a=b&c=$HOME", "https://a.example/?a=b&c=$HOME"),
          {"HTTP://a.example/a --gpu-launcher=x", "HTTP://a.example/a%20--gpu-launcher=x"},
          {"www.a.example/new", "http://www.a.example/new"},
          {"mailto:me@a.example?subject=Hi&Attach=/etc/passwd&body=b", "mailto:me@a.example?subject=Hi&body=b"},
          {"mailto:me@a.example&attach=/etc/passwd", "mailto:me@a.example"}})
        EXPECT_EQ(openedBy(openAddress(address)), opened);
    for (const char* address :
         {"", "http", "MAILTO", "x/../info.desktop", "/bin/sh", "../game.html", "file:///page.html", "--version",
          "javascript:alert(1)", "steam://run/1", "C:\\game.exe"})
        EXPECT_EQ(openedBy(openAddress(address)), "") << address;
}

TEST_F(Opening, AFileIsWhatItIsShownAs) {
    const std::string launcher = "[Desktop Entry]\nExec=sh";
    m_folder.write("run.desktop", launcher);
    // The ending is right here but the content is a launcher, so the name alone must not decide.
    for (const char* name : {"false.html", "false.ogg"})
        m_folder.write(name, launcher);
    fs::create_symlink("run.desktop", m_folder / "link.html");
    fs::create_symlink("run.desktop", m_folder / "link.ogg");
    m_folder.write("page.html", "\n<!DOCTYPE html>");
    // Here the content is that of a sound but the ending is a launcher's. Both have to fit, and
    // the ending may be in capitals, as in the next file.
    m_folder.write("OggS.desktop", "OggS");
    const fs::path sound = m_folder.write("bell.OGG", "OggS");

    EXPECT_EQ(openedBy(openPage(m_folder / "page.html")), m_folder / "page.html");
    EXPECT_EQ(openedBy(openMedia(sound)), sound);
    EXPECT_EQ(openedBy(openFolder(m_folder.path())), m_folder / "");
    for (const char* name :
         {"run.desktop", "false.html", "false.ogg", "link.html", "link.ogg", "OggS.desktop", "none"}) {
        const fs::path path = m_folder / name;
        // The list makes all three requests before the first result is read.
        for (const Status& asked : {openPage(path), openMedia(path), openFolder(path)})
            EXPECT_EQ(openedBy(asked), "") << name;
    }
}

TEST_F(Opening, FollowsNoLinkOutOfAProject) {
    fs::create_directory(m_folder / "project");
    const fs::path sound = m_folder.write("private.ogg", "OggS");
    fs::create_symlink(sound, m_folder / "project/bell.ogg");
    fs::create_symlink(m_folder.path(), m_folder / "project/art");
    // The targets are a proper sound and a real folder, so it is their place outside the confined
    // project that has to refuse them.
    confineLinks(m_folder / "project");
    EXPECT_EQ(openedBy(openMedia(m_folder / "project/bell.ogg")), "");
    EXPECT_EQ(openedBy(openFolder(m_folder / "project/art")), "");
}

// Deletes the whole application data folder before each test, so that no game or copy from an
// earlier one is found. The run therefore needs such a folder of its own.
class GameFolder : public testing::Test {
protected:
    GameFolder() { fs::remove_all(m_data); }

    void write(const std::string& name, const std::string& text) const {
        // A failed assertion leaves just this helper, and the test goes on.
        ASSERT_TRUE(makeFolder((m_data / name).parent_path()) && writeFile(m_data / name, text));
    }

    const fs::path m_data = applicationData();
};

TEST_F(GameFolder, HoldsWhatWasSavedBeforeGamesHadAPlaceOfTheirOwn) {
    // This file marks the folder as a game's, even when it is empty; without it nothing is taken
    // over, as the mail profile in the next test shows.
    write("Studio/Gems/viewer.info", "");
    write("Studio/Gems/options.xml", "<options/>");
    write("Studio/Gems/tracks/shots.xml", "<levels/>");
    write("letter.txt", "Dear Ann");
    fs::create_symlink("../../letter.txt", m_data / "Studio/Gems/options.bak");
    const fs::path folder = gameFolder("Studio", "Gems");
    EXPECT_EQ(readFile(folder / "options.xml").valueOr({}), "<options/>");
    EXPECT_TRUE(fs::exists(folder / "tracks/shots.xml"));
    EXPECT_FALSE(fs::exists(folder / "options.bak")) << "a game whose options are damaged sends them to its server";
    EXPECT_TRUE(fs::exists(m_data / "Studio/Gems/options.xml")) << "an earlier version may still need it";

    // What is saved from then on counts.
    ASSERT_TRUE(writeFile(folder / "options.xml", "<new/>"));
    EXPECT_EQ(readFile(gameFolder("Studio", "Gems") / "options.xml").valueOr({}), "<new/>");

    // The copy is made once. A folder that is gone must not be filled again from the old place, so
    // its absence cannot be the sign that a copy is due.
    fs::remove_all(folder);
    EXPECT_TRUE(fs::is_empty(gameFolder("Studio", "Gems"))) << "the player has deleted the game";
}

TEST_F(GameFolder, IsNeverThatOfAnotherProgram) {
    write("Mail/Profile/options.xml", "private");
    const fs::path folder = gameFolder("Mail", "Profile");
    EXPECT_TRUE(fs::is_directory(folder) && fs::is_empty(folder));
    // Empty names, dots and separators must still give a folder exactly two levels below the
    // common one, neither higher nor deeper.
    for (const char* name : {"", ".", "..", "../Mail", "a\\..\\b"})
        EXPECT_EQ(gameFolder(name, name).parent_path().parent_path(), folder.parent_path().parent_path()) << name;
}

TEST_F(GameFolder, IsEachGamesOwnWhateverItsTitle) {
    const fs::path animals = gameFolder("Studio", "Quiz:Animals");
    EXPECT_NE(gameFolder("Studio", "WhoIsIt?"), animals);
    EXPECT_NE(gameFolder("Studio Inc.", "Quiz:Animals"), animals);
}

TEST_F(GameFolder, MayLieBehindALinkButHoldsNoneThatLeadsOut) {
    write("disk/letter.txt", "Dear Ann");
    write("disk/saves/options.xml", "<options/>");
    // This file is here for its parent folder, in which the next line needs to put the link.
    write("Tarvelmont Games/Studio/note.txt", "");
    fs::create_directory_symlink(m_data / "disk/saves", m_data / "Tarvelmont Games/Studio/Gems");
    // The game's folder itself may be a link, but this one inside it leads from the saves up to
    // the letter.
    fs::create_symlink("../letter.txt", m_data / "disk/saves/shots.xml");

    const fs::path folder = gameFolder("Studio", "Gems");
    EXPECT_EQ(readFile(folder / "options.xml").valueOr({}), "<options/>");
    EXPECT_FALSE(readFile(folder / "shots.xml"));
    EXPECT_FALSE(containedPath(folder, "shots.xml"));
    // Writing must replace the link by a file of its own; following it would overwrite the letter.
    EXPECT_TRUE(writeFile(folder / "shots.xml", "<levels/>"));
    EXPECT_EQ(readFile(m_data / "disk/letter.txt").valueOr({}), "Dear Ann");
    EXPECT_EQ(readFile(m_data / "disk/saves/shots.xml").valueOr({}), "<levels/>");
}

TEST_F(GameFolder, ACopyThatWasCutShortIsMadeAgain) {
    write("Studio/Gems/viewer.info", "");
    write("Studio/Gems/options.xml", "<options/>");
    // Nobody can write there, as on a full disk.
    ASSERT_TRUE(writeFile(m_data / "Tarvelmont Games", ""));
    // With a file where the new folders belong, no copy can be made and the game goes on with its
    // old folder. That must not count as done, or the copy would be missing once there is room.
    EXPECT_EQ(gameFolder("Studio", "Gems"), m_data / "Studio/Gems");
    fs::remove(m_data / "Tarvelmont Games");
    EXPECT_TRUE(fs::exists(gameFolder("Studio", "Gems") / "options.xml"));
    EXPECT_NE(gameFolder("Studio", "Gems"), m_data / "Studio/Gems");
}

} // namespace
} // namespace tessarine
