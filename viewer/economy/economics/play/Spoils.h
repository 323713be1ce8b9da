#pragma once

#include "viewer/economy/economics/Economy.h"

namespace tessarine::viewer::economy {

/// What a won game gives, from the finding to the paying, with or without the animation that shows it.
class Spoils {
public:
    explicit Spoils(Economy& economy) : m_economy(economy), m_session(economy.session) {}

    /// Takes the energy of a game that has ended, and pays what an earlier one has left waiting.
    void endGame(GameRef game) const;
    /// Puts into the inventory each drop whose chance comes up.
    void rollDrops(const std::vector<Drop>& drops, bool onlyMissing = false) const;
    /// `roller` has the game's own rules.
    void rollFinds(const FindTable& table, FindRoller roller, bool tasksSteerInventory) const;
    /// It reaches its collection with the reward, or by its flyer.
    void addFind(CollectionItem item) const;
    /// Pays at once, finds and all, unless the designer has an animation for this reward.
    void grant(const PendingReward& pending) const;
    /// Gives the player the reward and the finds that still wait for their animations.
    void settle(const char* saveReason) const;
    /// The same, but the animations may still show them.
    void payAhead() const;

    void playCompletionAnimation() const;
    void payPendingReward() const;
    /// The first waiting find reaches its collection, and is shown there.
    void deliverFind() const;
    /// The same at once for the finds whose flyers were called back when the player left their screen.
    void deliverGrounded() const;
    void buyRandomFind() const;
    /// Lets the contents of the last box fly.
    void playChestAnimation() const;

private:
    [[nodiscard]] std::vector<Widget> animationsFor(const Reward& reward) const;
    void settleAnomaly(Location& location, const PendingReward& pending) const;
    /// A free flyer, given the item's image; none when all are under way.
    [[nodiscard]] Widget loadFlyer(int itemId) const;
    /// Gives a waiting find a flyer if one is free. The list of finds may change meanwhile.
    void sendFlyer(PendingFind& find) const;
    /// In the state's highlighted form for an item that a task wants, if the flyer has that.
    void launch(const Widget& flyer, const std::string& state, int itemId) const;
    void pay(const PendingReward& pending) const;
    void collect(PendingFind& find) const;
    /// A find that no flyer carries is not kept from its collection. Where a game has flyers it is not shown either.
    void collectUncarried() const;

    Economy& m_economy;
    Session& m_session;
};

} // namespace tessarine::viewer::economy
