#include "viewer/core/scene/Keeper.h"

namespace tessarine::viewer {

bool keeps(const GObject& object, std::string_view parameter) {
    const auto* keeper = dynamic_cast<const Keeper*>(&object);
    return object.getType() == TypeCode::Options ||
           (keeper && (parameter.empty() ? keeper->keeps() : keeper->stores(parameter)));
}

} // namespace tessarine::viewer
