/*
 * Finds out through a dynamic_cast to Keeper what an object keeps; without that base it keeps
 * nothing, unless its type is Options.
 */
#include "viewer/core/scene/Keeper.h"

namespace tessarine::viewer {

bool keepsState(const GObject& object, std::string_view state) {
    const auto* keeper = dynamic_cast<const Keeper*>(&object);
    return object.getType() == TypeCode::Options || (keeper && keeper->keeps(state));
}

bool keepsParam(const GObject& object, std::string_view path) {
    const auto* keeper = dynamic_cast<const Keeper*>(&object);
    return object.getType() == TypeCode::Options || (keeper && keeper->stores(path));
}

bool isAmountOfGift(const GObject& object, const GData& command) {
    const auto* keeper = dynamic_cast<const Keeper*>(&object);
    // A command without "st" brings no state and so has no amount, although Keeper::keeps says yes
    // by default.
    return keeper && command.has("st") && keeper->keeps(command.getStr("st")) &&
           keeper->isAmount(command.getStr("par"), command.getStr("st"));
}

} // namespace tessarine::viewer
