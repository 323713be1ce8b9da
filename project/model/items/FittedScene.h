#pragma once

#include "project/model/ValueCodec.h"
#include "project/model/items/Layout.h"
#include "project/model/items/Scene.h"

namespace tessarine::level {

/// A scene that comes from a layout of another size stays as far from the middle as it was there.
[[nodiscard]] inline std::unique_ptr<Scene> fitted(std::unique_ptr<Scene> scene, const Layout& from, const Layout& to) {
    if (const float shift = (to.width() - from.width()) / 2; shift != 0)
        scene->setPropertyValueSilently("x", floatToText(scene->getX() + shift));
    if (const float shift = (to.height() - from.height()) / 2; shift != 0)
        scene->setPropertyValueSilently("y", floatToText(scene->getY() + shift));
    return scene;
}

} // namespace tessarine::level
