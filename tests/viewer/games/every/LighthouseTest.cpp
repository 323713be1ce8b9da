/*
 * Plays scenes from a copy of the Lighthouse sample and checks what the player keeps: tasks,
 * pearls, saved options and music. Each test opens the game, drives objects through their states
 * by id, and reads the outcome from an object, the fake media or the options file. A second open()
 * in the same test uses the same folders, so it finds what the first run has saved. The ids are
 * those of the sample and have to follow it.
 */
#include "common/files/Files.h"
#include "tests/support/files/TestFolders.h"
#include "tests/support/viewer/GameRig.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/economy/tasks/GTaskOrganizer.h"
#include "viewer/social/common/GameChanges.h"
#include "viewer/widgets/basic/displays/GCounter.h"

#include <gtest/gtest.h>

namespace tessarine::viewer {
namespace {

using namespace test;

constexpr int kTasks = 149;

struct Lighthouse : testing::Test, GameRig {
    Lighthouse() {
        // A constructor cannot use ASSERT, so a failed copy is thrown, which fails the test before
        // its body runs.
        if (!copyFolder(sourceFolder() / "samples/Lighthouse", project.path()))
            throw std::runtime_error("the sample cannot be copied");
    }
    void open(int milliseconds) {
        ASSERT_TRUE(start()) << log.errors;
        step(milliseconds);
    }
    void tell(int id, int param, const char* state) {
        // Comes first, so that the state finds the parameter already set.
        object(id).setParamInt("param", param);
        object(id).state(state);
    }
};

TEST_F(Lighthouse, OilThatIsBoughtEarlyIsOilForTheLamp) {
    constexpr int kItems = 131;
    constexpr int kOil = 51;
    constexpr int kOilTask = 60;
    open(1500);
    tell(kItems, kOil, "add_param");
    for (const int task : {57, 58, 59}) {
        tell(kTasks, task, "show_id");
        tell(kTasks, task, "cheat_complete");
        for (const char* state : {"check", "generate"})
            tell(kTasks, task, state);
    }
    const auto oil = object<GTaskOrganizer>(kTasks).core().book.find(kOilTask);
    EXPECT_TRUE(oil->isOpen());
    tell(kTasks, kOilTask, "check");
    EXPECT_TRUE(oil->isCompleted());
}

TEST_F(Lighthouse, ADoorThatIsOpenedEarlyEndsItsTaskAtOnce) {
    constexpr int kDirector = 194;
    constexpr int kDoneWindow = 311;
    constexpr int kPierTask = 57;
    constexpr int kDoorTask = 58;
    open(1500);
    engine().options()->setPlayerInt("door", 1);
    tell(kTasks, kPierTask, "cheat_complete");
    object(kDirector).state("work");
    ASSERT_EQ(stateOf(kDoneWindow), "show");
    // Without this the window would still be in "show" from the pier task, and the last check
    // would pass whatever the director did.
    object(kDoneWindow).state("hide");
    object(kDirector).state("work");
    EXPECT_TRUE(object<GTaskOrganizer>(kTasks).core().book.find(kDoorTask)->isCompleted());
    EXPECT_EQ(stateOf(kDoneWindow), "show");
}

TEST_F(Lighthouse, TheParcelIsNotLostWhenTheGameEndsUnderItsWindow) {
    constexpr int kEconomy = 19;
    constexpr int kSales = 364;
    constexpr int kWindow = 355;
    constexpr int kPearls = 145;
    open(1500);
    for (const char* state : {"exp", "level_up"})
        tell(kEconomy, 40, state);
    // Read after the level has risen, so that only the parcel makes the difference of 10. A parcel
    // paid twice would fail as well.
    const int before = object<GCounter>(kPearls).value;
    object(kSales).state("check");
    ASSERT_EQ(stateOf(kWindow), "open");
    step();
    kill();
    open(1500);
    EXPECT_EQ(object<GCounter>(kPearls).value, before + 10);
}

TEST_F(Lighthouse, HasNotChangedWhereItWasOnlyLookedAt) {
    const auto lookAt = [&](const std::function<void()>& play = [] {}) {
        open(5000);
        play();
        game().close();
        GData saved;
        // EXPECT and not ASSERT, because the lambda returns a value.
        EXPECT_TRUE(saved.load(host.userFolder() / GOptions::kFile, true));
        return social::GameChanges(saved, 0);
    };
    // The next task has yet to be given.
    const social::GameChanges before = lookAt([&] {
        for (const char* state : {"cheat_complete", "check"})
            tell(kTasks, 57, state);
    });
    // 20,000 seconds, a little over five and a half hours.
    clock.elapsedMs += 20'000'000;
    EXPECT_FALSE(lookAt().isNewTo(before));
}

TEST_F(Lighthouse, TheMusicGoesOnAtTheDoorAlsoAfterARestart) {
    constexpr int kDoor = 2;
    open(1500);
    const int music = media.sounds.music;
    engine().navigation.nextScreenId = kDoor;
    step();
    ASSERT_TRUE(settle());
    EXPECT_EQ(media.sounds.musicBegun, 1);
    // Wipes what the fake remembers, so that the last check can pass only if the new run begins
    // the music itself.
    media.sounds.music = -1;
    open(100);
    EXPECT_EQ(screenId(), kDoor);
    EXPECT_EQ(media.sounds.music, music);
}

} // namespace
} // namespace tessarine::viewer
