/*
 * Checks that a level's value lies over the skill level's and the skill's over the design's, with
 * zero as none of its own.
 */
#include "viewer/core/scene/LevelValue.h"

#include <gtest/gtest.h>

namespace tessarine::viewer {
namespace {

TEST(LevelValue, LiesOverThatOfTheSkillLevelAndOverTheDesign) {
    GData battle("obj");
    battle.setAttr("time", "60");
    const auto withLevel = [&](int time) {
        setForLevel(battle, "time", time);
        return battle.getInt("time");
    };
    setForLevel(battle, "time", 90, Setter::Skill);
    EXPECT_EQ(withLevel(0), 90) << "a level without a time";
    EXPECT_EQ(withLevel(30), 30);
    EXPECT_EQ(withLevel(20), 20);
    EXPECT_EQ(withLevel(0), 90);
    EXPECT_EQ(withLevel(30), 30);
    // Zero withdraws the skill's 90 and the level's 30 with it, so the designed 60 shows until the
    // level sets again.
    setForLevel(battle, "time", 0, Setter::Skill);
    EXPECT_EQ(battle.getInt("time"), 60) << "the next monster has none, and its level has yet to start";
    EXPECT_EQ(withLevel(30), 30);
    battle.setAttr("time", "45");
    EXPECT_EQ(withLevel(0), 45) << "a script has set it since";
}

} // namespace
} // namespace tessarine::viewer
