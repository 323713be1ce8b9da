/*
 * Moves the economy on by one tick. The model's time goes first, and what follows from it on the
 * screen comes after: ended effects, the panel, energy and windows. Requests that had to wait lie
 * in the session and are taken out of it as they are served.
 */
#include "viewer/economy/economics/EconomyClock.h"

#include "viewer/economy/common/Elements.h"
#include "viewer/economy/economics/EconomyReports.h"
#include "viewer/economy/economics/views/Artefacts.h"
#include "viewer/economy/economics/views/EffectsPanel.h"
#include "viewer/economy/economics/views/ItemCells.h"

namespace tessarine::viewer::economy {
namespace {

constexpr int kPanelPeriodMs = 900;

} // namespace

void EconomyClock::advance(int elapsedMs) {
    // Has to come first, since the steps below read the effects and the energy that it brings up
    // to date.
    const bool isNew = m_economy.passFrame(elapsedMs);
    announceEndedEffects();
    advancePanel(elapsedMs);
    // The full refresh also saves, so it is kept for real changes. While energy is still
    // returning, a plain tick renews only its times.
    if (isNew)
        m_economy.UpdateGlobal();
    else if (!m_economy.model.resources.isEnergyFull())
        m_economy.showEnergyTimes();
    followEnergy();
    openDelayedWindows();
}

void EconomyClock::announceEndedEffects() {
    const std::vector<ItemInfoPtr> ended = m_economy.model.effects.takeEnded();
    if (ended.empty())
        return;
    for (const ItemInfoPtr& item : ended)
        put(m_economy.storedValues().addChild("ittimes", true), numbered("itm", item->id), 0);
    m_economy.writeBonusTotals();
    // Saves, or the next load would end them again.
    m_economy.UpdateGlobal();
    // Told last, when the totals and the saved values already lack the effects, so that whatever a
    // listener starts finds the new state.
    for (const ItemInfoPtr& item : ended)
        m_economy.ui[item->effect.onEnd.objectId].tell(item->effect.onEnd.state);
}

void EconomyClock::advancePanel(int elapsedMs) {
    m_panelTime = plus(m_panelTime, elapsedMs);
    // With ticks of 300 ms the sums 300, 600 and 900 do not pass, and the fourth tick at 1200
    // refreshes. The surplus is dropped by starting again from 0.
    if (m_panelTime <= kPanelPeriodMs)
        return;
    EconomyReports(m_economy).checkPlayTime();
    m_economy.writeMachineTime();
    m_panelTime = 0;
    showEffectsPanel(m_economy);
}

void EconomyClock::followEnergy() {
    const Session& session = m_economy.session;
    for (const auto& [key, needed] :
         {std::pair{"wndroot", session.locationEnergy}, {"wndroot3", session.monsterEnergy}}) {
        const Widget window = m_economy.ui[key];
        // A closed one may have kept its state, which would open it.
        const std::string state(window && window.object()->isInSight() ? window.object()->getStateName() : "");
        // Cutting off the ending leaves the name of the same state without the lack of energy, and
        // the window enters that one.
        if (state.ends_with(kLacksEnergy) && m_economy.model.resources.energy >= needed)
            window.enter(state.substr(0, state.rfind(kLacksEnergy)));
    }
}

void EconomyClock::openDelayedWindows() {
    Session& session = m_economy.session;
    // Emptied before the click is served, so that it is served once, and a click noted meanwhile
    // stays for the next tick.
    if (const auto click = std::exchange(session.delayedClick, std::nullopt))
        ItemCells(m_economy).openClicked(*click);
    if (session.delayedArtefacts >= 0)
        Artefacts(m_economy).showArtefactWindow(std::exchange(session.delayedArtefacts, -1), false);
}

} // namespace tessarine::viewer::economy
