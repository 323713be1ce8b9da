#include "common/files/Files.h"
#include "tests/support/files/TestFolders.h"
#include "tests/support/viewer/GameRig.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/economy/tasks/GTaskOrganizer.h"
#include "viewer/social/common/GameChanges.h"

#include <gtest/gtest.h>

namespace tessarine::viewer {
namespace {

using namespace test;

constexpr int kTasks = 149;

TEST(Lighthouse, OilThatIsBoughtEarlyIsOilForTheLamp) {
    constexpr int kItems = 131;
    constexpr int kOil = 51;
    constexpr int kOilTask = 60;
    GameRig rig;
    ASSERT_TRUE(copyFolder(sourceFolder() / "samples/Lighthouse", rig.project.path()));
    ASSERT_TRUE(rig.start()) << rig.log.errors;
    rig.step(1500);
    const auto tell = [&](int id, int param, const char* state) {
        rig.object(id).setParamInt("param", param);
        rig.object(id).state(state);
    };
    tell(kItems, kOil, "add_param");
    for (const int task : {57, 58, 59}) {
        tell(kTasks, task, "show_id");
        tell(kTasks, task, "cheat_complete");
        for (const char* state : {"check", "generate"})
            tell(kTasks, task, state);
    }
    const auto oil = rig.object<GTaskOrganizer>(kTasks).core().book.find(kOilTask);
    EXPECT_TRUE(oil->isOpen());
    tell(kTasks, kOilTask, "check");
    EXPECT_TRUE(oil->isCompleted());
}

TEST(Lighthouse, HasNotChangedWhereItWasOnlyLookedAt) {
    GameRig rig;
    ASSERT_TRUE(copyFolder(sourceFolder() / "samples/Lighthouse", rig.project.path()));
    const auto lookAt = [&](const std::function<void()>& play = [] {}) {
        EXPECT_TRUE(rig.start()) << rig.log.errors;
        rig.step(5000);
        play();
        rig.game().close();
        GData saved;
        EXPECT_TRUE(saved.load(rig.host.userFolder() / GOptions::kFile, true));
        return social::GameChanges(saved, 0);
    };
    // The next task has yet to be given.
    const social::GameChanges before = lookAt([&] {
        GObject& tasks = rig.object(kTasks);
        tasks.setParamInt("param", 57);
        for (const char* state : {"cheat_complete", "check"})
            tasks.state(state);
    });
    rig.clock.elapsedMs += 20'000'000;
    EXPECT_FALSE(lookAt().isNewTo(before));
}

} // namespace
} // namespace tessarine::viewer
