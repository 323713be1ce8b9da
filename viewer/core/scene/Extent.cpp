/*
 * Tells what area an object takes up, and looks for a point in it and down through its shown
 * children.
 */
#include "viewer/core/scene/Extent.h"

#include "viewer/core/GObject.h"

#include <algorithm>

namespace tessarine::viewer {

GRectf extentOf(const GObject& object) {
    const GClip& clip = object.clip;
    // With an offset of 10 and a width of 50, it reaches from -10 to 40.
    return clip.hasImage() ? GRectf{-clip.getDx(), -clip.getDy(), clip.w(), clip.h()} : object.box();
}

bool covers(const GObject& object, GVec2f point) {
    const GVec2f forChildren = object.carriesChildren ? point : object.localToParent(point);
    return extentOf(object).contains(point) || std::ranges::any_of(object.children(), [&](const GObject* child) {
               return child->visible && !child->isScrolledAway && covers(*child, child->globalToLocal(forChildren));
           });
}

} // namespace tessarine::viewer
