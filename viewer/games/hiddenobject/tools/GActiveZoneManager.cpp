/*
 * Gathers zones from its children and its parameters and points the player to one that is ready.
 * Entering a hint state puts one marker on a zone at once, while the timer puts another on the
 * next ready zone after each delay. Both judge zones by the same test and walk the same list, but
 * with separate cursors. The zone hinted last is remembered, so that a later state can show the
 * object it waits for.
 */
#include "viewer/games/hiddenobject/tools/GActiveZoneManager.h"

#include "viewer/core/DrawScope.h"
#include "viewer/core/Engine.h"
#include "viewer/games/hiddenobject/Pick.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

constexpr int kUsualReminderDelayMs = 10'000;

/// The zones of one manager may lie in several rooms.
bool isReady(GActiveZone* zone) {
    return zone && zone->checkCondition() && zone->isInSight() &&
           zone->engine().navigation.isInView(zone->getRoot().id());
}

void placeOn(const GActiveZone& zone, GObject& marker) {
    marker.isMarker = true;
    marker.setScreenPos(zone, zone.area().centre());
    marker.visible = true;
    marker.state("beg");
}

} // namespace

StateNames GActiveZoneManager::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Idle, "idle", "Waits for the next hint"},
        {State::Hint, "hint", "Points at a zone that can be used now"},
        {State::HintId, "hint_id", "Points at the zone that \"param\" names"},
        {State::HintSeq, "hint_seq", "Points at the next zone that can be used"},
        {State::HintTool, "hint_tool", "Shows the object that the zone pointed at waits for"},
    };
    static_assert(inOrder(kStates));
    return kStates;
}

void GActiveZoneManager::start() {
    GObject::start();
    m_zones.clear();
    // The children come first and the named zones after them, which is the order that both cursors
    // follow.
    for (GObject* child : children())
        collect(child->as<GActiveZone>());
    for (const GDataPtr& element : params().findGroup("addzone"))
        collect(getObject<GActiveZone>(element->getInt("obj", kNoId)));
}

// Null, as a child of another class gives, is dropped. A zone that is both a child and named
// counts once, or it would get two turns in each round.
void GActiveZoneManager::collect(GActiveZone* zone) {
    if (zone && std::ranges::find(m_zones, zone, &Handle<GActiveZone>::get) == m_zones.end()) {
        m_zones.emplace_back(zone);
        zone->manager = this;
    }
}

std::vector<GActiveZone*> GActiveZoneManager::readyZones() const {
    std::vector<GActiveZone*> ready;
    std::ranges::copy_if(m_zones, std::back_inserter(ready), isReady);
    return ready;
}

GActiveZone* GActiveZoneManager::nextReadyZone(std::size_t& cursor) const {
    // With three zones and the cursor at 2, if zone 2 is not ready but zone 0 is, zone 0 is
    // returned and the cursor is left at 1.
    for (std::size_t tries = 0; tries < m_zones.size(); ++tries) {
        GActiveZone* zone = m_zones[cursor % m_zones.size()];
        cursor = (cursor + 1) % m_zones.size();
        if (isReady(zone))
            return zone;
    }
    return nullptr;
}

GActiveZone* GActiveZoneManager::zoneToHint() {
    if (is(State::HintSeq))
        return nextReadyZone(m_hintCursor);
    std::vector<GActiveZone*> ready = readyZones();
    if (is(State::HintId))
        std::erase_if(ready, [this](const GActiveZone* zone) { return zone->id() != getParamInt("param", kNoId); });
    return hidden::pickOne(ready, engine().random);
}

void GActiveZoneManager::enterState(int code) {
    recordState(code);
    if (is(State::HintTool)) {
        // Forgotten as it is used, so asking twice without a new hint in between shows nothing the
        // second time.
        const GActiveZone* zone = std::exchange(m_hintedZone, nullptr);
        if (GObject* tool = zone ? zone->awaitedObject() : nullptr)
            tool->state("hint");
        return;
    }
    GObject* marker = getParamObject("hintobj");
    if (is(State::Idle) || !marker || m_zones.empty())
        return;
    if (GActiveZone* zone = zoneToHint()) {
        m_hintedZone = zone;
        // One object may be both markers.
        if (marker == getParamObject("timeobj"))
            m_remindedZone = zone;
        placeOn(*zone, *marker);
    } else if (!is(State::HintId)) {
        // Only a hint for one particular zone fails silently.
        setStateObjects("noazone");
    }
}

void GActiveZoneManager::timer(float dt) {
    GObject::timer(dt);
    GObject* marker = getParamObject("timeobj");
    const auto delay = static_cast<float>(getParamInt("timedelay", kUsualReminderDelayMs));
    if (!marker || delay <= 0 || m_zones.empty())
        return;
    if ((m_sinceReminder += dt) >= delay) {
        // Starts over even if no zone is ready, so the next attempt comes a full delay later.
        m_sinceReminder = 0;
        if (GActiveZone* zone = nextReadyZone(m_reminderCursor)) {
            m_remindedZone = zone;
            placeOn(*zone, *marker);
        }
    }
    // Tested at each step, so the marker goes as soon as its zone stops being ready, not at the
    // next reminder.
    if (m_remindedZone && !isReady(m_remindedZone)) {
        m_remindedZone = nullptr;
        marker->visible = false;
    }
}

void GActiveZoneManager::draw(IGRender& render) {
    // Its zones are pressed through its transform, so they are drawn through it too.
    const DrawScope scope(render, *this);
    GObject::draw(render);
}

} // namespace tessarine::viewer
