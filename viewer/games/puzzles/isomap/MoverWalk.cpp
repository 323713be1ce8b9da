/*
 * Walks a mover along its route, from choosing a finish to the single step on an edge. setOut()
 * and headForFinish() plan a route, reachNode() decides at each node whether to stop, plan again
 * or go on, and advance() moves along the edge between. Scripts, clicks and the chase share the
 * parameter "finish", and NodeParam remembers what stood there before the walk wrote to it.
 * Without a way the mover waits at a node kept in "start", from which the next planning begins.
 */
#include "viewer/games/puzzles/isomap/MoverWalk.h"

#include "viewer/games/puzzles/isomap/GIsoMap.h"
#include "viewer/games/puzzles/isomap/GIsoMover.h"
#include "viewer/games/puzzles/isomap/Neighbours.h"

#include <algorithm>

namespace tessarine::viewer::isomap {
namespace {

using State = GIsoMover::State;

constexpr int kNoNode = IsoGraph::kNoNode;
constexpr float kUsualTopSpeed = 100;
constexpr float kUsualPowerlessShare = 0.2F;

} // namespace

// A value that the walk did not write itself is kept as the former one. If "finish" is 5 and the
// walk writes 8 and then 9, the former value stays 5, because 8 was its own.
void NodeParam::write(GObject& mover, int node) {
    if (const std::string found = mover.getParamStr(m_key); found != mover.getParamStr(m_written))
        mover.setParam(m_former, found);
    mover.setParamInt(m_written, node);
    mover.setParamInt(m_key, node);
}

void NodeParam::restore(GObject& mover) {
    const std::string written = mover.getParamStr(m_written);
    if (written.empty())
        return;
    // A value that someone else has set since the last write is left alone.
    if (mover.getParamStr(m_key) == written)
        mover.setParam(m_key, mover.getParamStr(m_former));
    mover.setParam(m_written, "");
    mover.setParam(m_former, "");
}

float MoverWalk::speed() const {
    return m_mover.body().speedFactor() * m_speed;
}

GIsoMover* MoverWalk::blocker() const {
    return m_blocker;
}

bool MoverWalk::plan(int start) {
    const GIsoMap* map = m_mover.map();
    if (!m_route.plan(map ? &map->graph() : nullptr, start, m_finish, m_mover.traits().roads))
        return false;
    m_waitingForPath = m_roadsChanged = false;
    m_mover.state(State::NextSpline);
    return true;
}

// Rewinding takes the mover off its route, so headForFinish() then asks startNode(), which finds
// the node written here.
void MoverWalk::waitAt(int node) {
    m_waitingForPath = true;
    m_startParam.write(m_mover, node);
    m_route.rewind();
}

void MoverWalk::stayHere() {
    if (m_route.getPathNode() != kNoNode)
        waitAt(m_route.getPathNode());
}

void MoverWalk::leaveRoad() {
    m_route = {};
    m_waitingForPath = false;
    m_pendingFinish = m_clickedFinish = m_chased = kNoNode;
    m_blocker = nullptr;
    m_startParam.restore(m_mover);
    m_finishParam.restore(m_mover);
}

void MoverWalk::noteFinish() {
    m_pendingFinish = m_mover.getParamInt("finish", kNoNode);
}

void MoverWalk::noteClick(int node) {
    m_finishParam.write(m_mover, node);
    m_clickedFinish = node;
}

void MoverWalk::takeFinish() {
    m_pendingFinish = kNoNode;
    m_finish = m_mover.getParamInt("finish", kNoNode);
}

// Falls back on the nearest node when "start" names none. It uses m_finish, so takeFinish() has to
// run before it.
int MoverWalk::startNode() const {
    const int node = m_mover.getParamInt("start", kNoNode);
    const GIsoMap* map = m_mover.map();
    const bool isAnywhere = map && m_finish != kNoNode && !map->graph().isNode(node);
    return isAnywhere ? map->graph().nearestNode(m_mover.position()) : node;
}

void MoverWalk::setOut() {
    takeFinish();
    // It leaps to its start, so its way does not bend away from the road that it was on.
    m_route = {};
    const int start = startNode();
    // At once, or those beside the road would still meet it where it was. Without a way it stays there.
    const GVec2f former = m_mover.position();
    leapTo(start);
    // A mover whose start is its finish needs no way and stays where it has leapt to.
    if (!plan(start) && start != m_finish)
        m_mover.setPosition(former);
}

void MoverWalk::leapTo(int node) {
    if (const GIsoMap* map = m_mover.map(); map && map->graph().isNode(node))
        m_mover.setPosition(map->graph().node(node).position);
}

void MoverWalk::headForFinish() {
    takeFinish();
    const bool isOnRoute = m_route.getPathNode() != kNoNode;
    const int start = isOnRoute ? m_route.getNextPathNode() : startNode();
    if (start == m_finish) {
        if (!isOnRoute)
            leapTo(start);
        m_waitingForPath = false;
        endChase();
        m_mover.state(State::Idle);
        m_mover.setStateObjects("nst_place");
    } else if (!plan(start)) {
        waitAt(start);
    }
}

bool MoverWalk::isNearFinish() const {
    return m_route.getPathNode() != kNoNode && m_route.nodesLeft() > 0 &&
           m_route.getNextPathNode() == m_mover.getParamInt("finish", kNoNode);
}

int MoverWalk::wantedFinish() {
    if (const int node = std::exchange(m_pendingFinish, kNoNode); node >= 0)
        m_finishParam.write(m_mover, node);
    const int wanted = m_mover.getParamInt("finish", m_finish);
    const int chased = wanted == m_clickedFinish ? kNoNode : findChaseTarget(m_mover);
    if (chased == kNoNode)
        return wanted;
    // If the parameter still holds the chase's own last target, the finish from before is already
    // kept. With a finish of 4 and targets 7 and then 9, it remains 4 for endChase() to put back.
    if (wanted != m_chased)
        m_finishBeforeChase = wanted;
    m_chased = chased;
    m_finishParam.write(m_mover, chased);
    return chased;
}

// Puts the earlier finish back unless something else has changed the parameter during the chase.
void MoverWalk::endChase() {
    if (const int chased = std::exchange(m_chased, kNoNode);
        chased != kNoNode && m_mover.getParamInt("finish", kNoNode) == chased)
        m_finishParam.write(m_mover, m_finishBeforeChase);
}

void MoverWalk::reachNode() {
    // Has to be found out first, because wantedFinish() empties m_pendingFinish.
    const bool isSentOn = m_pendingFinish != kNoNode && m_pendingFinish != m_finish;
    // wantedFinish() stands first in the condition because it also updates the finish and the
    // chase, and so must run at each node. Changed roads do not matter to a mover that plans over
    // closed edges.
    const bool isOutdated = wantedFinish() != m_finish || (m_roadsChanged && !m_mover.traits().roads.includeDisabled);
    m_route.advance();
    if (m_route.nodesLeft() <= 0) {
        if (m_clickedFinish == m_finish)
            m_clickedFinish = kNoNode;
        endChase();
        m_mover.state(State::Idle);
        m_mover.setStateObjects("nst_finish");
        // Setting the objects may already have put the mover into another state, which is not to
        // be overridden.
        if (isSentOn && m_mover.is(State::Idle))
            m_mover.state(State::MoveTo);
    } else if (isOutdated) {
        waitAt(m_route.getPathNode());
        m_mover.state(State::MoveTo);
    } else {
        enterEdge();
    }
}

void MoverWalk::enterEdge() {
    GIsoMap* map = m_mover.map();
    if (!map || !m_route.enterEdge(map->graph())) {
        if (m_mover.traits().roads.includeDisabled)
            waitAt(m_route.getPathNode());
        return;
    }
    takeSpeed();
    m_letPass = 0;
    // Movers held up by this one compare the count to see whether it has come to another edge.
    ++m_edgesEntered;
    map->passNode(m_route.getPathNode());
    m_roadsChanged = false;
    m_mover.state(State::MovingSpline);
}

// At half power with the usual values the share is 0.2 + 0.8 * 0.5 = 0.6, which makes a speed of
// 60. The power is remembered so that advance() can tell when to work it out again.
void MoverWalk::takeSpeed() {
    m_speedPower = m_mover.power().value();
    const float powerless = m_mover.getParamFloat("speed_k", kUsualPowerlessShare);
    // With more than full power it could walk backward for ever.
    const float share = std::max(powerless + (1 - powerless) * m_mover.power().share(), std::min(powerless, 1.0F));
    m_speed = share * m_mover.getParamFloat("vel_max", kUsualTopSpeed);
    m_mover.params().setValueFloat("vel", m_speed, 2);
}

void MoverWalk::advance(float dt) {
    // One that has hardly any power would not come to the next node for a long time.
    if (m_mover.power().value() != m_speedPower)
        takeSpeed();
    const float before = std::exchange(m_route.distance, m_route.distance + dt * speed() / kMillisecondsPerSecond);
    const std::optional<float> leftover = moveStep(dt);
    if (!leftover) {
        // A blocked mover has not moved, so the distance is taken back, or it would jump ahead
        // once the way is free.
        m_route.distance = before;
    } else if (*leftover > 0) {
        m_mover.state(State::NextSpline);
        // The change of state may already have led onto the next edge, and what is left of the
        // step is then spent there. From 48 on an edge 50 long, a step of 6 leaves 4 for the next.
        if (m_mover.is(State::MovingSpline)) {
            m_route.distance = *leftover;
            moveStep(0);
        }
    }
}

std::optional<float> MoverWalk::moveStep(float dt) {
    const GVec2f before = m_mover.position();
    const GBreakedSpline::Place place = m_route.place();
    m_mover.setPosition(place.pos);
    // Looks out from the new place, which is why the position is set first and put back if
    // something is in the way. The state's time is put back as well, so waiting does not count as
    // walking.
    lookOut();
    if (m_blocker) {
        m_mover.stateTime -= dt;
        m_mover.setPosition(before);
        m_mover.clip.stopped = true;
        return std::nullopt;
    }
    m_mover.body().face(place.pos - before);
    return place.remaining;
}

void MoverWalk::lookOut() {
    constexpr int kPatience = 8;
    // After eight counted blockers on one edge the mover stops looking and walks on, so that it
    // cannot be held up there for ever. The same blocker counts again just when it has entered
    // another edge, and enterEdge() starts the count anew.
    m_blocker = m_letPass < kPatience ? findBlockingMover(m_mover) : nullptr;
    if (!m_blocker || (m_lastBlocker == m_blocker && m_blocker->edgesEntered() == m_lastBlockersEdges))
        return;
    m_lastBlocker = m_blocker;
    m_lastBlockersEdges = m_blocker->edgesEntered();
    ++m_letPass;
}

} // namespace tessarine::viewer::isomap
