/*
 * Maps the number of a hint type to its name and to the function that makes its action. Both
 * lookups read one table whose row is the number less one, so a new type needs a row at its end
 * and a higher kLastActionType.
 */
#include "viewer/games/hiddenobject/hint/ActionTypes.h"

#include "viewer/games/hiddenobject/hint/actions/AlphaAction.h"
#include "viewer/games/hiddenobject/hint/actions/BackgroundAction.h"
#include "viewer/games/hiddenobject/hint/actions/EllipseAction.h"
#include "viewer/games/hiddenobject/hint/actions/FlareAction.h"
#include "viewer/games/hiddenobject/hint/actions/GBombHintAction.h"
#include "viewer/games/hiddenobject/hint/actions/GChainLightingHintAction.h"
#include "viewer/games/hiddenobject/hint/actions/GFlyingSparkHintAction.h"
#include "viewer/games/hiddenobject/hint/actions/GLampHintAction.h"
#include "viewer/games/hiddenobject/hint/actions/GPauseTimerHintAction.h"
#include "viewer/games/hiddenobject/hint/actions/GStopAnomalyHintAction.h"
#include "viewer/games/hiddenobject/hint/actions/MagnifierAction.h"

namespace tessarine::viewer::hidden {
namespace {

struct ActionType {
    std::string_view name;
    std::unique_ptr<GAction> (*create)(GHiddenHint&, const GData&);
};

// Gives the constructors one common signature, so that a plain function pointer can stand in the
// table. An action must therefore be constructible from the hint and its element.
template <typename Action>
std::unique_ptr<GAction> make(GHiddenHint& hint, const GData& element) {
    return std::make_unique<Action>(hint, element);
}

// The order is the numbering: type 9 is row 8, "bomb". Swapping rows would give the groups "hnt1"
// to "hnt11" other actions.
constexpr ActionType kTypes[kLastActionType] = {
    {"ellipse", make<EllipseAction>},
    {"background", make<BackgroundAction>},
    {"flare", make<FlareAction>},
    {"magnifier", make<MagnifierAction>},
    {"alpha", make<AlphaAction>},
    {"flying_spark", make<GFlyingSparkHintAction>},
    {"chain_lighting", make<GChainLightingHintAction>},
    {"pause_timer", make<GPauseTimerHintAction>},
    {"bomb", make<GBombHintAction>},
    {"lamp", make<GLampHintAction>},
    {"stop_anomaly", make<GStopAnomalyHintAction>},
};

} // namespace

std::string_view hintActionName(int type) {
    return type >= 1 && type <= kLastActionType ? kTypes[type - 1].name : "";
}

// The type must lie between 1 and kLastActionType; it is used as an index without a check.
std::unique_ptr<GAction> createAction(int type, GHiddenHint& hint, const GData& element) {
    return kTypes[type - 1].create(hint, element);
}

} // namespace tessarine::viewer::hidden
