#include "tests/support/playing/ShippedSample.h"

#include <thread>

namespace tessarine::test {
namespace {

/// Places of buttons and signs that no caption covers, from their pivots.
constexpr QPoint kButtonEdge(-96, -6);
constexpr QPoint kSmallButtonEdge(-60, -4);
constexpr QPoint kSignRim(-33, -10);
/// The middle of a row of goals, and of the first cell of the inventory, in their tables.
constexpr QPoint kFirstGoal(330, 40);
constexpr QPoint kFirstCell(36, 36);

/// A player at the exported build of the sample Lighthouse, whose project is gone. A failed wait ends the journey.
struct Lighthouse : testing::Test {
    static void require(bool holds, const std::string& what) {
        if (!holds)
            throw std::runtime_error(what);
    }
    void start() { require(game.start(build), "the game does not start"); }
    void restart() {
        require(game.quit(), "the game ends badly: " + game.output().toStdString());
        start();
    }

    void see(const std::string& object, QPoint from) const {
        require(game.awaitPicture([&](const QImage& shown) { return sample.isShown(shown, object, from); }),
                "no " + object);
    }
    void press(const std::string& button) const {
        see(button, kButtonEdge);
        // A window that still opens takes no click, and nobody is quicker.
        std::this_thread::sleep_for(std::chrono::milliseconds(300));
        game.click(sample.placeOf(button));
    }
    void visit(const std::string& sign) const {
        see(sign, kSignRim);
        game.click(sample.placeOf(sign));
        press("loc_play");
    }
    /// Clicks everything until the list is done.
    void search(const std::string& place) const {
        see(place + "_back", {-20, 0});
        for (const std::string& thing : sample.namesOf("hidobj")) {
            if (thing.starts_with(place + '_'))
                game.click(sample.spotOn(thing));
        }
        press("found_on");
    }
    /// The new task's window has a button beside its goal.
    [[nodiscard]] QPoint awaitTask() const {
        const QPoint button = sample.placeOf("task_window_goals") + kFirstGoal + QPoint(252, 2);
        const QColor gold = sample.colourOf("goal_find", kSmallButtonEdge);
        require(game.awaitColour(button + kSmallButtonEdge, gold), "no new task");
        return button;
    }

    const ShippedSample sample{"Lighthouse"};
    PlayedGame game;
    const QString build = sample.exportBuild(game);
};

TEST_F(Lighthouse, IsPlayedUpToTheOpenDoorAndGoesOnAfterARestart) {
    start();
    (void)awaitTask();
    game.keepPicture("task");
    press("task_window_on");
    visit("sign_pier_open");
    search("pier");
    press("done_window_on");
    game.click(awaitTask());

    see("gate", {-60, 0});
    game.click(sample.spotOn("key"));
    const QPoint pouch = sample.placeOf("pouch_cells") + kFirstCell;
    const QColor brass = sample.colourOf("key", sample.spotOn("key") - sample.placeOf("key"));
    const auto isHeld = [&](const QImage& shown) {
        for (int x = -kFirstCell.x(); x < kFirstCell.x(); ++x) {
            if (PlayedGame::isNear(shown.pixelColor(pouch + QPoint(x, 0)), brass))
                return true;
        }
        return false;
    };
    require(game.awaitPicture(isHeld), "the key is not in the inventory");
    restart();
    require(game.awaitPicture(isHeld), "the key is lost");
    game.keepPicture("door");
    game.drag({pouch, sample.placeOf("gate")});
    press("done_window_on");
    (void)awaitTask();
    game.keepPicture("opened");
    press("task_window_on");
    see("sign_room_open", kSignRim);

    restart();
    see("sign_room_open", kSignRim);
    see("sign_lamp_shut", kSignRim);
    game.keepPicture("restarted");
    ASSERT_TRUE(game.quit());
    const QString economy = "ecomics" + sample.idOf("economy");
    EXPECT_EQ(game.option("p0." + economy + ".res1"), "55");
    EXPECT_EQ(game.option("p0." + economy + ".exp"), "20");
    EXPECT_EQ(game.option("p0.tasks" + sample.idOf("tasks") + ".t" + sample.textIdOf("q_door") + ".s"), "3");
}

} // namespace
} // namespace tessarine::test
