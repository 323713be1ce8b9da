#pragma once

#include "viewer/core/options/BoughtCurrencies.h"
#include "viewer/economy/common/Busy.h"
#include "viewer/economy/common/PlayerValues.h"
#include "viewer/economy/common/Widget.h"
#include "viewer/economy/economics/ITasks.h"
#include "viewer/economy/economics/Session.h"
#include "viewer/economy/economics/rules/EconomyModel.h"
#include "viewer/widgets/basic/displays/StartValue.h"

#include <array>

namespace tessarine::viewer {
class GEItems;
}

namespace tessarine::viewer::economy {

/// The parameter of a window that holds the number of the location or the monster that it shows.
inline constexpr const char* kShownPlace = "shown_place";

/// An economy in a running game: its model and session, tied to the saved game, the main panel and the objects that it
/// works with. The windows and the games of this folder are built on it.
class Economy {
public:
    explicit Economy(GObject& sceneObject);

    /// Reads the definitions and then loads. During an operation that waits for its end, and `Load` does nothing.
    void define();
    void Load();
    /// Nothing while another player's values have yet to be loaded.
    void save(const char* reason);
    /// Takes over what has changed since: the player, and the time. An operation begins with it, since energy that was
    /// full before does not return for the time until then.
    void catchUp();
    /// The same for a frame in which the map is shown. Tells whether there is anything new to show.
    [[nodiscard]] bool passFrame(int elapsedMs);
    /// Adds what has passed since the last call to the timer that scripts read.
    void writeMachineTime();
    /// Tells once that this has happened.
    [[nodiscard]] bool takePlayerChange() { return m_values.takeChange(); }
    /// An act for another time, which comes to nothing when the economy is gone by then.
    [[nodiscard]] std::function<void()> later(std::function<void()> act);
    /// The element of the player's values that is this economy's.
    [[nodiscard]] GData& storedValues();

    /// Both are null when the economy names none.
    [[nodiscard]] GEItems* items() const;
    [[nodiscard]] ITasks* tasks() const;
    [[nodiscard]] ItemInfoPtr findItem(int id) const;
    [[nodiscard]] int itemCount(int id) const;
    [[nodiscard]] bool isForSale(int itemId) const;
    [[nodiscard]] int level() const { return model.resources.level; }
    /// The chance that the tasks give an item of being found, with the running effects.
    [[nodiscard]] float taskChance(int itemId) const;
    /// One that the player can reach, other than the current one; -1 without one.
    [[nodiscard]] int pickRandomLocation(const std::function<bool(int)>& isAllowed = {}) const;

    /// A negative amount is spent. With `bonus` a positive one grows by the running effects.
    void addRes1(int amount, bool bonus);
    void addRes2(int amount, bool bonus);
    void addBought(const BoughtCurrencies::Amounts& amounts, const std::string& lasting);
    [[nodiscard]] bool hasBought(const std::string& lasting);
    /// Enters "update" unless the game has no levels.
    void addExp(int amount, bool bonus);
    void pay(Price price);
    /// Notes a game and what its end will take, and saves. Its screen is still to be asked for.
    void beginGame(const Play& play, const char* saveReason);
    /// Opening it takes a while, in which the button that asked for it can be pressed again.
    [[nodiscard]] bool isOpeningGame() const;
    /// Pays all of it, shows the new values and saves.
    void earn(const Reward& reward, bool bonus);
    /// Whether the running effects raise what levels, collections and tasks pay.
    [[nodiscard]] bool rewardsHaveBonus() const { return !object.getParamBool("bonusloc"); }

    /// Shows the values on the main panel and saves.
    void UpdateGlobal();
    /// For scripts and texts that ask the main panel's counters before the player has come to the map. Its bars and
    /// timers would tell of the values where he is. Those of a new player may still be set up, and are left to the map.
    void fillCounters();
    /// Without what will be taken for the game that is being played.
    [[nodiscard]] int freeEnergy() const;
    void showEnergy();
    void showEnergyTimes();
    void writeBonusTotals();
    /// Has the buttons of a window act on the location or the monster that it shows.
    void showPlace(int index, std::string_view window);
    /// The same as `UpdateGlobal`, and the map as well, through the state "update".
    void update() { object.state(IEconomy::kStateUpdate); }

    GObject& object;
    Engine& engine;
    const Widgets ui;
    EconomyModel model;
    Session session;
    /// Hold a scope of this while anything of the model is referred to across a state change.
    Busy busy;

private:
    /// Of the current player. Without one the parameters are as designed.
    void applyPreset();
    void passTime(std::int64_t now, std::int64_t frameMs);
    void store();
    /// Credits what was bought, here or on another device.
    void creditBought();
    void addCurrency(Currency& currency, int amount, float factor, const std::string& achievementKey, int defaultGoal);

    PlayerValues m_values;
    std::array<StartValue, 5> m_presetValues{StartValue("begRes2"), StartValue("addRes2"), StartValue("tmEn"),
                                             StartValue("maxEn"), StartValue("maxEn2")};
    /// What the balances hold of it.
    BoughtCurrencies::Amounts m_bought{};
    bool m_defineWaiting = false;
    /// In seconds since 1970.
    std::int64_t m_lastFrame = 0;
    /// Milliseconds that have been counted since, and are not to be taken from the next frame again.
    std::int64_t m_sinceFrame = 0;
    bool m_isOutdated = false;
    /// Milliseconds that the machines' timer does not have yet.
    std::int64_t m_machineTime = 0;
};

} // namespace tessarine::viewer::economy
