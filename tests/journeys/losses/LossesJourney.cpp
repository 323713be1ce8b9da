/*
 * Runs each kind of work on a disk that kills the program or fills up, and checks that the saved
 * folder holds the old state or the new one. An undisturbed save comes first and measures steps
 * and bytes, from which momentOf() draws a point for each round. open() has to come before each
 * edit, because it records the contents and numbers that the checks compare with. Nothing restores
 * the folder between rounds, so the expected number rises as edits are stored.
 */
#include "tests/journeys/losses/FaultyDisk.h"
#include "tests/journeys/losses/WholeFiles.h"
#include "tests/journeys/losses/Work.h"
#include "tests/support/random/Seeds.h"

#include <random>

namespace tessarine::test {
namespace {

using testing::AnyOf;
using testing::IsEmpty;

struct Kind {
    const char* name;
    std::unique_ptr<Work> (*make)();
};

void PrintTo(const Kind& kind, std::ostream* out) {
    *out << kind.name;
}

/// Each round starts the program on what the round before has left.
class NothingIsLost : public testing::TestWithParam<Kind> {
protected:
    /// A random place in the round's own share of `whole`, so that a few rounds already reach every part of a save.
    std::int64_t momentOf(int round, std::int64_t whole) {
        // With 3 rounds and 300 steps, round 1 gives a step from 100 up to 200.
        return static_cast<std::int64_t>((round + std::uniform_real_distribution()(random)) * whole / rounds);
    }

    void open() {
        disk.reset();
        ASSERT_TRUE(work->open());
        before = contentOf(work->folder());
        oldNumbers = work->storedNumbers();
        // Resets once more, so that the steps and bytes read later belong to the edit and not to
        // opening.
        disk.reset();
    }

    [[nodiscard]] int newNumber() const { return oldNumbers.first() + 1; }
    // Every stored number has to be the new one: from {4, 4} only {5, 5} counts as saved.
    [[nodiscard]] bool isSaved() const { return work->storedNumbers().count(newNumber()) == oldNumbers.size(); }

    // Judges each file by itself, so a kill between two files may turn {4, 4} into {5, 4} and
    // still pass.
    void expectOldOrNew() const {
        EXPECT_THAT(damagedFiles(work->folder(), before), IsEmpty());
        const QList<int> numbers = work->storedNumbers();
        for (int file = 0; file < numbers.size(); ++file)
            EXPECT_THAT(numbers[file], AnyOf(oldNumbers[file], newNumber())) << "file " << file;
    }

    /// Also shows how many steps a save takes, and how much room until the edit is stored.
    void workUndisturbed() {
        ASSERT_NO_FATAL_FAILURE(open());
        work->editAndSave();
        ASSERT_TRUE(waitUntil([this] { return isSaved(); }));
        // Read as soon as the edit is stored, while the steps are read after quitting and so
        // include what closing writes.
        bytesOfSave = disk.usedBytes();
        ASSERT_EQ(work->quit(), 0);
        stepsOfSave = disk.steps();
        expectOldOrNew();
        EXPECT_THAT(leftoversIn(work->folder()), IsEmpty());
    }

    const int rounds = static_cast<int>(runsOr(3));
    std::mt19937 random{firstSeed()};
    const std::unique_ptr<Work> work = GetParam().make();
    FaultyDisk disk{work->folder(), work->environment()};

    FolderContent before;
    QList<int> oldNumbers;
    std::int64_t stepsOfSave = 0;
    std::int64_t bytesOfSave = 0;
};

TEST_P(NothingIsLost, ToAKillInTheMiddleOfASave) {
    ASSERT_NO_FATAL_FAILURE(workUndisturbed());
    int leftNew = 0;
    int tooLate = 0;
    // The round advances only when the disk has struck, so each round ends with a real kill.
    for (int round = 0; round < rounds && !HasFailure();) {
        ASSERT_NO_FATAL_FAILURE(open());
        const std::int64_t step = momentOf(round, stepsOfSave);
        SCOPED_TRACE(testing::Message() << "round " << round << ", step " << step << " of " << stepsOfSave);
        disk.killAtStep(step, std::uniform_int_distribution(0, 99)(random));
        work->editAndSave();
        const int exitCode = work->quit();
        expectOldOrNew();
        if (disk.hasStruck()) {
            leftNew += isSaved();
            ++round;
        } else {
            // This save was shorter than the one that was measured. The round is done again.
            ASSERT_TRUE(exitCode == 0 && isSaved());
            // The next draw uses the new length, since the old one could give a step beyond the
            // end again.
            stepsOfSave = disk.steps();
            ASSERT_GT(stepsOfSave, 0);
            ++tooLate;
        }
    }
    // A last save without faults shows that the program can still work with what the kills have
    // left, and that no leftovers stay.
    ASSERT_NO_FATAL_FAILURE(workUndisturbed());
    std::cout << rounds << " kills among " << stepsOfSave << " steps, " << leftNew << " after the edit was stored; "
              << tooLate << " more came too late\n";
}

TEST_P(NothingIsLost, ToAFullDisk) {
    ASSERT_NO_FATAL_FAILURE(workUndisturbed());
    int complaints = 0;
    for (int round = 0; round < rounds && !HasFailure(); ++round) {
        ASSERT_NO_FATAL_FAILURE(open());
        const std::int64_t room = momentOf(round, bytesOfSave);
        SCOPED_TRACE(testing::Message() << "round " << round << ", room for " << room << " of " << bytesOfSave);
        disk.fillAfter(room);
        work->editAndSave();
        ASSERT_TRUE(waitUntil([this] { return work->complains() || isSaved(); })) << "The user is not told";
        const bool complains = work->complains();
        // This check runs while the disk is still full, before a second save could repair
        // anything.
        if (complains)
            expectOldOrNew();
        // The room has to come back first, or saving again would fail in the same way.
        disk.reset();
        if (complains) {
            ++complaints;
            work->saveAgain();
            ASSERT_TRUE(waitUntil([this] { return isSaved(); })) << "The edit is lost";
        }
        ASSERT_EQ(work->quit(), 0);
        expectOldOrNew();
        EXPECT_THAT(leftoversIn(work->folder()), IsEmpty());
    }
    // Without a single complaint, no round would have tested saving again.
    EXPECT_GT(complaints, 0);
    std::cout << rounds << " full disks, " << complaints << " before the edit was stored\n";
}

INSTANTIATE_TEST_SUITE_P(, NothingIsLost,
                         testing::Values(Kind{"LevelComposerOneFile", addingScreensToOneFile},
                                         Kind{"LevelComposerSplitTree", addingScreensToSplitProject},
                                         Kind{"LevelComposerSplitScene", editingSplitScene},
                                         Kind{"AssetComposer", addingImages}, Kind{"TextComposer", writingTexts},
                                         Kind{"Viewer", playing}, Kind{"Lighthouse", searchingThePier},
                                         Kind{"Jigsaw", solvingJigsaw}),
                         testing::PrintToStringParamName());

} // namespace
} // namespace tessarine::test
