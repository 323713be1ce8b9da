/*
 * Drives the text editor as a user does, with clicks and keys sent to its window, and judges it by
 * window titles, screenshots, saved files and messages to a scripted peer. start launches the
 * program and keeps the id of its main window, which the helpers for clicking, typing and reading
 * the title rely on, so it has to come first. The programs run as processes of their own, so the
 * tests wait for a sign of one step before they take the next. The last test launches its programs
 * directly and does without that id.
 */
#include "tests/support/qt/QtTesting.h"

#include "tests/support/programs/Installation.h"
#include "tests/support/programs/ScriptedPeer.h"
#include "tests/support/texts/TextsSamples.h"

namespace tessarine::texts {
namespace {

using namespace test;
using testing::ElementsAre;

// Places in the main window as it first opens.
constexpr QPoint kProjectMenu(32, 11);
constexpr QPoint kAddRecordButton(467, 57);
constexpr QPoint kEnglishWord(416, 173);
constexpr QRect kEnglishRow(340, 155, 600, 40);

constexpr char kOtherPlaces[] = "With the fonts of Wine, the buttons and rows lie elsewhere.";

// Rows lie 19 pixels apart: row 0 is aimed at y 100 and row 5 at 100 + 19 * 5 = 195.
constexpr QPoint treeRow(int row) {
    return {85, 100 + 19 * row};
}

struct WriterJourney : testing::Test {
    QtTemporaryFolder folder;
    Display display;
    Installation installation{&display};
    QString window;

    void start(const QStringList& arguments) {
        installation.start(Program::TextComposer, arguments);
        window = display.awaitWindow("Text ?Composer.*2014");
        // A click at a place goes to whatever window lies on top there, so the main window is
        // raised first.
        display.xdotool({"windowraise", window});
    }
    void openSample(const QString& selection) {
        start({folder.write("texts.xml", textsFileWith(kSampleRecords).replace(R"("de" e="1")", R"("de" e="0")")), "-1",
               "0", selection});
    }
    // The title tells whether there are unsaved changes: it ends in " *" after an edit and in the
    // file name after a save. Returns false if the ending does not come in time.
    bool titleEndsWith(const QString& end) {
        return waitUntil([&] { return display.titleOf(window).endsWith(end); });
    }
    /// Types into a dialog, presses keys, the last of which closes it, and returns to the main window.
    bool answer(const QString& title, const QString& text, const QString& keys = "Return") {
        // Without the dialog nothing is typed, since the keys would go to another window.
        if (display.awaitWindow(title).isEmpty())
            return false;
        // The text goes to the field that has the keyboard when the dialog opens; the keys move on
        // from there.
        display.type(text);
        display.press(keys);
        // On a busy machine the next keys would come before the window has the keyboard again.
        return display.awaitClosed(title) && display.awaitWindow("^Text ?Composer") == window;
    }
    // Up in a menu just opened starts at its last entry, so "Up Up Up Right" goes to the third
    // from the end and into its submenu, where the added Return takes the entry. A new entry near
    // the end of the menu would shift these counts.
    void chooseFromProjectMenu(const QString& keys) {
        display.click(window, kProjectMenu);
        display.press(keys + " Return");
    }
    void typeEnglishWord(const QString& word) {
        display.click(window, kEnglishWord);
        // F2 opens the cell for editing and ctrl+a selects the old word, so the new one replaces
        // it instead of being added to it.
        display.press("F2 ctrl+a");
        display.type(word);
        display.press("Return");
    }
    bool showsRed() {
        // In this format a pixel takes four bytes and rows follow each other without gaps, so the
        // copy can be counted as one run of 600 * 40 = 24000 pixels. More than 100 of pure red
        // count as the mark under a misspelled word.
        const QImage row = display.screenshot(window).copy(kEnglishRow).convertToFormat(QImage::Format_RGB32);
        const auto* pixels = reinterpret_cast<const QRgb*>(row.constBits());
        return std::count(pixels, pixels + row.width() * row.height(), qRgb(255, 0, 0)) > 100;
    }
};

TEST_F(WriterJourney, WritesSpellChecksAndSavesANewBase) {
    if (!Wine::programs().isEmpty())
        GTEST_SKIP() << kOtherPlaces;
    start({});
    display.press("ctrl+n");
    ASSERT_TRUE(titleEndsWith("Untitled *"));
    display.click(window, treeRow(0));
    display.click(window, kAddRecordButton);
    ASSERT_TRUE(answer("Enter Name", "Play"));

    // A wrong word and then a right one, so that the mark has to come and also to go again.
    typeEnglishWord("Gooo");
    EXPECT_TRUE(waitUntil([&] { return showsRed(); }));
    typeEnglishWord("Go");
    EXPECT_TRUE(waitUntil([&] { return !showsRed(); }));

    display.press("ctrl+s");
    // The name is given without an ending; the program has to add the .xml that the title and the
    // file are then expected to have.
    ASSERT_TRUE(answer("Save Texts File", Wine::pathFor(folder / "texts")));
    ASSERT_TRUE(titleEndsWith("texts.xml"));
    EXPECT_TRUE(folder.read("texts.xml").contains(R"(<t n="Play" d="texts.xml/" iid="0">)"));
    display.press("ctrl+s");
    ASSERT_TRUE(waitUntil([&] { return folder.exists("texts.db"); }));
    EXPECT_THAT(rowsOf(folder / "texts.db", "SELECT * FROM Text_LangLocalization"),
                ElementsAre("0|1|Go|NULL|NULL|NULL|NULL"));
}

TEST_F(WriterJourney, SendsTextsToATranslatorAndTellsLevelComposerOfTheirReturn) {
    installation.start(Program::EditorHub);
    // The peer joins the hub before the editor starts, or it could miss the message about that
    // start.
    ScriptedPeer levelComposer(peer::kLevelComposer);
    ASSERT_TRUE(levelComposer.join(installation.hubPort(), folder.path()));
    openSample("id=1");
    ASSERT_TRUE(levelComposer.await(Command::TextComposerStarted));

    chooseFromProjectMenu("Up Up Up Right");
    ASSERT_TRUE(answer("Select languages", "", "Down space Return"));
    display.press("ctrl+s");
    ASSERT_TRUE(titleEndsWith("texts.xml"));

    // From the file name, two Tabs lead to the languages, where Down and space tick one. The
    // export then works one more control with "Tab space" before Return; the import does not.
    const QString tickGerman = "Tab Tab Down space ";
    chooseFromProjectMenu("Up Up Up Up Right");
    ASSERT_TRUE(answer("Choose CSV export file", Wine::pathFor(folder / "de.csv"), tickGerman + "Tab space Return"));
    ASSERT_TRUE(waitUntil([&] { return folder.exists("de.csv"); }));
    // Plays the translator: a row that ends in four tabs has four empty fields at its end, and the
    // first of them becomes Halt. A row already translated must not match, as the query at the end
    // still expects Los.
    folder.write("de.csv", folder.read("de.csv").replace("\t\t\t\t\n", "\tHalt\t\t\t\n"));

    chooseFromProjectMenu("Up Up Up Up Up Right");
    ASSERT_TRUE(answer("Choose text import file", Wine::pathFor(folder / "de.csv"), tickGerman + "Return"));
    EXPECT_TRUE(levelComposer.await(Command::UpdateTextResources));
    ASSERT_TRUE(titleEndsWith(" *"));
    display.press("ctrl+s");
    ASSERT_TRUE(titleEndsWith("texts.xml"));
    EXPECT_THAT(rowsOf(folder / "texts.db", "SELECT Word FROM Text_LangLocalization WHERE LanguageID = 2"),
                ElementsAre("Los", "Halt"));
}

TEST_F(WriterJourney, DragsATextAndALinkIntoAFolder) {
    if (!Wine::programs().isEmpty())
        GTEST_SKIP() << kOtherPlaces;
    openSample("id=1");
    const auto pointAt = [&](QPoint point) {
        display.xdotool({"mousemove", "--window", window, QString::number(point.x()), QString::number(point.y())});
    };
    // Extends the selection from the record chosen at the start to the row below it, so that a
    // text and a link are dragged together.
    display.press("shift+Down");
    pointAt(treeRow(5));
    display.xdotool({"mousedown", "1"});
    // A drag begins only when the pointer moves with the button held, so it is led to the folder
    // row by row.
    for (const int row : {4, 3, 2, 1})
        pointAt(treeRow(row));
    // A frame around the folder shows that the drag has arrived.
    const QRect folderRow(0, treeRow(1).y() - 10, 300, 20);
    // A resting pointer sends no events, so each check moves it by a pixel, the offset going 1, 0,
    // 1 and so on. Only the rightmost column of the strip, at x 299, is searched, and a gray value
    // below 100 there counts as the frame.
    const auto frameIsShown = [&, step = 0]() mutable {
        pointAt(treeRow(1) + QPoint(++step % 2, 0));
        const QImage row = display.screenshot(window).copy(folderRow);
        for (int y = 0; y < row.height(); ++y) {
            if (qGray(row.pixel(row.width() - 1, y)) < 100)
                return true;
        }
        return false;
    };
    ASSERT_TRUE(waitUntil(frameIsShown));
    display.xdotool({"mouseup", "1"});
    ASSERT_TRUE(titleEndsWith(" *"));
    display.press("ctrl+s");
    ASSERT_TRUE(titleEndsWith("texts.xml"));

    RecordingPrompts prompts;
    const ManualClock clock;
    const auto base = TTextsFile::load(folder / "texts.xml", prompts, clock);
    ASSERT_TRUE(base);
    EXPECT_THAT(outlineOf(**base), ElementsAre("1 texts.xml/menu/Quit", "2 texts.xml/menu/Site", "0 texts.xml/Play"));
    EXPECT_EQ(textRecord(**base, 1).text(kEnglish, Word), "Stop");
    EXPECT_THAT(rowsOf(folder / "texts.db", "SELECT URL FROM Text_PlatformLocalization"), ElementsAre("itms://a"));
}

TEST_F(WriterJourney, ASecondEditorIsRefusedAndQuittingTheHubEndsBoth) {
    if (!Wine::programs().isEmpty())
        GTEST_SKIP() << "There the hub is only an icon, beside a clock that Wine shows nowhere.";
    // The references to the programs stay in use after further calls of start, so the installation
    // must not move the programs it has already started.
    RunningProgram& hub = installation.start(Program::EditorHub);
    ScriptedPeer levelComposer(peer::kLevelComposer);
    ASSERT_TRUE(levelComposer.join(installation.hubPort(), folder.path()));
    const QString texts = folder.write("texts.xml", textsFileWith(kSampleRecords));
    RunningProgram& first = installation.start(Program::TextComposer, {texts});
    ASSERT_TRUE(levelComposer.await(Command::TextComposerStarted));

    RunningProgram& second = installation.start(Program::TextComposer, {texts});
    ASSERT_FALSE(display.awaitWindow("Project not registered on server").isEmpty());
    display.press("Return");
    ASSERT_FALSE(display.awaitWindow("^TTextComposer$").isEmpty());

    const QString hubWindow = display.awaitWindow("^Editor Hub$");
    display.click(hubWindow, {20, 10});
    display.press("q");
    // The next Return is meant for the window that opens after q, so the keyboard has to have left
    // the hub's window first.
    ASSERT_TRUE(waitUntil([&] { return display.xdotool({"getwindowfocus"}) != hubWindow; }));
    display.press("Return");
    for (RunningProgram* program : {&hub, &first, &second})
        EXPECT_EQ(program->awaitExit(), 0) << program->output();
}

} // namespace
} // namespace tessarine::texts
