#pragma once

#include "tests/support/viewer/SceneRig.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/core/services/OnlineInterfaces.h"

namespace tessarine::test {

/// A scene with options, an economy and its items window, and records of all that the online side is told.
///
/// The text row N is named "nameN" and has the image N as its icon, for N below `kRows`.
class EconomyRig : public SceneRig {
public:
    static constexpr int kEconomy = 1;
    static constexpr int kItems = 2;
    static constexpr int kTasks = 3;
    static constexpr int kOptions = 4;
    static constexpr int kRows = 99;

    /// The attributes and the child elements of an object.
    struct Element {
        std::string attributes = {};
        std::string children = {};
    };
    struct Scene {
        Element economy = {};
        Element items = {};
        std::string others = {};
        /// Rows with other texts, their parts separated by "|". The row `kRows` has no icon.
        std::map<int, std::string> texts = {};
        /// Objects on the other screen.
        std::string elsewhere = {};
        /// Objects on a global screen.
        std::string global = {};
        /// Whether the economy stands by itself on a global screen.
        bool isGlobal = false;
    };

    explicit EconomyRig(Scene scene);
    /// Closes the game, changes values of the player, lets time pass and starts it again.
    void restart(std::int64_t secondsLater = 0, const std::map<std::string, std::string>& edits = {});
    /// The same for a game that its maker has changed meanwhile.
    void update(Scene scene);
    /// Writes the options, kills the game and starts it again.
    void restartAfterKill();
    /// Shows the other screen, and then this one again.
    void revisit();
    /// Waits until the screen that was asked for is there, and its windows are open.
    void arrive();

    /// As a button does it: with "param" set, the object initialised again, and then the state.
    void command(int id, std::string_view state, std::optional<int> param = {});
    void run(std::string_view state, std::optional<int> param = {}) { command(kEconomy, state, param); }

    [[nodiscard]] viewer::GOptions& options() { return *engine().options(); }
    [[nodiscard]] std::string saved(std::string_view key) { return options().getPlayerStr(key); }
    /// A saved value of the economy, and the saved count of an item.
    [[nodiscard]] int value(const std::string& key) { return options().getPlayerInt("ecomics1." + key, -999); }
    [[nodiscard]] int owned(int item) { return options().getPlayerInt("eitems2.i" + std::to_string(item)); }
    /// The number that a counter shows, and the text row that a text does.
    [[nodiscard]] int shown(int id) {
        return viewer::toInt(object(id).getParam(object(id).getType() == viewer::TypeCode::Text ? "txtID" : "val"));
    }
    /// The image or the text of each cell of a table.
    [[nodiscard]] std::string cells(int tableId);
    /// Clicks a cell of a table that `table` has made, a little off its centre.
    void touch(int tableId, int cell);

    /// Objects for a scene, with these ids. A window takes any state, and keeps its name.
    [[nodiscard]] static std::string many(std::string_view type, std::initializer_list<int> ids);
    [[nodiscard]] static std::string windows(std::initializer_list<int> ids) { return many("window", ids); }
    /// A column of ten cells, each 100 by 50.
    [[nodiscard]] static std::string table(int id, int x = 0, const std::string& children = {});

    /// Events as "name key=value ...", and the calls of the other online objects in the same manner.
    std::vector<std::string> online;

private:
    void prepare();
    [[nodiscard]] std::string layout() const;

    Scene m_scene;
};

} // namespace tessarine::test
