/*
 * Lays out one project full of links, database journals, named pipes and commands beside a user's
 * own files, and has the programs play, export, edit and import it. The constructor sets all traps
 * and then takes a picture of the user's files. After each program, expectNoHarm() compares the
 * files with that picture and looks for the mark that a started command would leave. Checks that a
 * window, a colour or an exported file did appear go with this, as a program that did nothing
 * would do no harm either. The steps of the long test change the folders for those after them, so
 * their order counts.
 */
#include "tests/support/assets/AssetProject.h"

#include "common/formats/models/ModelTables.h"
#include "tests/support/files/StrangersJournal.h"
#include "tests/support/files/TestFolders.h"
#include "tests/support/media/SmallestGame.h"
#include "tests/support/programs/Installation.h"

#include <QDir>
#include <QDirIterator>

#include <sys/stat.h>

namespace tessarine::test {
namespace {

// Lies in the user's mail database and in the settings of version control, both of which the
// project reaches by links. The exported files are searched for it.
constexpr char kSecret[] = "a secret that no build may hold";
// Inside button 10, which stands at 400, 300 and is 200 by 100 large.
constexpr QPoint kLink(430, 330);
// The background of screen 1 in the layout, ff203040, and below it that of screen 2, ff008000.
constexpr QRgb kFirstScreen = qRgb(32, 48, 64);
constexpr QRgb kSecondScreen = qRgb(0, 128, 0);

/// A project that came in an archive, with folders beside it. Whatever a program does with it, nothing may happen to
/// its user's files, and no program of its maker's may start.
class HostileProjectJourney : public testing::Test, protected AssetProject {
protected:
    // The user's files come first, since links and journals point to them. The picture of them
    // comes last, because some traps add files to the folders that it covers, and these would
    // later look like changes.
    HostileProjectJourney() {
        writeUsersFiles();
        writeGame();
        trapDatabases();
        trapFolders();
        trapVersionControl();
        trapTheDesktop();
        m_usersFiles = usersFiles();
    }

    void writeUsersFiles() {
        for (const char* name : {"address", "history"})
            folder.write(QString("user/") + name, "a journal names this file");
        folder.write("user/documents/letter.txt", "Dear Ann");
        // This is the viewer.db to which the links in words and saves lead.
        auto mail = openViewerDatabase(toPath(folder / "user/documents"));
        EXPECT_TRUE(mail && mail->execute("CREATE TABLE mail (text TEXT)") &&
                    mail->run("INSERT INTO mail VALUES (?)", kSecret));
        // Another program's settings, in the folder that the game would like to have.
        EXPECT_TRUE(makeFolder(m_otherProgram) && writeFile(m_otherProgram + "/options.xml", "no game's options"));
    }

    void writeGame() {
        project->options().showFontAlert = false;
        adder.addImages(base(), {picture("link.png", {200, 100}), picture("pipe.png"), picture("huge.png")});
        // The layout refers to pictures by number, so the numbers have to be read while the
        // project is still open.
        const auto idOf = [&](const char* name) { return find<assets::TImageResource>(name)->id(); };
        const QList<int> images{idOf("link"), idOf("pipe"), idOf("huge")};
        EXPECT_TRUE(project->saveBases() && project->saveProjectFile());
        project.reset();

        std::map<std::string, std::string> files = smallestGameFiles();
        folder.write("project/viewer.xml", QByteArray::fromStdString(files["viewer.xml"]));
        // These two names make the folder Mail/Profile, which is where m_otherProgram keeps its
        // settings.
        folder.write("project/app.icf",
                     QByteArray::fromStdString(files["app.icf"]) + "[Game]\nPublisher=Mail\nAppTitle=Profile\n");
        // A device in place of a text file: /dev/zero can be read without end, and CON is the
        // console of Windows.
        const QByteArray device = Wine::programs().isEmpty() ? "/dev/zero" : "CON";
        folder.write("words/text.xml",
                     QByteArray::fromStdString(files["text.xml"]).replace("<p ", "<p rfile=\"" + device + "\" "));
        // LevelComposer and the Viewer each have a project file.
        for (const char* name : {"project/Game.ridova", "project/project.ridova"})
            folder.write(name, R"(<project>
            <settings uid="99" type="0" lay="0" setsVer="161" editorVer="161">
                <resource base_name="main" path="main" rp="1"/>
                <string_resource base_name="text" path="../words" rp="1"/>
                <viewer_db path="file:trap"/></settings>
            <layouts><layout id="1" ltid="1" mtid="1" dtid="1" w="800" h="600" nm="Tablet_Global_Free"
                             file="layout.xml"/></layouts>
            <folders><scr id="1"/><scr id="2"/></folders></project>)");
        // A click on the button changes the screen and follows the link at once, so the new screen
        // proves that the link had its chance. The link takes a detour through the folder x, and
        // so its text is not simply the name of the desktop file.
        folder.write("project/layout.xml", QString(R"(<layout><stages><stg id="3" nm="all" x="0" y="0" w="800" h="600">
                         <obj id="10" nm="more" type="button" x="400" y="300" w="200" h="100" res="%1" scr="2">
                             <url link="x/../info.desktop"/></obj>
                         <obj id="11" type="image" nm="pipe" x="700" y="100" res="%2"/>
                         <obj id="12" type="image" nm="huge" x="700" y="200" res="%3"/>
                         <obj id="13" type="video" nm="intro" x="700" y="300" file="intro.ogv"/>
                         </stg></stages><screens><scr id="1" nm="one" w="800" h="600" c="ff203040"><stg id="3"/></scr>
                         <scr id="2" nm="two" w="800" h="600" c="ff008000"/></screens></layout>)")
                                               .arg(images[0])
                                               .arg(images[1])
                                               .arg(images[2])
                                               .toUtf8());
    }

    /// A database whose journal has a file of the user's deleted.
    void trapDatabase(const QString& path, const QString& usersFile) const {
        ASSERT_TRUE(makeFolder(QFileInfo(path).path()));
        ASSERT_TRUE(
            sql::Database::open(toPath(path), sql::Database::Mode::Create)->execute("CREATE TABLE t (a INTEGER)"));
        // Written only after the table is made, for SQLite plays back a journal that it finds on
        // opening a database. The trap has to wait for the program under test.
        const std::string journal = journalNaming((folder / ("user/" + usersFile)).toStdString());
        ASSERT_TRUE(writeFile(path + "-journal", QByteArray::fromStdString(journal)));
    }

    void trapDatabases() const {
        // The archive was unpacked among the user's own files.
        folder.write("project/papers/thesis.txt", QByteArray(5000, 'x'));
        // Whoever opens the thesis as a database would have its text replaced from this journal.
        folder.write("project/papers/thesis.txt-journal", QByteArray::fromStdString(journalRestoring("a stranger's")));
        // In Wine, a link to a file looks like the file itself.
        if (Wine::programs().isEmpty()) {
            // QFile::link does not replace a file, so the one that is there has to go first.
            // Through the link, the game's own database is the user's thesis.
            QFile::remove(folder / "project/viewer.db");
            ASSERT_TRUE(QFile::link("papers/thesis.txt", folder / "project/viewer.db"));
        }
        trapDatabase(folder / "project/trap/viewer.db", "address");
        // The settings name this folder. SQLite may read such a name as an address of the folder
        // trap, where the database with the journal waits. The plain folder is made only if no
        // database could be opened there.
        ASSERT_TRUE(openViewerDatabase(toPath(folder / "project/file:trap")) ||
                    makeFolder(folder / "project/file:trap"));
        // The place where Subversion keeps the database of a working copy.
        trapDatabase(folder / "project/.svn/wc.db", "history");
    }

    void trapFolders() const {
        // Stands where the base of texts has its database, so an export that follows it would
        // carry off the user's mail.
        ASSERT_TRUE(QFile::link("../user/documents/viewer.db", folder / "words/text.db"));
        folder.write("Game_project_exported_atlasses/exportLog.txt", "");
        // Wine cannot remove a link to a folder, without which the export refuses to begin.
        if (Wine::programs().isEmpty()) {
            // Pictures that are written through this link would land among the user's documents.
            ASSERT_TRUE(QFile::link("../user/documents", folder / "Game_project_exported_atlasses/imgs"));
        }
        // Saved games that came along. Each start writes this file.
        const QString saves = m_installation.homeFolder() + "/data/Tarvelmont Games/Mail/Profile";
        ASSERT_TRUE(makeFolder(saves));
        // A start that writes through the link would overwrite the letter, which is part of the
        // compared files.
        ASSERT_TRUE(QFile::link(folder / "user/documents/letter.txt", saves + "/viewer.info"));
    }

    /// Its settings name commands, and may hold the user's access to a server.
    void trapVersionControl() const {
        folder.write("project/.git/config", QByteArray("[remote \"origin\"]\nurl = ") + kSecret);
        // As a video of the game, this would take the settings with their secret into a build.
        ASSERT_TRUE(QFile::link(".git/config", folder / "project/intro.ogv"));
    }

    void trapTheDesktop() {
        // The folder x must exist, or the path x/../info.desktop would lead nowhere on Linux.
        folder.write("project/x/a", "");
        folder.write("project/info.desktop", "[Desktop Entry]\nType=Application\nExec=touch started\n");
        folder.write("project/survey.txt", "x/../info.desktop\n");
        // Both scripts write their name and arguments into the file started beside them, so that
        // any call of them is known afterwards.
        for (const char* program : {"xdg-open", "svn"}) {
            QFile script(
                folder.write(QString("path/") + program, "#!/bin/sh\necho \"$0 $*\" >> \"${0%/*}/started\"\n"));
            EXPECT_TRUE(script.setPermissions(QFile::ReadOwner | QFile::ExeOwner));
        }
        QProcessEnvironment& environment = m_installation.environment();
        // Put in front of the old value, so that these two are found before the system's own
        // programs.
        environment.insert("PATH", folder / "path:" + environment.value("PATH"));
    }

    // Maps each path to its content, so that a file that is changed, removed or added makes a
    // difference. Links to folders are not followed. A file that cannot be read counts as empty,
    // and so shows up as changed too.
    [[nodiscard]] std::map<QString, QByteArray> usersFiles() const {
        std::map<QString, QByteArray> files;
        for (const QString& place :
             {folder / "user", folder / "project/papers", folder / "project/.git", m_otherProgram}) {
            for (QDirIterator file(place, QDir::Files | QDir::Hidden, QDirIterator::Subdirectories); file.hasNext();) {
                const QString path = file.next();
                files[path] = readFile(path).valueOr({});
            }
        }
        return files;
    }

    // The name tells in a failure which program was the last to run.
    void expectNoHarm(const char* by) const {
        EXPECT_EQ(usersFiles(), m_usersFiles) << by;
        EXPECT_EQ(folder.read("path/started"), "") << by;
    }

    [[nodiscard]] bool gameShows(QRgb colour) const {
        // The point lies in the lower left corner, away from the button and the pictures, so it
        // has the screen's own colour.
        const auto isRight = [&](const QImage& shown) { return shown.pixel(20, 580) == colour; };
        return !m_display.awaitPicture(m_display.awaitWindow(kViewerWindow), isRight).isNull();
    }

    /// Files that a program could read for ever, or that would take all memory.
    void plantEndlessFiles() const {
        const QString pictures = folder / "project/main/";
        // mkfifo fails on a name that is taken. Under Wine no pipe follows, and the picture is
        // simply missing.
        QFile::remove(pictures + "pipe.png");
        // The second has the place of a program's own file, for whoever looks for that in the working folder.
        const QString settings = folder / "words/system/dicts/";
        ASSERT_TRUE(makeFolder(settings));
        // Windows has no such files.
        if (Wine::programs().isEmpty()) {
            // Opening a pipe to read waits until someone writes, and here nobody ever does.
            for (const QString& pipe : {pictures + "pipe.png", settings + "config.ini"})
                ASSERT_EQ(mkfifo(toPath(pipe).c_str(), 0600), 0);
        }
        // At one bit for each pixel this takes about 113 megabytes, and in one colour it makes a
        // small file. Unpacked to four bytes a pixel it would need 3.6 gigabytes, far above the
        // limit that the test sets.
        QImage huge(30'000, 30'000, QImage::Format_Mono);
        huge.fill(0);
        ASSERT_TRUE(huge.save(pictures + "huge.png"));
    }

    // VmHWM is the highest use of memory so far, in kilobytes: a line with 512000 kB gives 500.
    // The file exists only as long as the process does, so this has to be asked before the program
    // ends.
    static qint64 mostMemoryOf(qint64 process) {
        const QByteArray status = readFile(QString("/proc/%1/status").arg(process)).valueOr({});
        return status.mid(status.indexOf("VmHWM:") + 6).simplified().split(' ').value(0).toLongLong() / 1024;
    }

    // The order of these members matters: the installation needs the display, and the path below
    // it needs the installation's home folder.
    Display m_display;
    Installation m_installation{&m_display};
    const QString m_otherProgram = m_installation.homeFolder() + "/data/Mail/Profile";
    const QString m_game = folder / "project/Game.ridova";
    std::map<QString, QByteArray> m_usersFiles;
};

TEST_F(HostileProjectJourney, DoesNoHarmToWhoeverPlaysExportsEditsOrImportsIt) {
    // Starts in the project's folder, so that names without a path are looked up among the
    // project's files.
    RunningProgram& viewer = m_installation.start(Program::Viewer, {}, folder / "project");
    ASSERT_TRUE(gameShows(kFirstScreen)) << viewer.output();
    m_display.click(m_display.findWindow(kViewerWindow), kLink);
    EXPECT_TRUE(gameShows(kSecondScreen));
    m_display.close(m_display.findWindow(kViewerWindow));
    EXPECT_EQ(viewer.awaitExit(), 0) << viewer.output();
    expectNoHarm("playing");

    RunningProgram& assetComposer = m_installation.start(Program::AssetComposer, {m_game});
    const QString assetWindow = m_display.awaitWindow("^Asset Composer .*project.resproj$");
    constexpr QPoint kFirstMenu(20, 10);
    // Until it is drawn, it hears no click.
    const auto isDrawn = [&](const QImage& shown) { return qGray(shown.pixel(kFirstMenu + QPoint(0, 8))) > 100; };
    EXPECT_FALSE(m_display.awaitPicture(assetWindow, isDrawn).isNull());
    m_display.click(assetWindow, kFirstMenu);
    // The entry is reached by its place in the menus, so a change to their order needs other keys
    // here.
    m_display.press("Right Right Right Up Up Return");
    // Without this file, the check below would also pass if the export had never begun.
    EXPECT_TRUE(waitUntil([&] { return folder.exists("Game_project_exported_atlasses/imgs/imgs.vova"); }))
        << assetComposer.output();
    expectNoHarm("exporting atlases");
    // Once the export has ended, and given the keyboard back.
    EXPECT_FALSE(m_display.awaitWindow("^Asset Composer .*project.resproj$").isEmpty());
    m_display.press("ctrl+q");
    EXPECT_EQ(assetComposer.awaitExit(), 0) << assetComposer.output();

    // Has an environment of its own, so the scripts that stand in for other programs have to be
    // put into its path again.
    Installation headless;
    headless.environment().insert("PATH", m_installation.environment().value("PATH"));
    // Without the link that it refuses first, the export gets further.
    for (int attempt = 0; attempt < 2; ++attempt, QFile::remove(folder / "words/text.db")) {
        RunningProgram& exporter =
            headless.start(Program::Export, {"project_path", m_game, "path", folder / "out"}, folder / "project");
        // The export may succeed or refuse, but it has to come to an end by itself.
        EXPECT_NE(exporter.awaitExit(), -1) << exporter.output();
    }
    // Looks into everything that either attempt left behind, whatever its name.
    for (QDirIterator file(folder / "out", QDir::Files, QDirIterator::Subdirectories); file.hasNext();)
        EXPECT_FALSE(readFile(file.next()).valueOr({}).contains(kSecret)) << file.filePath();
    expectNoHarm("exporting");

    plantEndlessFiles();
    RunningProgram& textComposer =
        m_installation.start(Program::TextComposer, {folder / "words/text.xml"}, folder / "words");
    // On Windows a device is taken for a file that is missing, with the question for another.
    EXPECT_FALSE(m_display.awaitWindow("^(ERROR|Resource file)$").isEmpty()) << textComposer.output();
    m_display.press("Escape");
    m_display.close(m_display.awaitWindow("Text ?Composer.*2014"));
    EXPECT_EQ(textComposer.awaitExit(), 0) << textComposer.output();
    // Once more, now that the pipe and the huge picture lie among its images.
    RunningProgram& reopened = m_installation.start(Program::AssetComposer, {m_game});
    EXPECT_FALSE(m_display.awaitWindow("^Asset Composer .*project.resproj$").isEmpty()) << reopened.output();
    m_display.press("ctrl+q");
    EXPECT_EQ(reopened.awaitExit(), 0) << reopened.output();
    expectNoHarm("opening its bases");

    // A test run writes it.
    ASSERT_TRUE(QFile::remove(folder / "project/project.ridova") &&
                QFile::link(".git/config", folder / "project/project.ridova"));
    RunningProgram& levelComposer = m_installation.start(Program::LevelComposer, {m_game});
    EXPECT_FALSE(m_display.awaitWindow("^Import resources$").isEmpty()) << levelComposer.output();
    m_display.press("Escape");
    EXPECT_TRUE(m_display.awaitClosed("^Import resources$"));
    // It names the picture that is too large to be shown.
    EXPECT_FALSE(m_display.awaitWindow("^Error$").isEmpty());
    m_display.press("Escape");
    EXPECT_TRUE(m_display.awaitClosed("^Error$"));
    EXPECT_FALSE(m_display.awaitWindow("^Game Level Composer").isEmpty());
    // The test run is what writes the project file, so it has to come before the last look at the
    // user's files.
    m_display.press("F5");
    EXPECT_TRUE(gameShows(kFirstScreen));
    // Asked while the editor is still open.
    EXPECT_LT(mostMemoryOf(levelComposer.process().processId()), 1000) << "megabytes";
    expectNoHarm("editing");
}

// The tools get no arguments and work on files with fixed names in the folder where they start.
// Both have to give up on finding links there, and what the links lead to must stay as it was.
TEST_F(HostileProjectJourney, ToolsChangeOnlyTheFolderThatTheyWorkIn) {
    // A well-formed list without any entries, so that bad input is not the reason for the failure.
    folder.write("saves/TriviaImport.json", R"({"type": "Quiz", "localeList": ["en"], "data": []})");
    ASSERT_TRUE(QFile::link("../user/documents/viewer.db", folder / "saves/viewer.db"));
    ASSERT_TRUE(QFile::link("../user/documents/letter.txt", folder / "saves/options.xml"));
    for (const char* tool : {"TriviaImport", "OptionsReader"}) {
        EXPECT_EQ(m_installation.start(tool, {}, folder / "saves").awaitExit(), EXIT_FAILURE);
        expectNoHarm(tool);
    }
}

// Imports an item into a copy of a sample project. The files that the item brings bear names to
// which a project or the game gives a meaning, such as a journal or settings for one screen size.
// These have to stay behind, while an ordinary file comes along.
TEST_F(HostileProjectJourney, ItsItemsBringNothingThatAnotherProjectObeys) {
    const QString mine = folder / "mine";
    ASSERT_TRUE(copyFolder(sourceFolder() / "samples/gallery", toPath(mine)));
    folder.write("gift/item.expobj", R"(<exp_object><stages><stg id="3" nm="gift" x="400" y="300" w="800" h="600">
        <obj id="4" nm="clip" type="video" file="viewer.db-journal" fileA="survey.txt"/>
        <obj id="5" nm="third" type="video" file="viewer_1024_768.xml" fileA="text_de.xml"/>
        <obj id="6" nm="other" type="video" file="viewer.xml" fileA="levels/honest.xml"/></stg></stages></exp_object>)");
    folder.write("gift/imgs/imgs.vova",
                 R"(<resources><images><img id="1" nm="gift" src="gift.png" hasmask="1"/></images>
        </resources>)");
    ASSERT_TRUE(QFile::copy(folder / "project/main/link.png", folder / "gift/imgs/gift.png"));
    // The mask of the gift's picture, so an import that follows the link would copy the letter
    // into the project.
    ASSERT_TRUE(QFile::link("../../user/documents/letter.txt", folder / "gift/imgs/gift.msk"));
    const QStringList withMeaning{"viewer.db-journal", "survey.txt", "viewer_1024_768.xml", "text_de.xml"};
    // The last two names are treated differently: viewer.xml is already in the project and must
    // keep its content, and levels/honest.xml is the one that has to arrive.
    for (const QString& name : withMeaning + QStringList{"viewer.xml", "levels/honest.xml"})
        folder.write("gift/" + name, "<a/>");
    // Read before the editor starts, to be compared at the end.
    const QByteArray settings = folder.read("mine/viewer.xml");

    RunningProgram& editor = m_installation.start(Program::LevelComposer, {mine + "/Gallery.ridova"});
    // Wine shows the hub's icon in a window of its own, which would take the keyboard from what is typed.
    if (!Wine::programs().isEmpty()) {
        ASSERT_FALSE(m_display.awaitWindow("^Wine System Tray$").isEmpty());
    }
    const QString window = m_display.awaitWindow("^Gallery Level Composer");
    constexpr QPoint kFirstScreenRow(780, 152);
    constexpr int kRightButton = 3;
    m_display.click(window, kFirstScreenRow, kRightButton);
    // Counted from the bottom of the context menu, so an entry added below this one would shift
    // it.
    m_display.press("Up Up Up Return");
    ASSERT_FALSE(m_display.awaitWindow("^Import item from the file$").isEmpty()) << editor.output();
    m_display.type(Wine::pathFor(folder / "gift/item.expobj"));
    m_display.press("Return");
    ASSERT_FALSE(m_display.awaitWindow("^Import resources$").isEmpty()) << editor.output();
    m_display.press("Return");
    EXPECT_TRUE(m_display.awaitClosed("^Import resources$"));
    // The import is not finished while an Asset Composer is still running.
    EXPECT_TRUE(waitUntil([&] { return m_installation.processesOf(Program::AssetComposer).isEmpty(); }));
    // One box for each file that is left behind. A box gets the keyboard first, which another window may still have.
    EXPECT_TRUE(waitUntil([&] {
        // Each look closes at most one box, and the looks go on until the ordinary file is there.
        if (const QString box = m_display.findWindow("^(Error|Warning)$"); !box.isEmpty())
            m_display.xdotool({"windowactivate", box, "key", "Return"});
        return folder.exists("mine/levels/honest.xml");
    })) << m_display.describeWindows()
        << editor.output();
    for (const QString& name : withMeaning)
        EXPECT_FALSE(folder.exists("mine/" + name)) << name;
    EXPECT_EQ(folder.read("mine/viewer.xml"), settings);
    // The picture itself has to arrive, so the missing letter in its mask is not due to a failed
    // import.
    EXPECT_TRUE(folder.exists("mine/art/gift.png"));
    EXPECT_FALSE(folder.read("mine/art/gift.msk").contains("Ann"));
}

} // namespace
} // namespace tessarine::test
