/*
 * Runs small command line tools against a disk that kills them or fills up, and checks what is
 * left of their output file. An undisturbed run gives the new content and the number of steps and
 * bytes. Each further run starts from the old bytes again, so that no fault builds on another.
 */
#include "tests/journeys/losses/FaultyDisk.h"
#include "tests/support/programs/Installation.h"
#include "tests/support/texts/TextsSamples.h"

namespace tessarine::test {
namespace {

using namespace testing;

/// The tools are quick, so each is stopped at every step of its work.
struct ToolLosses : Test {
    /// `content` tells what the file holds.
    void expectOldOrNew(const QString& tool, const QString& file, const std::function<QByteArray()>& content) {
        const QByteArray oldBytes = folder.read(file);
        const QByteArray oldContent = content();
        disk.reset();
        ASSERT_EQ(installation.start(tool, {}, folder.path()).awaitExit(), 0);
        const QByteArray newContent = content();
        // A run that changes nothing could not show whether a fault did harm.
        ASSERT_NE(newContent, oldContent);
        const std::int64_t steps = disk.steps();
        const std::int64_t bytes = disk.usedBytes();

        for (std::int64_t step = 0; step < steps; ++step) {
            folder.write(file, oldBytes);
            disk.killAtStep(step, 50);
            EXPECT_EQ(installation.start(tool, {}, folder.path()).awaitExit(), -1);
            EXPECT_THAT(content(), AnyOf(oldContent, newContent)) << "killed at step " << step;
        }
        // Tries no room, half of it and one byte too little: 5000 bytes give 0, 2500 and 4999.
        for (const std::int64_t room : {std::int64_t{0}, bytes / 2, bytes - 1}) {
            folder.write(file, oldBytes);
            disk.fillAfter(room);
            RunningProgram& program = installation.start(tool, {}, folder.path());
            // Unlike a killed tool, one without room has to end by itself, with exit code 1 and a
            // single line of output.
            EXPECT_EQ(program.awaitExit(), 1);
            EXPECT_EQ(program.output().count('\n'), 1) << program.output();
            EXPECT_TRUE(program.output().endsWith('\n'));
            // The new content is not accepted here, because the room never suffices for the whole
            // work.
            EXPECT_EQ(content(), oldContent) << "with room for " << room;
        }
    }

    QtTemporaryFolder folder;
    Installation installation;
    // Built from the folder and the environment, so it has to stay below both.
    FaultyDisk disk{folder.path(), installation.environment()};
};

TEST_F(ToolLosses, OptionsReaderLeavesTheOptionsWhole) {
    folder.write("options.xml", "<options best=\"" + QByteArray(5000, '7') + "\"/>");
    expectOldOrNew("OptionsReader", "options.xml", [&] { return folder.read("options.xml"); });
}

TEST_F(ToolLosses, TriviaImportLeavesTheOldQuestionsOrTheNewOnes) {
    const auto writeQuiz = [&](const QByteArray& question) {
        folder.write("TriviaImport.json", R"({"type": "Quiz", "localeList": ["en"], "data": [{"objectId": "a",
            "category": ["Sea"], "question": ")" +
                                              question + "\"}]}");
    };
    // The first import creates the database that the faults must not harm. The second question is
    // long, so that the import has more to write.
    writeQuiz("old");
    ASSERT_EQ(installation.start("TriviaImport", {}, folder.path()).awaitExit(), 0);
    writeQuiz(QByteArray(9000, 'n'));
    expectOldOrNew("TriviaImport", "viewer.db", [&] {
        // Compares the rows and not the bytes of the file, since only the questions and categories
        // count.
        return rowsOf(folder / "viewer.db", "SELECT * FROM GTrivia_Question_en, GTrivia_Category").join('\n').toUtf8();
    });
}

} // namespace
} // namespace tessarine::test
