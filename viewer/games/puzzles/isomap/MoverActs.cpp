/*
 * Carries a mover through its acts, alone or with a partner. scan picks an act, begin puts the
 * mover into ActingWait, wait leads on to Acting or Fail, and act runs until finishActing returns
 * the mover to Idle. The act under way is a copy in m_current, so m_acts can be read anew
 * meanwhile. beginWaiting and beginActing set the time that wait and act work with, so each has to
 * run before the steps of its phase.
 */
#include "viewer/games/puzzles/isomap/MoverActs.h"

#include "viewer/core/Engine.h"
#include "viewer/core/services/IItems.h"
#include "viewer/games/puzzles/isomap/GIsoMover.h"
#include "viewer/games/puzzles/isomap/Neighbours.h"

#include <algorithm>

namespace tessarine::viewer::isomap {

using State = GIsoMover::State;

MoverActs::MoverActs(GIsoMover& mover) : m_mover(mover), m_sound(mover.engine()) {}

void MoverActs::readParams() {
    const std::vector<GActing> former = std::exchange(m_acts, {});
    for (const GDataPtr& element : m_mover.params().findGroup("act"))
        m_acts.emplace_back(*element, m_mover.engine().texts);
    // The flag is carried over by position, so that a fresh reading does not set off an act for a
    // neighbour that was already there.
    for (std::size_t i = 0; i < std::min(former.size(), m_acts.size()); ++i)
        m_acts[i].inUse = former[i].inUse;
}

void MoverActs::reset() {
    m_met.clear();
    for (GActing& act : m_acts)
        act.inUse = false;
}

int MoverActs::millisecondsLeft() const {
    return truncateToInt(m_timeLeft);
}

bool MoverActs::isAllowed() const {
    return !m_mover.getParamBool("disact");
}

bool MoverActs::select(int index) {
    if (index < 0 || index >= std::ssize(m_acts))
        return false;
    if (std::exchange(m_index, index) != index) {
        // The partner is let go while m_current is still the old act, since releasePartner reads
        // partnerMovesOn from it.
        releasePartner();
        m_current = m_acts[static_cast<std::size_t>(index)];
    }
    return true;
}

void MoverActs::begin(std::size_t index, GIsoMover* partner) {
    releasePartner();
    m_index = static_cast<int>(index);
    m_current = m_acts[index];
    m_partner = partner;
    m_mover.state(State::ActingWait);
}

void MoverActs::scan() {
    if (m_acts.empty())
        return;
    const auto alone = std::ranges::find_if(m_acts, [this](const GActing& each) {
        return each.partnerKind == GActing::kAlone && each.suitsPower(m_mover.power().value());
    });
    if (alone != m_acts.end() && !m_mover.is(State::ActingWait))
        return begin(static_cast<std::size_t>(alone - m_acts.begin()), nullptr);
    // One that has gone out of reach is forgotten, so the same act can begin with it again when it
    // returns.
    std::erase_if(m_met, [this](const auto& met) { return !met.second || !isInReach(m_mover, *met.second); });
    const std::vector<GIsoMover*> near = collectNearMovers(m_mover);
    for (std::size_t i = 0; i < m_acts.size() && !m_mover.is(State::Acting); ++i)
        scanPartners(i, near);
}

void MoverActs::scanPartners(std::size_t index, const std::vector<GIsoMover*>& near) {
    bool anyMatch = false;
    for (GIsoMover* other : near) {
        const GActing& candidate = m_acts[index];
        const int kind = other->traits().kind;
        if (m_mover.is(State::ActingWait)) {
            if (candidate.rescuerKind >= 0 && candidate.rescuerKind == kind && isAllowed()) {
                releasePartner();
                m_partner = other;
                other->state(State::BeingActed);
                return m_mover.state(State::Acting);
            }
        } else if (candidate.partnerKind == kind && candidate.suitsPower(m_mover.power().value())) {
            anyMatch = true;
            if (!candidate.inUse && !hasMet(index, *other)) {
                m_met.emplace_back(index, other);
                begin(index, other);
                // Set only after begin, whose call of releasePartner clears this flag.
                m_partnerPending = true;
                holdPartner();
            }
        }
        // The scripts that were set off may have given the mover other acts.
        if (index >= m_acts.size())
            return;
    }
    // While the flag is set, the act does not begin with a further neighbour. A scan made entirely
    // during the wait counts no match and clears it; then m_met alone keeps the act from beginning
    // again with the same mover.
    m_acts[index].inUse = anyMatch;
}

bool MoverActs::hasMet(std::size_t index, const GIsoMover& partner) const {
    return std::ranges::any_of(m_met,
                               [&](const auto& met) { return met.first == index && met.second.get() == &partner; });
}

// Puts off the hold while the partner is busy with an act of its own, and wait asks again at each
// step. The result is also true when there is no partner, or when it is powerless and therefore
// left as it is.
bool MoverActs::holdPartner() {
    if (m_partnerPending && m_partner && m_partner->isInAct())
        return false;
    if (std::exchange(m_partnerPending, false) && m_partner && !m_partner->isPowerless())
        m_partner->state(State::BeingActed);
    return true;
}

void MoverActs::releasePartner() {
    GIsoMover* partner = std::exchange(m_partner, nullptr);
    // One that was still busy with an act of its own has not been held yet.
    if (std::exchange(m_partnerPending, false) || !partner)
        return;
    partner->forgetHold();
    if (!partner->is(State::BeingActed))
        return;
    partner->state("idle", &m_mover);
    if (m_current.partnerMovesOn)
        partner->state("move_to_smooth", &m_mover);
}

void MoverActs::give(GActing::Cue cue) const {
    if (GObject* target = m_mover.getObject(cue.object); target && !cue.state.empty())
        target->state(cue.state, &m_mover);
}

void MoverActs::closeItems() const {
    if (IItems* items = m_mover.items(); items && items->useRequester == &m_mover) {
        items->useRequester = nullptr;
        if (GObject* window = items->getParamObject("buwnd"))
            window->state("hide", &m_mover);
    }
}

void MoverActs::beginPhase(const GActing::Phase& phase) {
    closeItems();
    for (const GDataPtr& threshold : m_mover.params().findGroup("nst_low_time"))
        threshold->setAttr("fired", "0");
    m_sound.play(phase.sound);
    m_timeLeft = phase.timeMs;
}

void MoverActs::beginWaiting() {
    beginPhase(m_current.waiting);
    m_mover.body().show(m_current.waitImage >= 0 ? m_current.waitImage : m_mover.getParamInt("resa", kNoId));
    m_mover.panel().open();
    give(m_current.waiting.begun);
}

void MoverActs::beginActing() {
    beginPhase(m_current.acting);
    // m_paid spares the mover one payment and is cleared here, so the next act costs its item
    // again.
    if (IItems* items = m_mover.items(); !std::exchange(m_paid, false) && items && m_current.item > 0)
        items->takeItem(m_current.item);
    m_mover.playSound("snd_to_acting");
    if (m_partner)
        m_partner->engaged = true;
    give(m_current.acting.begun);
}

void MoverActs::changePartnerPower(float change) const {
    if (m_partner && change != 0) {
        m_partner->power().refresh();
        m_partner->power().addWithinLimits(change);
    }
}

void MoverActs::wait(float dt) {
    changePartnerPower(dt * m_current.waiting.partnerPowerChange / kMillisecondsPerSecond);
    // holdPartner stands first so that a partner that has become free is held even while acts are
    // not allowed.
    const bool mayAct = holdPartner() && isAllowed();
    switch (m_current.waitEnd) {
    case GActing::WaitEnd::OnClick:
        break;
    case GActing::WaitEnd::AtOnce:
        if (mayAct)
            startActing();
        break;
    // A negative time sets no limit, and the act starts as soon as it may. A positive one can only
    // run out here: 2000 ms in steps of 50 fails at the 40th step, unless the act is started
    // elsewhere first, as by a rescuer.
    case GActing::WaitEnd::Countdown:
        if (mayAct && m_timeLeft < 0)
            startActing();
        else if (m_timeLeft > 0 && (m_timeLeft -= dt) <= 0)
            failWaiting();
        break;
    case GActing::WaitEnd::PowerGone:
        drainWhileWaiting(dt);
        break;
    }
}

void MoverActs::drainWhileWaiting(float dt) {
    MoverPower& power = m_mover.power();
    const float rate = m_current.waiting.ownPowerChange;
    power.addWithinLimits(dt * rate / kMillisecondsPerSecond);
    // With 80 power and a rate of -20 per second, 80 * 1000 / 20 gives 4000 ms. If the power does
    // not fall, there is no end to foretell and the time is 0.
    m_timeLeft = rate < 0 ? power.value() * kMillisecondsPerSecond / -rate : 0;
    if (power.value() <= 0)
        failWaiting();
}

void MoverActs::startActing() {
    if (IItems* items = m_mover.items(); !items || m_current.item < 0 || items->hasItem(m_current.item))
        m_mover.state(State::Acting);
}

void MoverActs::failWaiting() {
    releasePartner();
    m_mover.state(State::Fail);
    give(m_current.failed);
}

void MoverActs::act(float dt) {
    changePartnerPower(dt * m_current.acting.partnerPowerChange / kMillisecondsPerSecond);
    if (m_current.actEnd == GActing::ActEnd::PowerAtLimit)
        drainWhileActing(dt);
    else if (m_current.actEnd == GActing::ActEnd::AtOnce ||
             (m_current.actEnd == GActing::ActEnd::Countdown && (m_timeLeft -= dt) < 1))
        finishActing();
}

void MoverActs::drainWhileActing(float dt) {
    MoverPower& power = m_mover.power();
    const float rate = m_current.acting.ownPowerChange;
    const float change = dt * rate / kMillisecondsPerSecond;
    // Kept apart from the stored value, which stays within the limits and could not show that the
    // maximum was passed. Gaining 5 a step towards 100, the act goes on at 95 and at 100 and ends
    // on the step that would make 105; a loss ends it on reaching 0.
    const float unlimited = power.value() + change;
    power.addWithinLimits(change);
    const float limit = rate > 0 ? power.max() : 0;
    m_timeLeft = rate != 0 ? (limit - power.value()) * kMillisecondsPerSecond / rate : 0;
    if (unlimited <= 0 || unlimited > power.max())
        finishActing();
}

void MoverActs::finishActing() {
    // A copy, because the state changes below can set off scripts that choose another act, while
    // the reward and the last cue belong to this one.
    const GActing done = m_current;
    m_mover.playSound("snd_success");
    m_index = -1;
    if (GIsoMover* partner = std::exchange(m_partner, nullptr); partner && !partner->isPowerless())
        partner->state(done.partnerFails ? "fail" : "idle", &m_mover);
    // Idle comes before the cue, so that a state which the cue gives to this mover is not
    // overwritten.
    m_mover.state(State::Idle);
    m_mover.power().addWithinLimits(done.reward);
    give(done.succeeded);
}

void MoverActs::checkLowTime() {
    for (const GDataPtr& threshold : m_mover.params().findGroup("nst_low_time")) {
        if (threshold->getBool("fired") || threshold->getInt("val") < millisecondsLeft())
            continue;
        // Marked before the cue is given, since the cue may start a new phase, and beginPhase then
        // arms the threshold again. A threshold of 3000 fires at 3000.7 ms, which is truncated to
        // 3000, but not at 3001.
        threshold->setAttr("fired", "1");
        give({threshold->getInt("obj", kNoId), threshold->getStr("st")});
    }
}

} // namespace tessarine::viewer::isomap
