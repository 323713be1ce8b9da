/*
 * Lets two users edit one split project at random on a slow disk, with kills in between, and
 * checks that whatever was seen in the files is still there unless somebody deleted it. remember()
 * reads the files after each action and collects the items with their highest x. At the end,
 * work() takes out what was deleted, and expectNothingLost() compares each layout with the rest.
 * The seed fixes the random numbers, but not the timing of the programs.
 */
#include "tests/journeys/losses/SharedWork.h"
#include "tests/support/project/TestEditor.h"
#include "tests/support/random/Seeds.h"

#include <QElapsedTimer>

namespace tessarine::test {
namespace {

using std::chrono_literals::operator""us;

/// Two people work at random on one project, on a slow disk. Their programs are killed now and then.
class SharedWorkJourney : public testing::Test {
protected:
    SharedWorkJourney() {
        for (const char* name : {"menu", "level"}) {
            level::Screen& screen = maker.addScreen(name);
            for (const char* sceneName : {"back", "front"}) {
                level::Scene& scene = maker.addScene(screen, sceneName);
                for (const char* object : {"one", "two"})
                    maker.addObject(scene, "image", object);
            }
        }
        // Its fonts would be offered at every start.
        EXPECT_TRUE(writeFile(maker.storage.getProjectDir() + "/app.icf", "[Game]\n"));
        EXPECT_TRUE(maker.storage.saveProject());
        maker.storage.closeProject();
    }

    void work(int seconds) {
        SharedWork ann("Ann", path, random);
        SharedWork bob("Bob", path, random);
        const int delay = below(8'000);
        for (SharedWork* user : {&ann, &bob})
            user->disk().slowDown(delay * 1us);
        QElapsedTimer time;
        for (time.start(); time.elapsed() < 1000 * seconds;) {
            SharedWork& user = below(2) == 0 ? ann : bob;
            // Covers the first start as well as a new start after a kill.
            if (!user.isRunning()) {
                ASSERT_TRUE(user.open()) << "The project cannot be opened";
            } else if (user.disk().isInUse()) {
                // What is typed now could answer a question that the program has yet to ask.
                continue;
            } else if (below(12) == 0) {
                // This only arms the kill. It strikes in the middle of whatever the program does
                // when it reaches that step.
                user.disk().killAtStep(below(60), below(100));
                ++kills;
            } else if (&user == &ann && below(6) == 0) {
                user.changeLayouts();
            } else {
                user.editAndSave();
            }
            remember();
        }
        for (SharedWork* user : {&ann, &bob}) {
            // Asked before the reset, because isRunning() depends on whether the disk has struck.
            // Only a program that is still alive can be expected to quit with 0.
            const bool isRunning = user->isRunning();
            user->disk().reset();
            user->disk().slowDown(0us);
            EXPECT_TRUE(!isRunning || user->quit() == 0);
            // Looks once more, since closing may still have stored something.
            remember();
        }
        // Only now: what one has deleted may lie in the files of another layout until the end.
        for (const SharedWork* user : {&ann, &bob}) {
            for (const int id : user->deletedItems())
                saved.remove(id);
        }
    }

    void remember() {
        for (const SavedItems& items : savedItemsIn(path)) {
            // An item seen for the first time enters with x 0, so screens and scenes are
            // remembered too. If one layout has 5 and another 7, then 7 stays.
            for (auto item = items.cbegin(); item != items.cend(); ++item)
                saved[item.key()].x = std::max(saved[item.key()].x, item->x);
        }
    }

    /// A colleague who comes last finds everything, in each layout.
    void expectNothingLost() {
        maker.prompts.shown.clear();
        // The layouts have to be aligned before the files are read, because each one is held to
        // the highest x found in any of them.
        ASSERT_TRUE(maker.storage.openProject(path) && maker.storage.splitFiles().alignLayouts())
            << maker.prompts.texts().join('\n');
        maker.storage.closeProject();
        const QMap<QString, SavedItems> found = savedItemsIn(path);
        // An unreadable project file gives an empty map, and the loops below would then pass
        // without checking anything.
        ASSERT_FALSE(found.isEmpty());
        for (const QString& layout : found.keys()) {
            for (auto item = saved.cbegin(); item != saved.cend(); ++item) {
                ASSERT_TRUE(found[layout].contains(item.key())) << item.key() << " is lost in " << layout;
                // A larger x is fine, as it comes from an edit stored after the last look.
                ASSERT_GE(found[layout][item.key()].x, item->x)
                    << "An edit of " << item.key() << " is lost in " << layout;
            }
        }
    }

    int below(int bound) { return static_cast<int>(random() % static_cast<unsigned>(bound)); }

    TestEditor maker{TestEditor::Types::Shipped, "Cid"};
    // Needs the maker, so it has to be declared after it.
    const QString path = maker.createProject("Game", level::SaveMode::Split, 2);
    std::mt19937 random;
    SavedItems saved;
    int kills = 0;
};

class InARandomRun : public SharedWorkJourney, public testing::WithParamInterface<unsigned> {};

TEST_P(InARandomRun, WhatTwoPeopleHaveSavedStaysUntilOneDeletesIt) {
    // Has to come before work(), since both users draw from this same generator.
    random.seed(GetParam());
    ASSERT_NO_FATAL_FAILURE(work(static_cast<int>(numberFromEnvironment("TESSARINE_SECONDS", 15))));
    expectNothingLost();
    std::cout << saved.size() << " items, " << kills << " kills\n";
}

INSTANTIATE_TEST_SUITE_P(Seed, InARandomRun, testing::ValuesIn(seedsOr({1})), testing::PrintToStringParamName());

} // namespace
} // namespace tessarine::test
