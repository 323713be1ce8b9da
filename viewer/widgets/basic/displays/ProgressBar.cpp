/*
 * Draws a progress object in one of several ways, in the owner's own coordinates. readParams picks
 * the kind and the images, and draw then gets the share to show. Line and curve repeat the tail
 * image until the filled length or angle is covered, cut the last piece, and move the object in
 * "objCurr" to the end of the filled part. Without a tail image they draw nothing but log it,
 * unless a line is marked "plain". The strip of cells ignores the share and takes its frames from
 * the options.
 */
#include "viewer/widgets/basic/displays/ProgressBar.h"

#include "viewer/base/Log.h"
#include "viewer/core/DrawScope.h"
#include "viewer/media/render/IGRender.h"
#include "viewer/widgets/basic/Look.h"
#include "viewer/widgets/basic/Tiling.h"
#include "viewer/widgets/basic/displays/StoredValue.h"

#include <algorithm>
#include <numbers>

namespace tessarine::viewer {
namespace {

constexpr int kMostPieces = 4096;
constexpr float kQuarterTurn = 90;
constexpr float kHalfTurn = 180;

// The width is capped at the image's own, so callers may pass all that remains of the bar and get
// a whole piece until the last one.
void drawPiece(IGRender& render, const GClip& image, float width, GVec2f at) {
    if (image.hasImage())
        image.drawEx(render, {0, 0, std::min(width, image.w()), image.h()}, at);
}

} // namespace

void ProgressBar::readParams() {
    m_kind = static_cast<Kind>(m_owner.getParamInt("tp"));
    readLook(m_border, m_owner, "resBBord");
    readLook(m_tail, m_owner, "resTail");
    readLook(m_marker, m_owner, "resCurr");
    m_overlap = usableOverlap(static_cast<float>(m_owner.getParamInt("cov")), m_tail.w());
}

void ProgressBar::setTail(int image) {
    if (image >= 0)
        m_tail.setRes(image);
}

void ProgressBar::draw(IGRender& render, float share) const {
    if (m_kind == Kind::Animation)
        drawAnimation(render);
    else if (m_kind == Kind::Line && !m_tail.hasImage() && m_owner.getParamBool("plain"))
        drawPlainLook(render, share);
    else if (m_kind == Kind::Line && checkTail("Line"))
        drawLine(render, share);
    else if (m_kind == Kind::Curve && checkTail("Curve"))
        drawCurve(render, share);
}

bool ProgressBar::checkTail(const char* kind) const {
    if (!m_tail.hasImage())
        consoleLog("\nGProgress::%s::draw: заполнитель не указан для прогреса %d", kind, m_owner.id());
    return m_tail.hasImage();
}

void ProgressBar::drawAnimation(IGRender& render) const {
    // A copy, since each cell sets its own frame and the owner's clip should keep its frame.
    GClip cell = m_owner.clip;
    if (!cell.hasImage())
        return;
    const GVec2f step = m_owner.getParamBool("ver")
                            ? GVec2f{0, static_cast<float>(m_owner.getParamInt("dy")) + cell.h()}
                            : GVec2f{static_cast<float>(m_owner.getParamInt("dx")) + cell.w(), 0};
    const StoredValue stored(m_owner, StoredValue::Scope::Global);
    const int cells = std::clamp(m_owner.getParamInt("num", 1), 1, kMostPieces);
    // Centres the strip, starting one step early because the loop moves before it draws. Three
    // cells with a step of 10 start at -20 and are drawn at -10, 0 and 10.
    const GVec2f beforeFirst = step * (-(1 + static_cast<float>(cells)) / 2);
    render.translate(beforeFirst.x, beforeFirst.y);
    for (int number = 0; number < cells; ++number) {
        render.translate(step.x, step.y);
        // The cell's number is the suffix of the stored place: with level "stars" and no game or
        // player, the frames come from "stars0", "stars1" and so on.
        cell.setFrame(toInt(stored.load(std::to_string(number))));
        cell.draw(render);
    }
}

void ProgressBar::drawPlainLook(IGRender& render, float share) const {
    const float filled = share * m_owner.w;
    drawPlainBar(render, 0, 0, m_owner.w, m_owner.h, kWhite);
    drawPlainBar(render, 0, 0, filled, m_owner.h, kActiveFill);
    drawPiece(render, m_marker, m_marker.w(), {filled, m_owner.h / 2});
    placeMarkerObject({filled, m_owner.h / 2});
}

void ProgressBar::drawLine(IGRender& render, float share) const {
    const float middle = m_owner.h / 2;
    const float filled = share * m_owner.w;
    const float width = m_tail.w();
    // Checked again here, since setTail may have brought an image of another width after
    // readParams.
    const float overlap = usableOverlap(m_overlap, width);
    drawPiece(render, m_border, m_border.w(), {0, middle});
    float start = 0;
    // With width 20, overlap 5 and 40 filled, pieces start at 0, 15 and 30, and the last is cut to
    // 15. A width of 0 would never advance, and the cap on pieces bounds the work for tiny steps.
    for (int piece = 0; width > 0 && start < filled && piece < kMostPieces; ++piece, start += width - overlap)
        drawPiece(render, m_tail, overlap + filled - start, {start + width / 2, middle});
    drawPiece(render, m_marker, m_marker.w(), {filled, middle});
    placeMarkerObject({filled, middle});
}

void ProgressBar::drawCurve(IGRender& render, float share) const {
    const GVec2f centre{m_owner.w / 2, m_owner.h / 2};
    // The circle's diameter is the owner's height. With height 100 and a tail 20 high, pieces sit
    // 40 from the centre, so their outer edge meets the radius of 50.
    const GVec2f rim{0, (m_tail.h() - m_owner.h) / 2};
    const float mirror = m_owner.getParamBool("angDir") ? -1 : 1;
    // The rim point lies on the vertical axis, so a quarter turn back lets an "angBeg" of 0 begin
    // on the horizontal one.
    const float startAngle = m_owner.getParamFloat("angBeg") - kQuarterTurn;
    const float filled = share * m_owner.getParamFloat("angCurv", kHalfTurn);
    const float width = m_tail.w();
    // The advance of one piece as a part of the circumference, turned into an angle: at height 100
    // the circumference is about 314, so an advance of 31.4 takes a tenth of a full turn.
    const float pieceAngle =
        (width - usableOverlap(m_overlap, width)) / (m_owner.h * std::numbers::pi_v<float>)*kFullTurn;

    const DrawScope scope(render);
    render.translate(centre.x, centre.y);
    render.scale(1, mirror);
    render.rotate(startAngle);
    drawPiece(render, m_border, m_border.w(), rim);
    float angle = 0;
    for (int piece = 0; pieceAngle > 0 && angle < filled && piece < kMostPieces; ++piece, angle += pieceAngle) {
        const DrawScope turned(render);
        render.rotate(angle);
        // If a piece covers 36 degrees and 90 are filled, pieces lie at 0, 36 and 72, and the last
        // gets 18/36, half its width.
        drawPiece(render, m_tail, width * (filled - angle) / pieceAngle, rim);
    }
    drawPiece(render, m_marker, m_marker.w(), rim);
    // The marker object is placed in the owner's coordinates, outside the renderer's transforms,
    // so the rotation and the mirroring are repeated by hand.
    const GVec2f tip = GVec2f{-width / 2, rim.y}.rotated((startAngle + filled) * kRadiansPerDegree);
    placeMarkerObject(centre + GVec2f{tip.x, tip.y * mirror});
}

void ProgressBar::placeMarkerObject(GVec2f point) const {
    if (GObject* marker = m_owner.getParamObject("objCurr"))
        marker->setScreenPos(m_owner, point);
}

} // namespace tessarine::viewer
