#pragma once

#include "viewer/core/Handle.h"
#include "viewer/games/common/LoopingSound.h"
#include "viewer/games/puzzles/isomap/GActing.h"

#include <vector>

namespace tessarine::viewer {
class GIsoMover;
} // namespace tessarine::viewer

namespace tessarine::viewer::isomap {

/// Chooses a mover's acts and carries them through their two phases, which are states of the mover.
class MoverActs {
public:
    explicit MoverActs(GIsoMover& mover);

    void readParams();
    void reset();
    /// Makes an act the current one; false when there is no such act.
    bool select(int index);
    /// Looks for an act that is to begin.
    void scan();

    void beginWaiting();
    void beginActing();
    void wait(float dt);
    void act(float dt);
    /// The player has used the item already, so the deed takes no second one.
    void markPaid() { m_paid = true; }
    /// Frees a partner that is held, when the act will not come off.
    void releasePartner();
    /// What is used from now on would be used for nothing.
    void closeItems() const;
    void stopSound() { m_sound.stop(); }
    void resumeSound() { m_sound.resume(); }
    /// Fires each element of "nst_low_time" once, when the time has fallen to it.
    void checkLowTime();

    [[nodiscard]] const std::vector<GActing>& all() const { return m_acts; }
    [[nodiscard]] const GActing& current() const { return m_current; }
    [[nodiscard]] int millisecondsLeft() const;
    [[nodiscard]] bool isAllowed() const;

private:
    void begin(std::size_t index, GIsoMover* partner);
    void scanPartners(std::size_t index, const std::vector<GIsoMover*>& near);
    [[nodiscard]] bool hasMet(std::size_t index, const GIsoMover& partner) const;
    void beginPhase(const GActing::Phase& phase);
    void changePartnerPower(float change) const;
    /// False while the partner is busy with an act of its own.
    bool holdPartner();
    void drainWhileWaiting(float dt);
    void drainWhileActing(float dt);
    void startActing();
    void failWaiting();
    void finishActing();
    void give(GActing::Cue cue) const;

    GIsoMover& m_mover;
    std::vector<GActing> m_acts;
    GActing m_current;
    int m_index = -1;
    Handle<GIsoMover> m_partner;
    /// With whom each act has begun since they came near. Otherwise two that stay together would never be done.
    std::vector<std::pair<std::size_t, Handle<GIsoMover>>> m_met;
    /// Of the present phase, in milliseconds.
    double m_timeLeft = -1;
    LoopingSound m_sound;
    bool m_partnerPending = false;
    bool m_paid = false;
};

} // namespace tessarine::viewer::isomap
