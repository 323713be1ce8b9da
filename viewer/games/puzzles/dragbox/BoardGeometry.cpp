/*
 * Derives the layout of a board from its owner's parameters and token image: cell size, token
 * scale, pivot and the range of positions. The same steps run once for each direction, with the
 * names and defaults taken from a table. An axis whose cell comes out as 0 is left unfinished, and
 * isVoid reports that.
 */
#include "viewer/games/puzzles/dragbox/BoardGeometry.h"

#include "viewer/widgets/basic/Look.h"

namespace tessarine::viewer::dragbox {
namespace {

/// The parameters of one direction.
struct Axis {
    float GVec2f::*part;
    const char* fieldKey;
    int defaultField;
    const char* rangeBefore;
    const char* rangeAfter;
};

constexpr Axis kAxes[] = {{&GVec2f::x, "field_w", 350, "range_l", "range_r"},
                          {&GVec2f::y, "field_h", 400, "range_t", "range_b"}};

} // namespace

BoardGeometry::BoardGeometry(const GObject& owner, int cols, int rows) {
    GClip token = owner.clip;
    readLook(token, owner, "token");
    const GVec2f image{token.w(), token.h()};
    const GVec2f counts{static_cast<float>(cols), static_cast<float>(rows)};
    const GVec2f size{owner.w, owner.h};
    const GVec2f origin{owner.px, owner.py};
    for (const auto& [part, fieldKey, defaultField, rangeBefore, rangeAfter] : kAxes) {
        const int field = owner.getParamInt(fieldKey);
        const float share = static_cast<float>(field > 0 ? field : defaultField) / counts.*part;
        // Without an image in both directions the share stands in for its size.
        const float reference = image.x > 0 && image.y > 0 ? image.*part : share;
        const bool fitsImage = owner.getParamBool("autosize");
        cell.*part = std::trunc(fitsImage ? reference : share);
        // A scale of 0 would be divided by below.
        if (cell.*part == 0)
            continue;
        tokenScale.*part = fitsImage ? 1 : cell.*part / reference;
        const float board = cell.*part * counts.*part;
        pivot.*part = size.*part != 0 ? board / size.*part * origin.*part : 0;
        const float tokenSize = cell.*part / tokenScale.*part;
        // The range is in unscaled token units: 7 columns in 350 give cells of 50, an image of 100
        // is scaled by 0.5, and the board ends at 700 before `range_r` is added.
        rangeEnd.*part = board / tokenScale.*part + std::trunc(owner.getParamFloat(rangeAfter) * tokenSize);
        rangeStart.*part = std::min(-std::trunc(owner.getParamFloat(rangeBefore) * tokenSize), rangeEnd.*part);
    }
}

bool BoardGeometry::isVoid() const {
    return cell.x == 0 || cell.y == 0;
}

} // namespace tessarine::viewer::dragbox
