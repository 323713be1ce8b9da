#pragma once

#include "viewer/games/common/BattleWatch.h"
#include "viewer/games/common/EarlyInput.h"
#include "viewer/games/common/KnownLevel.h"
#include "viewer/games/common/PauseAsker.h"
#include "viewer/games/common/UseWatch.h"
#include "viewer/games/jigsaw/PuzzleInput.h"
#include "viewer/games/jigsaw/PuzzlePainter.h"
#include "viewer/games/jigsaw/PuzzlePartners.h"
#include "viewer/games/jigsaw/PuzzleZoom.h"

namespace tessarine::viewer {

/// Cuts its picture into pieces, which the player exchanges, turns or slides until it is whole again.
class GPuzzle : public GObject, public IFoughtGame {
public:
    static constexpr ClassInfo kClass{"GPuzzle", "puzzle", TypeCode{14}};
    using State = jigsaw::PuzzleState;

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    void start() override;
    void onScreenVisit() override;
    void getResources(ResourceLists& lists) override;
    void timer(float dt) override;
    void draw(IGRender& render) override;
    bool mouseDn(const PointerEvent& event) override;
    bool mouseUp(const PointerEvent& event) override;
    bool mouseMv(const PointerEvent& event) override;
    bool capturedRelease(GVec2f screenPoint) override;
    void onPressLost() override { m_input.letGo(); }
    void sayToAll(Broadcast message) override;

    [[nodiscard]] const jigsaw::PuzzleBoard& board() const { return m_play.board; }
    bool isDecided() const override {
        return m_isSolutionTold && (is(State::Final) || is(State::Close) || is(State::End));
    }

protected:
    void readParams() override;
    void reset() override;
    bool needsReset() const override { return false; }
    int enterNamedState(std::string_view name, GObject* sender) override;
    void enterState(int code) override;

private:
    [[nodiscard]] bool accepts(State next) const;
    /// Help may have been paid for, so it waits until the player could move.
    [[nodiscard]] bool keepsHelp(State help);
    [[nodiscard]] bool runsByItself() const;
    void runEntry(State previous);
    /// A game that was lost, to its battle or for want of time or moves, has no save until an item lets it go on.
    void followLoss();
    void readSettings();
    void loadLevel();
    /// A button may have asked for another one since.
    void followLevel();
    void createCells();
    void restart();
    void mix();
    void zoom(State previous);
    void beginMove(bool counts);
    void check();
    void autoPlace();
    void beginHint();

    void advanceState();
    /// Turns or changes places, which lasts until `finishMove`.
    [[nodiscard]] bool isMoving() const;
    void advanceMove();
    void finishMove();
    void cellPlaced(GridPos slot, bool second);
    /// Sets the progress of the state, and tells whether its time is up.
    bool hasLasted(float duration);

    [[nodiscard]] bool isShowingMove() const;
    [[nodiscard]] std::optional<EarlyInput::Target> pieceAt(GVec2f point);
    [[nodiscard]] bool isOpenToInput() const;
    [[nodiscard]] GVec2f toPicture(GVec2f local) const { return local + GVec2f{clip.getDx(), clip.getDy()}; }
    void react(const jigsaw::PuzzleInput::Reaction& reaction);

    jigsaw::PuzzleSettings m_settings{params()};
    jigsaw::PuzzleImages m_images{params(), engine().images};
    jigsaw::PuzzleLevel m_level;
    KnownLevel m_knownLevel{*this, {"res", "lvlfile", "lvlnum", "rules_preset", "cols", "rows", "rot", "fif", "nei"}};
    jigsaw::PuzzlePlay m_play;
    jigsaw::PuzzleInput m_input{m_play, m_settings};
    jigsaw::PuzzlePartners m_partners{*this};
    jigsaw::PuzzleZoom m_zoom{*this};
    float m_savedAlpha = 1;
    BattleWatch m_battle{*this, "battle"};
    EarlyInput m_early{*this, [this] { return isShowingMove(); }, [this](GVec2f point) { return pieceAt(point); }};
    UseWatch m_use;
    bool m_isLost = false;
    bool m_paused = false;
    PauseAsker m_pauseAsker{*this};
    bool m_hasStarted = false;
    /// What a script that lies before the puzzle in the tree has asked for.
    std::optional<State> m_firstState;
    bool m_isSolutionTold = false;
    /// The battle has yet to hear of the last move.
    bool m_isMoveUntold = false;
};

} // namespace tessarine::viewer
