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

} // namespace tessarine::viewer
