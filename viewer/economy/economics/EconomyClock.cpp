#include "viewer/economy/economics/EconomyClock.h"

#include "viewer/economy/common/Elements.h"
#include "viewer/economy/economics/EconomyReports.h"
#include "viewer/economy/economics/views/Artefacts.h"
#include "viewer/economy/economics/views/EffectsPanel.h"
#include "viewer/economy/economics/views/ItemCells.h"

namespace tessarine::viewer::economy {
namespace {

constexpr int kPanelPeriodMs = 900;
constexpr int kMillisecondsPerMinute = kSecondsPerMinute * kMillisecondsPerSecond;

} // namespace

void EconomyClock::advance(int elapsedMs) {
    // First, so that whatever saves below has the time that goes with its values.
    m_economy.model.history.lastTick = m_economy.engine.clock.now();
    Resources& resources = m_economy.model.resources;
    const bool gained = resources.regenerate(elapsedMs);
    advanceEffects(elapsedMs);
    advancePanel(elapsedMs);
    if (gained)
        m_economy.UpdateGlobal();
    else if (!resources.isEnergyFull())
        m_economy.showEnergyTimes();
    openDelayedWindows();
    driftRep(elapsedMs);
}

void EconomyClock::advanceEffects(int elapsedMs) {
    std::ranges::copy(m_economy.model.effects.advance(elapsedMs), std::back_inserter(m_economy.session.endedEffects));
    announceEndedEffects();
}

void EconomyClock::announceEndedEffects() {
    const std::vector<ItemInfoPtr> ended = std::exchange(m_economy.session.endedEffects, {});
    if (ended.empty())
        return;
    for (const ItemInfoPtr& item : ended)
        put(m_economy.storedValues().addChild("ittimes", true), numbered("itm", item->id), 0);
    m_economy.writeBonusTotals();
    // Saves, or the next load would end them again.
    m_economy.UpdateGlobal();
    for (const ItemInfoPtr& item : ended)
        m_economy.ui[item->effect.onEnd.objectId].tell(item->effect.onEnd.state);
}

void EconomyClock::advancePanel(int elapsedMs) {
    m_panelTime = plus(m_panelTime, elapsedMs);
    if (m_panelTime <= kPanelPeriodMs)
        return;
    EconomyReports(m_economy).checkPlayTime();
    const int machineTime = plus(m_economy.object.getParamInt("timer_for_machine"), std::exchange(m_panelTime, 0));
    m_economy.object.setParamInt("timer_for_machine", machineTime);
    put(m_economy.storedValues(), "timermac", machineTime);
    showEffectsPanel(m_economy);
}

void EconomyClock::openDelayedWindows() {
    Session& session = m_economy.session;
    if (const auto click = std::exchange(session.delayedClick, std::nullopt))
        ItemCells(m_economy).openClicked(*click);
    if (session.delayedArtefacts >= 0)
        Artefacts(m_economy).showArtefactWindow(std::exchange(session.delayedArtefacts, -1), false);
}

void EconomyClock::driftRep(int elapsedMs) {
    m_repTime = plus(m_repTime, elapsedMs);
    if (m_repTime < kMillisecondsPerMinute)
        return;
    m_economy.model.resources.driftRep(m_economy.object.getParamFloat("KOnlineRep"),
                                       m_repTime / kMillisecondsPerMinute);
    m_repTime %= kMillisecondsPerMinute;
    m_economy.UpdateGlobal();
}

} // namespace tessarine::viewer::economy
