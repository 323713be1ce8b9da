/*
 * Runs a game in which the player drags a mover past walls and chasers to an exit. A press on the
 * mover sets m_grip; moves beyond the dead zone then go through dragMover() to Maze::follow(), and
 * each bit covered is added to m_trail. timer() hands that trail to the chasers, which follow it
 * when the mover is out of sight. Reaching the exit and being caught both end in tellEnd(), with
 * the groups "sst" and "fst". reset() puts mover and chasers back at their starts and empties the
 * trail.
 */
#include "viewer/games/puzzles/labyrinth/GLabyrinth.h"

#include "viewer/core/Engine.h"
#include "viewer/core/options/SaveSoon.h"
#include "viewer/media/images/IGResImg.h"
#include "viewer/widgets/basic/Look.h"

namespace tessarine::viewer::labyrinth {
namespace {

/// The pointer must have been this far from its press, across and down together, to move the mover.
constexpr float kDeadZone = 10;
constexpr GVec2f kStatusPlace{2, 52};

// Where the image lies around its reference point: with a dx of 20 and a width of 100 it reaches
// from -20 to 80.
GRectf frameOf(const GClip& image) {
    return {-image.getDx(), -image.getDy(), image.w(), image.h()};
}

} // namespace

void GLabyrinth::readParams() {
    readLook(m_mask, *this, "msk");
    readLook(m_moverLook, *this, "mover");
    m_debug = getParamBool("debug");
    // The maze asks m_mask through `this` at each test, but keeps a copy of the frame. So a new
    // mask image needs a new maze, or the bounds would be the old ones.
    m_maze = m_mask.hasImage() ? Maze([this](GVec2f point) { return m_mask.hitTest(point); }, frameOf(m_mask)) : Maze();
    // Uses the image of m_moverLook, so the look has to be read before.
    m_mover.outline = moverOutline();
    m_exit = {getParamFloat("exit_x"), getParamFloat("exit_y")};
}

void GLabyrinth::reset() {
    m_mover.position = {getParamFloat("start_x"), getParamFloat("start_y")};
    m_mover.mayUnstick = true;
    m_trail.clear();
    m_isOver = false;
    // Else it would run back to the pointer from its start.
    m_grip.reset();
    m_chasers.clear();
    for (const GDataPtr& element : params().findGroup("chaser")) {
        const GVec2f home{element->getFloat("ch_start_x"), element->getFloat("ch_start_y")};
        m_chasers.push_back({GChaser(home, element->getFloat("ch_r"), element->getFloat("ch_vel")), clip});
        m_chasers.back().look.setRes(element->getInt("ch_res", kNoId));
    }
}

std::vector<GVec2f> GLabyrinth::moverOutline() const {
    const GRectf frame = frameOf(m_moverLook);
    std::vector<GVec2f> outline;
    for (const IGResImg::Shape& shape : engine().images.getShapes(m_moverLook.res())) {
        if (shape.type != IGResImg::Shape::Type::Polygon)
            continue;
        // Moved by the corner of the frame, since a walker's outline is measured from its
        // position.
        for (const GVec2f vertex : shape.points)
            outline.push_back(vertex + GVec2f{frame.x, frame.y});
    }
    // Without a polygon the mover meets walls with the corners of its image.
    if (outline.empty())
        std::ranges::copy(frame.corners(), std::back_inserter(outline));
    return outline;
}

void GLabyrinth::getResources(ResourceLists& lists) {
    addImageParams(lists, {"msk", "mover"});
    for (const GDataPtr& element : params().findGroup("chaser"))
        lists.addImage(*element, "ch_res");
    GObject::getResources(lists);
}

/// Where the mover walks, a maze that shows only its walls is transparent.
bool GLabyrinth::hitTest(GVec2f point) {
    return GObject::hitTest(point) || recordHit(m_moverLook.hitTest(point - m_mover.position), HitKind::Image);
}

bool GLabyrinth::mouseDn(const PointerEvent& event) {
    return routePointer(&GObject::mouseDn, event, takesInput(), [&](GVec2f point) {
        if (!hitTest(point))
            return false;
        // A press beside the mover must not go on with an old grip.
        m_grip.reset();
        if (!m_moverLook.hitTest(point - m_mover.position))
            return keepsInput();
        // With the mover at (100, 50) and the press at (104, 53) the grip is (4, 3). Taking it off
        // the pointer's place later keeps the mover from jumping.
        m_grip = point - m_mover.position;
        m_pressPoint = event.pos;
        m_dragging = false;
        engine().press.follower = this;
        return keepsInput();
    });
}

bool GLabyrinth::mouseMv(const PointerEvent& event) {
    if (!visible || !m_grip || !event.pressed)
        return false;
    const GVec2f way = event.pos - m_pressPoint;
    // A way of (6, -4) adds up to 10 and starts the drag, one of (5, 4) does not. Once started it
    // goes on, even when the pointer returns to its press.
    m_dragging |= std::abs(way.x) + std::abs(way.y) >= kDeadZone;
    if (m_dragging)
        dragMover(globalToLocal(event.pos) - *m_grip);
    return true;
}

/// Also over another object, which would keep the move to itself.
bool GLabyrinth::capturedMove(GVec2f screenPoint) {
    return mouseMv({screenToParent(screenPoint), true});
}

void GLabyrinth::dragMover(GVec2f goal) {
    const GVec2f from = m_mover.position;
    bool isAtExit = false;
    // Bit by bit, for the chasers that follow its trail.
    while (Maze::hasMoved(m_maze.follow(m_mover, goal))) {
        // One point for up to ten pixels: a free way of 35 leaves about four. The loop ends
        // because follow() takes only steps that lead nearer to the goal, and pushes the mover out
        // of a wall just once.
        m_trail.push_back(m_mover.position);
        // Tested after each bit, so that a fast drag past the exit counts too.
        isAtExit |= (m_exit - m_mover.position).lengthSquared() <= m_moverLook.w() * m_moverLook.w();
    }
    m_blocked = m_mover.position == from && from != goal;
    if (!isAtExit)
        return;
    saveSoon(engine());
    tellEnd("sst");
}

void GLabyrinth::tellEnd(std::string_view group) {
    // Before the group, which may begin the game anew: set afterwards, it would mark the new game
    // as over.
    m_isOver = true;
    setStateObjects(group);
}

bool GLabyrinth::mouseUp(const PointerEvent& event) {
    return routePointer(&GObject::mouseUp, event, takesInput(), [&](GVec2f point) {
        m_grip.reset();
        return hitTest(point) && keepsInput();
    });
}

/// Also over another object or beside the labyrinth.
bool GLabyrinth::capturedRelease(GVec2f) {
    m_grip.reset();
    return false;
}

void GLabyrinth::timer(float dt) {
    GObject::timer(dt);
    // By index, because the group may initialise the labyrinth again. Nobody is caught once it has hidden it.
    for (std::size_t index = 0; isInSight() && index < m_chasers.size(); ++index) {
        if (m_chasers[index].mind.advance(dt, m_maze, {m_mover.position, m_moverLook.w(), m_trail}, engine().random))
            tellEnd("fst");
    }
}

void GLabyrinth::draw(IGRender& render) {
    if (!visible)
        return;
    drawScene(render);
    if (!m_debug)
        return;
    render.drawText(formatText("%s x = %s, y = %s", m_blocked ? "Collision!" : "Ok!",
                               formatFixed(m_mover.position.x, 6).c_str(), formatFixed(m_mover.position.y, 6).c_str()),
                    kStatusPlace.x, kStatusPlace.y);
}

void GLabyrinth::drawScene(IGRender& render) {
    const DrawScope scope(render, *this);
    render.setColor(kWhite);
    render.setFont(0);
    render.setFontSize(kLabelFontSize);
    clip.draw(render);
    if (m_debug)
        m_mask.draw(render);
    // At whole pixels, as isWall() also cuts off fractions when it tests the outline.
    drawAt(render, m_moverLook, {std::trunc(m_mover.position.x), std::trunc(m_mover.position.y)});
    for (const auto& [mind, look] : m_chasers) {
        const DrawScope place(render);
        render.translate(mind.body().position.x, mind.body().position.y);
        render.rotate(mind.body().angle);
        look.draw(render);
        // 0 stands for idle, 1 for chasing and 2 for returning.
        if (m_debug && look.hasImage())
            render.drawText(std::to_string(static_cast<int>(mind.mode())), 0, 0);
    }
    GObject::draw(render);
}

} // namespace tessarine::viewer::labyrinth
