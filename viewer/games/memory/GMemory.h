#pragma once

#include "viewer/games/common/BattleWatch.h"
#include "viewer/games/common/EarlyInput.h"
#include "viewer/games/common/KnownLevel.h"
#include "viewer/games/common/PauseAsker.h"

namespace tessarine::viewer {

class GFlyer;

namespace memo {
struct Card;
class MemoTable;
} // namespace memo

/// A game of cards to remember, under one of three rule sets. It draws neither its own image nor its children.
class GMemory : public GObject, public IFoughtGame {
public:
    static constexpr ClassInfo kClass{"GMemory", "memory", TypeCode{33}};
    enum class State { Beg, Open, Run, Pause, Resume, Hint, HintShowField, MatchPair, Skip, Close, End, FlyFinal };

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    void start() override;
    void onScreenVisit() override;
    void getResources(ResourceLists& lists) override;
    void timer(float dt) override;
    void draw(IGRender& render) override;
    bool mouseDn(const PointerEvent& event) override;
    bool mouseUp(const PointerEvent& event) override { return cardUnder(event) && keepsInput(); }
    bool mouseMv(const PointerEvent& event) override { return cardUnder(event) && keepsInput(); }
    void sayToAll(Broadcast message) override;

    /// Empty without a game.
    [[nodiscard]] std::span<const memo::Card> cards() const;
    bool isDecided() const override { return is(State::End) && !m_lost; }

protected:
    void readParams() override;
    bool needsReset() const override { return false; }
    bool isPlayedOut() const override;
    void enterState(int code) override;

private:
    [[nodiscard]] bool isRunning() const {
        return (is(State::Run) || is(State::Hint) || is(State::Skip)) && !m_battle.endsGame();
    }
    [[nodiscard]] memo::Card* cardUnder(const PointerEvent& event) const;
    [[nodiscard]] bool isShowingMove() const;
    [[nodiscard]] std::optional<EarlyInput::Target> cardToTurn(GVec2f point) const;
    /// The flyer of a rule set that runs and draws it itself.
    [[nodiscard]] GFlyer* ownFlyer() const;
    /// Lets the rule set work, if there is one, and then tells the scene what came of it.
    template <typename Work>
    void play(Work work);
    void deal();
    void release();
    void run();
    void hint(int kind);
    void close();

    /// Shared with every call into it, since a group may start the next game meanwhile.
    std::shared_ptr<memo::MemoTable> m_table;
    KnownLevel m_level{
        *this, {"memoType", "lvlfile", "lvlnum", "rules_preset", "cols", "rows", "targetNum", "memoClassicPars.level"}};
    /// Another that is set elsewhere is for a new game.
    KnownLevel m_leftLimit{*this, {"mod", "modtm", "modmv"}};
    BattleWatch m_battle{*this, "battle"};
    /// A card that is pressed while others turn.
    EarlyInput m_early{*this, [this] { return isShowingMove(); }, [this](GVec2f point) { return cardToTurn(point); }};
    bool m_paused = false;
    PauseAsker m_pauseAsker{*this};
    bool m_lost = false;
    /// The display has what a level has left of its limit.
    bool m_showsLimit = false;
};

} // namespace tessarine::viewer
