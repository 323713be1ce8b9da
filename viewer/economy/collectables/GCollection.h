#pragma once

#include "viewer/core/scene/Keeper.h"
#include "viewer/core/services/ICollection.h"
#include "viewer/economy/common/PlayerValues.h"

namespace tessarine::viewer {

/// Counts the collectable hidden objects that the player finds, keeps them across games and lists them in a table.
/// It has nothing to do with the collections of the economy.
class GCollection : public ICollection, public Keeper {
public:
    static constexpr ClassInfo kClass{"GCollection", "collection", kType};
    enum class State { All, Session, Flush };
    /// Moves this game's finds into the saved list.
    static constexpr Message kFlush{6};

    using ICollection::ICollection;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    void onLoaded() override;
    void onScreenVisit() override { m_isNewVisit = true; }
    void start() override;
    void timer(float dt) override;
    void getResources(ResourceLists& lists) override;
    int say(GObject* from, Message message, int value) override;
    void sayToAll(Broadcast message) override;
    bool isCollected(int objectId) override;

protected:
    void readParams() override;
    void enterState(int code) override;

private:
    struct Collectable {
        int id = kNoId;
        int res = kNoId;
    };
    using Collectables = std::vector<Collectable>;

    [[nodiscard]] bool isMember(const GObject& hidden) const;
    [[nodiscard]] Collectables loadStored();
    void saveStored();
    void fillTable();
    bool collect(GObject& hidden);
    void enlist(GObject& hidden);
    void flush();
    void checkTarget();
    void remindOfTarget();
    void refreshFor(GObject& sender);

    economy::PlayerValues m_values{engine()};
    Collectables m_known;
    /// As the player's values hold them, without those of `m_found`.
    Collectables m_stored;
    /// Since the last flush. The player's values hold them too.
    Collectables m_found;
    /// Those who have forgotten since the last visit that the target was reached are yet to hear it again.
    bool m_isNewVisit = true;
};

} // namespace tessarine::viewer
