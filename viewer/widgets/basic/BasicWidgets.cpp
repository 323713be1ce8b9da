#include "viewer/widgets/basic/BasicWidgets.h"

#include "viewer/core/Engine.h"
#include "viewer/widgets/basic/GButton.h"
#include "viewer/widgets/basic/GCheckBox.h"
#include "viewer/widgets/basic/GGroupBox.h"
#include "viewer/widgets/basic/GImage.h"
#include "viewer/widgets/basic/GText.h"

namespace tessarine::viewer {

void registerBasicWidgets(Engine& engine) {
    engine.factory.Register<GButton>();
    engine.factory.Register<GCheckBox>();
    engine.factory.Register<GGroupBox>();
    engine.factory.Register<GImage>();
    engine.factory.Register<GText>();
}

} // namespace tessarine::viewer
