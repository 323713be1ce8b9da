/*
 * Makes the widget, game, economy and social classes known to an engine by passing it to the
 * register function of each module in turn.
 */
#include "viewer/app/SceneClasses.h"

#include "viewer/economy/EconomyClasses.h"
#include "viewer/games/bubbles/BubbleGames.h"
#include "viewer/games/hiddenobject/HiddenObjectGames.h"
#include "viewer/games/match3/MatchThreeGames.h"
#include "viewer/games/minigames/MiniGames.h"
#include "viewer/games/puzzles/Puzzles.h"
#include "viewer/social/SocialClasses.h"
#include "viewer/widgets/basic/BasicWidgets.h"
#include "viewer/widgets/effects/EffectWidgets.h"
#include "viewer/widgets/motion/MotionWidgets.h"
#include "viewer/widgets/physics/PhysicsWidgets.h"
#include "viewer/widgets/table/TableWidgets.h"
#include "viewer/widgets/video/VideoWidgets.h"

namespace tessarine::viewer {

// A new module needs both its header above and its call here, since including the header alone
// registers nothing. The calls run in the order written, and no result is checked or returned.
void registerSceneClasses(Engine& engine) {
    registerBasicWidgets(engine);
    registerTableWidgets(engine);
    registerVideoWidgets(engine);
    registerEffectWidgets(engine);
    registerMotionWidgets(engine);
    registerPhysicsWidgets(engine);
    registerBubbleGames(engine);
    registerHiddenObjectGames(engine);
    registerMatchThreeGames(engine);
    registerPuzzles(engine);
    registerMiniGames(engine);
    registerEconomyClasses(engine);
    registerSocialClasses(engine);
}

} // namespace tessarine::viewer
