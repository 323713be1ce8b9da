/*
 * Turns gained experience into a new level, pays for it and has a window present it. The payment
 * is immediate, while the window waits until it can be seen, with the amounts kept in the session.
 * The score, the public statistics and the display are brought up to date on every check, but a
 * backup and a save are made only after a new level.
 */
#include "viewer/economy/economics/play/LevelUp.h"

#include "viewer/core/options/SaveSoon.h"
#include "viewer/core/services/OnlineInterfaces.h"
#include "viewer/economy/common/Screens.h"
#include "viewer/economy/economics/EconomyReports.h"
#include "viewer/economy/economics/views/LocationWindow.h"

namespace tessarine::viewer::economy {
namespace {

constexpr int kDefaultPostingLevel = 4;
constexpr int kSecondsBetweenPosts = 15;

/// There are two windows: the second also presents the location that the level has opened.
void showLevelWindow(Economy& economy, Price reward) {
    const int level = economy.level();
    const std::span<Location> locations = economy.model.locations.all();
    // Looks for the first location that opens at exactly this level. One that was already open a
    // level earlier is no news and is passed over.
    const Location* opened = elementAt(locations, positionOf(locations, true, [level](const Location& each) {
                                           return each.opensAt == level && !each.isOpen(level - 1);
                                       }));
    const auto part = [&](const char* name) {
        // The suffix goes after the part's name: "Lvl" is looked up as "wndlevelLvl", or as
        // "wndlevelLvl2" when a location has opened.
        return economy.ui[std::string("wndlevel") + name + (opened ? "2" : "")];
    };
    if (!part(""))
        return;
    const LevelTables& tables = economy.model.tables;
    part("Lvl").showValue(level);
    part("Res1").showValue(reward.res1);
    part("Res2").showValue(reward.res2);
    // Shows the gain, not the total: a maximum that grows from 28 to 30 shows 2.
    part("En").showValue(minus(tables.maxEnergyForLevel(level), tables.maxEnergyForLevel(level - 1)));
    if (opened) {
        part("lico").showImage(opened->preview);
        part("ldsc").showText(opened->name);
    }
    part("").enter("open");
}

/// All levels that were reached during one game have one window.
void presentLevel(Economy& economy, Price reward) {
    // Either window will do for the waiting. Which one opens is decided later, from the level that
    // the player has by then.
    const Widget first = economy.ui["wndlevel"];
    const Widget window = first ? first : economy.ui["wndlevel2"];
    if (!window)
        return;
    std::optional<Price>& unseen = economy.session.unseenLevelReward;
    // Rewards add up until they are seen: two levels that pay 10 and 15 show 25.
    unseen = unseen.value_or(Price()) + reward;
    openWhenSeen(*window.object(), economy.later([&economy] {
        // Taking the sum out leaves nothing for further callbacks, so several levels still open
        // one window.
        if (const auto earned = std::exchange(economy.session.unseenLevelReward, std::nullopt))
            showLevelWindow(economy, *earned);
    }));
}

void rewardNewLevel(Economy& economy) {
    // Makes the waiting time between posts count as over, so that `postScore`, which runs after
    // this, can send the new level's score at once.
    economy.session.lastScorePost = 0;
    EconomyReports(economy).levelReached();
    const Price reward = economy.model.tables.rewardForReaching(economy.level());
    economy.addRes1(reward.res1, economy.rewardsHaveBonus());
    economy.addRes2(reward.res2, economy.rewardsHaveBonus());
    // Asks for more than can fit, so that the cap alone decides and the energy is filled up.
    economy.model.resources.addEnergyCapped(kMostInt);
    presentLevel(economy, reward);
}

// The social layer comes first, and the game center is used only when there is none, not when the
// layer's level or time limit holds a post back. After a post at second 100, the next can go out
// from 115 on. These limits don't apply to the game center.
void postScore(Economy& economy) {
    const int total = economy.model.resources.totalExp();
    const std::int64_t now = economy.engine.clock.now();
    if (auto* social = economy.object.getParamObject<ISocialLayer>("esocial")) {
        if (economy.level() >= economy.object.getParamInt("fbminlev", kDefaultPostingLevel) &&
            now - economy.session.lastScorePost >= kSecondsBetweenPosts) {
            economy.session.lastScorePost = now;
            social->ensureInit();
            social->postScore(total);
        }
    } else if (IGameCenter* gameCenter = economy.engine.singletons.gameCenter) {
        gameCenter->reportScore(total);
    }
}

} // namespace

void checkLevelUP(Economy& economy) {
    const bool gained = economy.model.resources.levelUp();
    // Paying comes before the steps below, so the score, the statistics and the display already
    // include the new level and its reward.
    if (gained)
        rewardNewLevel(economy);
    postScore(economy);
    EconomyReports(economy).writePublicStats();
    economy.update();
    if (gained)
        LocationWindow(economy).followLevel();
    if (GOptions* options = economy.engine.options(); options && gained) {
        options->backup(true);
        saveAfterStep(economy.engine, &economy.object, CloudSave::Yes, "checkLevelUP");
    }
}

} // namespace tessarine::viewer::economy
