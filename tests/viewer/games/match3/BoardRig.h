#pragma once

#include "tests/support/viewer/SceneRig.h"
#include "tests/viewer/games/match3/BoardText.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/games/common/Battle.h"
#include "viewer/games/match3/board/GBoard.h"

#include <gmock/gmock.h>

namespace tessarine::test {

/// Writes down what it is told, as "message:value", or "countxnumber" for a removal, and the states that it is given.
class Recorder final : public viewer::GObject {
public:
    static constexpr viewer::ClassInfo kClass{"Recorder", "recorder", viewer::TypeCode{900}};

    using GObject::GObject;
    const viewer::ClassInfo& classInfo() const override { return kClass; }

    int say(GObject*, viewer::Message message, int value) override {
        using namespace viewer::battle;
        if (message == kRemoval)
            removals.push_back(viewer::formatText("%dx%d", removalCount(value), removalKind(value)));
        else
            messages.push_back(viewer::formatText("%d:%d", static_cast<int>(message), value));
        return 0;
    }

    std::vector<std::string> removals;
    std::vector<std::string> messages;
    std::vector<std::string> states;

private:
    int enterNamedState(std::string_view name, GObject*) override {
        states.emplace_back(name);
        return 0;
    }
};

/// A board with the id 1 whose cells are 40 apart from (100, 100) on, played by mouse.
class BoardRig : public SceneRig {
public:
    static constexpr int kPitch = 40;
    /// A recorder, which is given the name of each group that the board fires.
    static constexpr int kGroups = 2;
    /// Two more, for a listener and for a hint.
    static constexpr int kListener = 3;
    static constexpr int kHint = 4;

    BoardRig() { engine().factory.Register<Recorder>(); }

    /// Groups that tell their own names to `kGroups`.
    [[nodiscard]] static std::string groups(std::initializer_list<const char*> names, const char* prefix = "") {
        std::string xml;
        for (const char* name : names)
            xml += viewer::formatText(R"(<%s obj="2" st="%s%s"/>)", name, prefix, name);
        return xml;
    }

    /// Loads the scene; the board has started, and no time has passed.
    void open(const std::string& tag, int columns, int rows, const std::string& attributes,
              const std::string& content = {}, const std::string& others = {}) {
        load(viewer::formatText(R"(<obj id="1" type="%s" x="100" y="100" cols="%d" rows="%d" w="%d" h="%d" %s>)",
                                tag.c_str(), columns, rows, columns * kPitch, rows * kPitch, attributes.c_str()) +
             groups({"nst", "nst_f", "nst_single", "nst_good", "nst_over", "nst_b"}) + content +
             R"(</obj><obj id="2" type="recorder"/><obj id="3" type="recorder"/><obj id="4" type="recorder"/>
                <obj id="5" type="options"/>)" +
             others);
    }
    /// Opens a board with these numbers and lets it come to rest.
    void play(const std::string& tag, const std::string& numbers, const std::string& attributes,
              const std::string& content = {}, const std::string& others = {}) {
        const std::vector<std::string_view> rows = viewer::strTok(numbers, " ");
        open(tag, static_cast<int>(rows[0].size()), static_cast<int>(rows.size()), attributes, content, others);
        setNumbers(board(), numbers);
        rest();
    }

    [[nodiscard]] viewer::match3::GBoard& subject() { return object<viewer::match3::GBoard>(1); }
    [[nodiscard]] viewer::match3::Board& board() { return subject().board(); }
    [[nodiscard]] std::string numbers() { return numbersOf(board()); }
    [[nodiscard]] std::vector<std::string>& fired() { return object<Recorder>(kGroups).states; }
    [[nodiscard]] Recorder& heard() { return object<Recorder>(kListener); }
    [[nodiscard]] viewer::GOptions& options() { return *engine().options(); }

    /// Steps until the board is in one of these states.
    void await(std::initializer_list<std::string_view> states) {
        constexpr int kFrameLength = 30;
        for (int i = 0; i < 5000 && std::ranges::find(states, stateOf(1)) == states.end(); ++i)
            frame(kFrameLength);
        ASSERT_THAT(states, testing::Contains(stateOf(1)));
    }
    /// Steps until the board waits for the player, or the game is over.
    void rest() { await({"sel1", "close", "sel2_transf2"}); }
    void command(std::string_view state) {
        subject().state(state);
        rest();
    }

    void dragThrough(const std::vector<int>& cells) {
        const auto at = [&](int cell) { return subject().cellOnScreen(cell); };
        press(at(cells.front()).x, at(cells.front()).y);
        for (const int cell : cells)
            dragTo(at(cell).x, at(cell).y);
        release(at(cells.back()).x, at(cells.back()).y);
    }
    void move(const std::vector<int>& cells) {
        dragThrough(cells);
        rest();
    }
    /// The same on a board with nothing but the top row left to clear.
    void winBy(const std::vector<int>& cells) {
        for (viewer::match3::Cell& cell : board().grid)
            cell.layer = cell.row > 0 || cell.halfColumn > 4 ? 1 : 0;
        move(cells);
    }
    /// The first move that the search finds.
    [[nodiscard]] std::vector<int> someMove() {
        EXPECT_TRUE(subject().search().hasMoves());
        return subject().search().move();
    }
    /// Makes a move, chosen at random, until the game is over.
    void playOut(int mostMoves = 2000) {
        for (int i = 0; i < mostMoves && stateOf(1) == "sel1"; ++i) {
            while (!subject().search().findMatchFrom(m_player.below(board().grid.size()))) {
            }
            dragThrough(std::vector(subject().search().move()));
            await({"sel1_end"});
            rest();
        }
    }

    /// The objects that were put on the stage at run time, as "name@x,y".
    [[nodiscard]] std::vector<std::string> copies() {
        std::vector<std::string> found;
        for (const viewer::GObject* each : object(kStageId).children()) {
            if (each->id() > kStageId || (each->id() > 99 && each->id() < kScreenId))
                found.push_back(viewer::formatText("%s@%g,%g", each->name().c_str(), each->x, each->y));
        }
        return found;
    }

private:
    viewer::Random m_player{7};
};

/// For a board whose animations are of no interest.
inline const std::string kQuick = R"( tmRot="0" tmMov="0" tmDel="0" g="0" )";

} // namespace tessarine::test
