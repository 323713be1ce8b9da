#pragma once

#include "viewer/core/scene/Keeper.h"
#include "viewer/economy/items/IItemEconomy.h"

namespace tessarine::viewer {

namespace economy {
class Economy;
class EconomyClock;
} // namespace economy

/// The long game around the puzzles: currencies, energy, levels, locations, monsters and collections. Its states are
/// commands; see `EconomyCommands.cpp`.
class GEconomics : public IItemEconomy, public Keeper {
public:
    static constexpr ClassInfo kClass{"GEconomics", "economics", kType};

    GEconomics(Engine& engine, GDataPtr params);
    ~GEconomics() override;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    void onLoaded() override;
    void start() override;
    void timer(float dt) override;
    void getResources(ResourceLists& lists) override;
    void sayToAll(Broadcast message) override;
    void setParam(std::string_view path, std::string_view value) override;

    /// Before the first screen is built: prepares the game in which the player has stopped, or forgets it.
    void resumePlay(bool goesOn);
    /// Has time pass on the map for what is on a global screen: this, the items and the tasks. Without a map it passes
    /// on all screens but those of the games.
    void joinMap();
    /// Has each screen with a display of what the player owns show it as it is, and scripts find it on the others.
    void joinDisplays();
    /// What is behind the object, initialised.
    [[nodiscard]] economy::Economy& core();

    int level() override;
    int res1() override;
    int res2() override;
    int levelForExp(int total) override;
    void addRes1(int amount, bool bonus) override;
    void addRes2(int amount, bool bonus) override;
    void addBought(int res1, int res2, const std::string& lasting) override;
    bool hasBought(const std::string& lasting) override;
    std::vector<Holdings> holdings() override;
    bool addCollectionItem(int id) override;
    bool removeCollectionItem(int id) override;
    IItems* items() override;
    void save(const char* reason) override;

    int getPurchaseMultiplier() override;
    void onItemBought(const economy::ItemInfo& item, int count) override;
    bool hasUseFor(const economy::ItemInfo& item) override;
    void onItemUsed(int id) override;
    void activateItem(const economy::ItemInfoPtr& item) override;
    void cancelItem(int id) override;

protected:
    void readParams() override;
    void reset() override;
    int enterNamedState(std::string_view name, GObject* sender) override;
    void enterState(int code) override;

private:
    void forceInit(const char* operation);
    /// Shows what has just been loaded.
    void refresh();
    [[nodiscard]] bool hasDisplayOn(const GObject& screen) const;

    std::unique_ptr<economy::Economy> m_economy;
    std::unique_ptr<economy::EconomyClock> m_clock;
    bool m_checked = false;
};

} // namespace tessarine::viewer
