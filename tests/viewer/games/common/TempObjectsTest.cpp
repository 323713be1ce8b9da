/*
 * Checks the short-lived copies that a game makes of template objects. Spawning copies a template,
 * places it in the game's coordinates and starts it; advance then counts down its life, and clear
 * removes what is left. The template must come out unchanged.
 */
#include "viewer/games/common/TempObjects.h"

#include "tests/support/viewer/SceneRig.h"

#include <gmock/gmock.h>

namespace tessarine::viewer {
namespace {

TEST(TempObjects, AnEffectPlaysAtTheGamesPointForItsLifeAndLeavesItsTemplateAlone) {
    test::SceneRig rig(R"(<obj id="1" type="image" x="100" y="50" sx="2" sy="2"/>
        <obj id="2" type="machine"><st id="idle"/><st id="beg"/></obj>)");
    TempObjects effects;
    EXPECT_EQ(effects.spawnEffect(&rig.object(1), rig.object(1), {}), nullptr) << "an image is no effect";
    const Handle<GObject> copy = effects.spawnEffect(&rig.object(2), rig.object(1), {10, 5}, 90, 100);
    const Handle<GObject> lasting = effects.spawnEffect(&rig.object(2), rig.object(1), {});
    // Destroyed before its time is up, so the later advance and clear meet a copy that is already
    // gone.
    effects.spawnEffect(&rig.object(2), rig.object(1), {}, 0, 100)->destroy();

    ASSERT_TRUE(copy);
    EXPECT_EQ(copy->getStateName(), "beg");
    // The game stands at {100, 50} with scale 2, so the point {10, 5} becomes {100 + 20, 50 + 10}.
    EXPECT_EQ(std::tuple(copy->x, copy->y, copy->angle), std::tuple(120, 60, 90));
    EXPECT_FALSE(rig.object(2).params().has("ang"));

    rig.step();
    // A life of 100 ends exactly at 99 + 1. The copy without a life stays until clear.
    effects.advance(99);
    EXPECT_TRUE(copy);
    effects.advance(1);
    EXPECT_FALSE(copy);
    EXPECT_TRUE(lasting);
    effects.clear();
    EXPECT_FALSE(lasting);
}

TEST(TempObjects, ACopyOfAHiddenTemplateIsSeenAndWorksItsOwnParts) {
    test::SceneRig rig(R"(<obj id="1" type="machine" vis="0"><st id="idle"/><st id="beg"><set obj="2" st="on"/></st>
        <obj id="2" type="machine"><st id="off"/><st id="on"/></obj>
        <obj id="3" type="machine"><st id="first"><wait tm="50" go="next"/></st><st id="next"/></obj></obj>)");
    TempObjects effects;
    const GObject& copy = *effects.spawnEffect(&rig.object(1), rig.object(1), {});
    rig.step(100);
    // The copy's "beg" names object 2, which must mean the copy's own child; the template's child
    // stays "off".
    EXPECT_EQ(copy.children().at(0)->getStateName(), "on");
    EXPECT_EQ(copy.children().at(1)->getStateName(), "next") << "it has begun by itself, and is seen";
    EXPECT_EQ(rig.stateOf(2), "off");
}

} // namespace
} // namespace tessarine::viewer
