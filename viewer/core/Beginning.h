#pragma once

#include "viewer/core/ClassInfo.h"
#include "viewer/core/options/KnownPlayer.h"

namespace tessarine::viewer {

class GObject;

/// When an object begins anew, as designed. At any other time what it does goes on.
///
/// Each visit of its screen begins it anew, but for a "memo" object: that one is kept for the player who has last seen
/// it or had it do something, and begins anew for another. A class says in the hooks of `GObject` what that means.
class Beginning {
public:
    explicit Beginning(GObject& object);

    /// See `GObject::begins`, `initCount`, `isFrozen`, `ensureInit` and `initAnew`.
    [[nodiscard]] bool isAnew() const { return m_isAnew; }
    [[nodiscard]] int initCount() const { return m_initCount; }
    [[nodiscard]] bool isFrozen() const;
    void ensureInit();
    void initAnew();
    /// The first step of `GObject::init`. Tells whether the object is frozen, and so only reads what it was given.
    bool startInit();

    // A visit, in this order

    void keepForPlayer();
    /// Attaches the listed children all the way down and tells them of a new visit.
    void prepareVisit();
    /// Initialises what this visit has not initialised yet, all the way down.
    void initForVisit();
    /// Whether that is still to come to this object.
    [[nodiscard]] bool awaitsVisit() const { return m_awaitsVisit; }
    /// Its screen is about to be seen.
    void start();
    /// The same for one that is made amid a visit.
    void startNew();
    /// To who plays now, since the start of the game.
    [[nodiscard]] bool wasShown() const;
    /// What is in play is over, though the object does not know it. A "memo" object begins anew at its next visit, and
    /// any that is in view at once, where it stands, unless a visit follows.
    void endPlay(bool visitFollows);

    // What is done to the object at any time

    /// Before it. What is kept belongs to who has last seen it or had it do something. Another player begins it anew
    /// before he does either, from whatever screen. The one on which he was chosen stays as it is.
    void takeOver();
    /// Whether the object is still to begin, and would then undo what is done to it now.
    [[nodiscard]] bool isStillToBegin() const { return m_awaitsVisit || (m_isMemo && m_initCount == 0); }
    /// Who plays now has clicked it into a state, or something that has told it one. So it stays as it is for him, also
    /// on the screen where he was chosen.
    void becomeHis();
    [[nodiscard]] bool isOfFormerPlayer() const;

private:
    /// Whether a "memo" object becomes another player's just now, who does something to it from elsewhere.
    bool passesOn();
    /// Begins it anew where it is.
    void beginElsewhere();

    GObject& m_object;
    /// For which player a "memo" object is kept, and the visit in which it begins anew for him.
    KnownPlayer m_player;
    /// Since the start of the game.
    KnownPlayer m_shownTo;
    int m_anewVisit = kNoId;
    int m_initCount = 0;
    bool m_isMemo;
    /// Its screen's visit is to initialise it, and has not done so yet.
    bool m_awaitsVisit = false;
    /// What the next `init` tells of, and what the last one or `start` has told.
    bool m_isToBegin = false;
    bool m_isAnew = false;
    /// As the present visit began.
    bool m_wasPlayedOut = false;
    bool m_isPlayEnded = false;
    bool m_isStarted = false;
};

} // namespace tessarine::viewer
