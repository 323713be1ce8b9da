/*
 * Moves a row of a split project in another process, kills that process at random steps, and
 * checks that the next user finds the project as it was before the move or after it. One
 * undisturbed move gives the number of steps and the expected result. Each round first restores
 * the folder from a copy, so that every kill meets the same project.
 */
#include "tests/journeys/losses/FaultyDisk.h"
#include "tests/support/qt/OtherProcess.h"
#include "tests/support/random/Seeds.h"
#include "tests/support/tree/TreeRig.h"

#include <random>

namespace tessarine::test {
namespace {

using Outcome = OtherProcess::Outcome;

/// Takes the project file, the row and where it is to go.
const OtherProcess::Part moveRow("move a row", [](const QStringList& arguments) -> std::shared_ptr<void> {
    TreeRig bob("Bob");
    const bool moved = bob.storage.openProject(arguments[0]) && bob.drop({bob.at(arguments[1])}, bob.at(arguments[2]));
    // The pointer carries no data. It is null when the project cannot be opened or the row cannot
    // be dropped.
    return moved ? std::make_shared<bool>() : nullptr;
});

struct Move {
    const char* name;
    const char* row;
    const char* target;
};

void PrintTo(const Move& move, std::ostream* out) {
    *out << move.name;
}

/// The rows of each layout, as somebody finds them who opens the project now.
QStringList rowsIn(const QString& path) {
    TreeRig cid("Cid");
    EXPECT_TRUE(cid.storage.openProject(path));
    EXPECT_THAT(cid.prompts.texts(), testing::IsEmpty());
    QStringList rows;
    for (const auto& layout : cid.document.layouts()) {
        // The outline follows the current layout, so each layout is made current before its rows
        // are taken.
        cid.project.changeLayout(layout.get());
        rows << cid.outline();
    }
    return rows;
}

class MoveLosses : public testing::TestWithParam<Move> {};

TEST_P(MoveLosses, AKillLeavesTheRowInOnePlaceWithAllThatEachLayoutHasInIt) {
    TreeRig ann;
    const QString path = ann.createSample(level::SaveMode::Split, 2);
    ann.select({"menu/back/sun/ray"});
    ann.project.changeTreeItemEditMode();
    ann.objectAt("menu/back/sun/ray").changeProperty("sync", "0");
    // The spot is added while the second layout is current, so that the move also has to carry
    // what belongs to one layout.
    ann.project.changeLayout(ann.document.layoutAt(1));
    ann.addObjectRow("menu/back/sun/ray", "image", "spot");
    ann.storage.closeProject();

    const QString game = QFileInfo(path).path();
    ASSERT_TRUE(copyFolder(game, ann.folder / "before"));
    const auto undo = [&] { ASSERT_TRUE(removeFolder(game) && copyFolder(ann.folder / "before", game)); };
    QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
    FaultyDisk disk(game, environment);
    const auto move = [&] {
        return OtherProcess(moveRow, {path, GetParam().row, GetParam().target}, environment).await();
    };

    const QStringList before = rowsIn(path);
    ASSERT_EQ(move(), Outcome::Done);
    const std::int64_t steps = disk.steps();
    const QStringList after = rowsIn(path);
    // If both were equal, the comparison after a kill could not tell a finished move from none.
    ASSERT_NE(before, after);
    std::mt19937 random(firstSeed());
    const auto rounds = static_cast<std::int64_t>(runsOr(5));
    for (std::int64_t round = 0; round < rounds; ++round) {
        undo();
        const std::int64_t share = std::uniform_int_distribution<std::int64_t>(0, steps - 1)(random);
        // Spreads the kills evenly: with 5 rounds and 100 steps, round 2 gives a step from 40 to
        // 59. The last round reaches 99 at most, so the kill always falls within the measured
        // steps.
        const std::int64_t step = (round * steps + share) / rounds;
        disk.killAtStep(step, 50);
        ASSERT_EQ(move(), Outcome::Died);
        disk.reset();
        EXPECT_THAT(rowsIn(path), testing::AnyOf(before, after)) << "killed at step " << step << " of " << steps;
    }
}

INSTANTIATE_TEST_SUITE_P(Of, MoveLosses,
                         testing::Values(Move{"AnObject", "menu/back/sun", "extras/level/field"},
                                         Move{"AScene", "menu/back", "extras/level"}),
                         testing::PrintToStringParamName());

} // namespace
} // namespace tessarine::test
