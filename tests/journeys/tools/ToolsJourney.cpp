/*
 * Runs two tools on projects and then plays those projects, so that the game itself judges what
 * the tools wrote. The constructor builds a game whose red button counts its clicks in the option
 * "presses". That option is kept between runs of the game, even when a build is played after the
 * project, so the expected counts of successive calls to playUntil depend on each other.
 */
#include "tests/support/files/TestFolders.h"
#include "tests/support/playing/GameProject.h"
#include "tests/support/playing/PlayedGame.h"
#include "tests/support/texts/TextsSamples.h"

#include <QFileInfo>
#include <QRegularExpression>

namespace tessarine::test {
namespace {

using namespace testing;

constexpr char kQuiz[] = R"({"type": "Quiz", "localeList": ["en"], "data": [{"objectId": "a", "question": "Why?"}]})";
constexpr char kQuestions[] = "SELECT Question FROM GTrivia_Question_en";

struct Tools : Test {
    Tools() {
        project.addImage(1, GameProject::box({120, 60}, Qt::red));
        project.addScreen(R"(<obj id="1" type="button" x="200" y="100" res="1"><nst obj="2" st="count"/></obj>)" +
                          GameProject::tally(2, "presses"));
        project.write();
    }

    // Waits for the tool to end, so its files can be read as soon as this returns. What it printed
    // stays in output until the next run replaces it.
    int run(const QString& tool, const QString& folder, const QStringList& arguments = {}) {
        RunningProgram& program = game.installation.start(tool, arguments, folder);
        const int exitCode = program.awaitExit();
        output = program.output();
        return exitCode;
    }

    // Clicks once, whatever the number: presses is the total expected afterwards, including clicks
    // of earlier runs. A failed ASSERT leaves only this method, and the calling test goes on.
    void playUntil(const QString& folder, const QString& presses) {
        ASSERT_TRUE(game.start(folder));
        ASSERT_TRUE(game.awaitColour({200, 100}, Qt::red));
        game.click({200, 100});
        EXPECT_TRUE(game.awaitOption("presses", presses));
        ASSERT_TRUE(game.quit());
    }

    GameProject project;
    PlayedGame game;
    QString output;
};

TEST_F(Tools, AProjectWhoseDatabaseHoldsOnlyAQuizPlaysAndExportsIt) {
    EXPECT_EQ(run("TriviaImport", project.folder()), 1) << "there is no quiz yet";
    project.addFile("TriviaImport.json", kQuiz);
    ASSERT_EQ(run("TriviaImport", project.folder()), 0);
    EXPECT_TRUE(output.endsWith("Import complete."));

    playUntil(project.folder(), "1");
    const QString build = game.exportBuild(project.projectFile());
    // The project's run left the count at 1, and the build goes on from there.
    playUntil(build, "2");
    EXPECT_THAT(rowsOf(build + "/viewer.db", kQuestions), ElementsAre("Why?"));
}

TEST_F(Tools, AQuizLeavesTheModelsOfAProjectAlone) {
    const QtTemporaryFolder folder;
    const QString gallery = folder / "gallery";
    ASSERT_TRUE(copyFolder(sourceFolder() / "samples/gallery", toPath(gallery)));
    const QString database = gallery + "/viewer.db";
    // Listed before the import, so tables that the quiz adds are not part of the comparison.
    const QStringList tables = rowsOf(database, "SELECT name FROM sqlite_master WHERE type = 'table'");
    const auto models = [&](const QString& file) {
        QStringList rows;
        // The pattern leaves out the tables that SQLite keeps for itself, whose names begin with
        // sqlite_ and whose rows are no models.
        for (const QString& table : tables.filter(QRegularExpression("^(?!sqlite_)")))
            rows << rowsOf(file, qPrintable("SELECT * FROM \"" + table + '"'));
        return rows;
    };
    const QStringList before = models(database);
    ASSERT_THAT(before, Not(IsEmpty()));

    ASSERT_EQ(run("TriviaImport", gallery, {folder.write("quiz.json", kQuiz)}), 0);
    EXPECT_EQ(models(database), before);
    const QString build = game.exportBuild(gallery + "/Gallery.ridova");
    EXPECT_THAT(rowsOf(build + "/viewer.db", kQuestions), ElementsAre("Why?"));
    for (const QString& playable : {gallery, build}) {
        ASSERT_TRUE(game.start(playable));
        EXPECT_TRUE(game.awaitPicture([](const QImage& shown) { return !shown.allGray(); }));
        EXPECT_TRUE(game.quit());
    }
}

TEST_F(Tools, AnEditOfTheUnscrambledOptionsShowsInTheGame) {
    EXPECT_EQ(run("OptionsReader", project.folder()), 0) << "there are no options here";
    playUntil(project.folder(), "1");
    const QString file = game.optionsFile();
    const QString folder = QFileInfo(file).path();
    const QByteArray saved = *readFile(file);
    // Each run turns the file into its other form: the first makes it readable, and the second has
    // to bring back the very bytes the game had saved.
    ASSERT_EQ(run("OptionsReader", folder), 0);
    ASSERT_EQ(run("OptionsReader", folder), 0);
    EXPECT_EQ(*readFile(file), saved);

    ASSERT_EQ(run("OptionsReader", folder), 0);
    EXPECT_EQ(output, "");
    // The third run has left the file readable, so the option can be found as plain text. It is
    // not scrambled again: the game has to accept it as it is, and one click turns 41 into 42.
    ASSERT_TRUE(writeFile(file, (*readFile(file)).replace("presses=\"1\"", "presses=\"41\"")));
    playUntil(project.folder(), "42");
}

} // namespace
} // namespace tessarine::test
