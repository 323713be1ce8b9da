#pragma once

#include "viewer/games/common/EarlyInput.h"
#include "viewer/games/common/KnownLevel.h"
#include "viewer/games/common/LossNews.h"
#include "viewer/games/twentyfourtyeight/GTFEModel.h"

namespace tessarine::viewer {

/// The game 2048: a swipe slides all tiles, and equal ones merge.
class TwentyFourtyEight : public GObject, private tfe::BoardListener {
public:
    static constexpr ClassInfo kClass{"TwentyFourtyEight", "twentyfourtyeight", TypeCode{94}};
    /// `Moving` has no name.
    enum class State { Idle, CreateItems, SwipeLeft, SwipeRight, SwipeUp, SwipeDown, Undo, Skip, Mix, Moving };

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    void onScreenVisit() override;
    void start() override;
    void getResources(ResourceLists& lists) override;
    void timer(float dt) override;
    void draw(IGRender& render) override;
    bool mouseDn(const PointerEvent& event) override;
    bool mouseUp(const PointerEvent& event) override;
    bool mouseMv(const PointerEvent& event) override;
    void onPressLost() override { m_pressPoint.reset(); }
    void sayToAll(Broadcast message) override;

protected:
    void readParams() override;
    bool needsReset() const override { return false; }
    bool isPlayedOut() const override {
        return !m_board || m_isLost || m_level.hasChanged() || m_leftGoals.hasChanged();
    }
    int enterNamedState(std::string_view name, GObject* sender) override;
    void enterState(int code) override;

private:
    struct Board;

    void onScore(int score) override;
    void onTurnDone() override;
    void onNewMax(int value, GridPos at) override;
    void onValueReached() override;
    void onScoreReached() override;
    void onLost() override;

    [[nodiscard]] bool isShowingMove() const;
    void act(Board& board, State action);
    /// Whether it has saved a lost game.
    void judgeHelp(const Board& board);
    void move(Board& board, GridPos step);
    void endMove(Board& board);
    void playAppearSound(Board& board) const;

    /// Shared with every call into it, since a group may restart the screen's objects meanwhile.
    std::shared_ptr<Board> m_board;
    /// A script that lies before the game in the tree has asked for the first tiles.
    bool m_itemsAwaited = false;
    /// A kept board is shown again. Until time passes, scripts may ask for its first tiles once more.
    bool m_returns = false;
    KnownLevel m_level{*this, {"cols", "rows"}};
    /// Others that are set elsewhere are for a new game.
    KnownLevel m_leftGoals{*this, {"score_to_reach", "value_to_reach"}};
    bool m_isLost = false;
    LossNews m_loss;
    std::optional<GVec2f> m_pressPoint;
    bool m_swiped = false;
    /// A swipe means the same wherever the tiles lie.
    EarlyInput m_early{*this, [this] { return isShowingMove(); }, [](GVec2f) { return EarlyInput::Target(); }};
};

} // namespace tessarine::viewer
