#include "common/files/Files.h"
#include "tests/support/files/TestFolders.h"
#include "tests/support/viewer/GameRig.h"

#include <gtest/gtest.h>

namespace tessarine::viewer {
namespace {

using namespace test;

/// The sample in the player, with its banner for a game that has ended.
struct Arcade : testing::Test, GameRig {
    Arcade() {
        if (!copyFolder(sourceFolder() / "samples/Arcade", project.path()) || !start())
            throw std::runtime_error("the sample does not start: " + log.errors);
        engine().random.seed(1);
    }
    void open(int screen) {
        engine().navigation.nextScreenId = screen;
        frame(0);
        ASSERT_TRUE(settle());
        ASSERT_EQ(screenId(), screen);
        step(500);
    }
    GObject& named(const std::string& name) {
        for (GObject* each : game().player().currentScreen->descendants()) {
            if (each->name() == name)
                return *each;
        }
        throw std::runtime_error("the screen has no " + name);
    }
    bool isWon() { return named("won").isVisible(); }
};

TEST_F(Arcade, AGameThatHasBeenWonCanBeWonAgain) {
    constexpr int kDoubles = 9;
    constexpr int kLabyrinth = 15;
    constexpr int kIsland = 19;
    for (const char* time : {"first", "second"}) {
        open(kDoubles);
        for (int turn = 0; turn < 200 && !isWon(); ++turn) {
            constexpr GVec2f kWays[] = {{-90, 0}, {0, 90}, {90, 0}, {0, -90}};
            const GVec2f to = GVec2f{400, 300} + kWays[turn % 4];
            press(400, 300);
            dragTo(to.x, to.y);
            release(to.x, to.y);
            step(300);
        }
        EXPECT_TRUE(isWon()) << time;

        open(kLabyrinth);
        named("honey").state("sell");
        EXPECT_TRUE(isWon()) << time;

        open(kIsland);
        for (int child = 0; child < 4; ++child) {
            EXPECT_FALSE(isWon()) << time;
            named("served").state("served");
            step(2000);
        }
        EXPECT_TRUE(isWon()) << time;
    }
}

} // namespace
} // namespace tessarine::viewer
