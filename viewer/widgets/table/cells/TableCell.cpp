/*
 * Switches a cell between kinds of content and settles what becomes of the object shown: an
 * adopted one moves under the table and back, a template's copy is destroyed, a referenced one is
 * merely forgotten.
 */
#include "viewer/widgets/table/cells/TableCell.h"

namespace tessarine::viewer {

void TableCell::reset(Kind newKind) {
    kind = newKind;
    image.setRes(kNoId);
    overlay.setRes(kNoId);
    mark = 0;
    hiding = Hiding::No;
}

void TableCell::adopt(GObject& shown) {
    reset(Kind::Object);
    object = &shown;
    // Taken before insert(), which changes the parent.
    formerParent = shown.parent();
    if (shown.parent() == &table)
        return;
    table.insert(shown);
    // Also what was hidden until now, like a tool that the player is given.
    shown.visible = true;
}

void TableCell::release() {
    // Emptied first, so that a nested call finds nothing left to release.
    GObject* former = std::exchange(object, nullptr);
    if (former && kind == Kind::Template)
        former->destroy();
    else if (former && kind == Kind::Object && formerParent && formerParent.get() != &table)
        formerParent->insert(*former);
    kind = Kind::Nothing;
}

void TableCell::setMark(int bits) {
    // Only a change to exactly this mark sends the copy into its "cross" state.
    if (std::exchange(mark, bits) != bits && bits == kCrossed && kind == Kind::Template && object)
        object->state("cross", &table);
}

GVec2f TableCell::contentSize() const {
    if (kind == Kind::Text)
        return text.size();
    if (kind == Kind::Image)
        return {image.w(), image.h()};
    return object ? GVec2f{object->w, object->h} : GVec2f{};
}

} // namespace tessarine::viewer
