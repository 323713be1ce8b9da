#include "viewer/widgets/basic/Fade.h"

#include "viewer/core/scene/OwnSettings.h"

namespace tessarine::viewer {

void Fade::unhide(GObject& widget) {
    if (widget.designedAlpha() > 0 || widget.sender() == &widget)
        return;
    const auto& settings = widget.engine().services.registerService<OwnSettings>(widget.engine());
    widget.giveParam("al", settings.designOf(widget, "al").value_or("1"));
    widget.setAlpha(0);
}

} // namespace tessarine::viewer
