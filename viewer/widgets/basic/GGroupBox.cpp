/*
 * Draws a clip with its children on top and, when a child reports being ticked, unticks the other
 * check boxes.
 */
#include "viewer/widgets/basic/GGroupBox.h"

#include "viewer/core/DrawScope.h"
#include "viewer/widgets/basic/GCheckBox.h"

namespace tessarine::viewer {

void GGroupBox::draw(IGRender& render) {
    if (!visible)
        return;
    const DrawScope scope(render, *this);
    clip.draw(render);
    GObject::draw(render);
}

int GGroupBox::say(GObject* from, Message message, int) {
    if (message != Message::CheckBoxOn || !from)
        return 0;
    from->state("on", this);
    // A box that toggle turns off sends its parent no message, so unticking the others does not
    // lead back into say.
    forEachChild([&](GObject& child) {
        auto* other = child.as<GCheckBox>();
        if (!other || other == from)
            return;
        other->beginning().becomeHis();
        if (other->isOn()) {
            other->toggle();
            other->state("off", this);
        }
    });
    return 0;
}

} // namespace tessarine::viewer
