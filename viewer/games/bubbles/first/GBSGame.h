#pragma once

#include "viewer/games/bubbles/first/DigitFlyers.h"
#include "viewer/games/bubbles/first/Scoring.h"
#include "viewer/games/bubbles/scene/GBubbleShooter.h"

namespace tessarine::viewer::bubbles {

/// The first bubble shooter: rows that come with misses or time, three bombs, four special bubbles, and numbers.
class GBSGame : public GBubbleShooter {
public:
    static constexpr ClassInfo kClass{"GBSGame", "bs", kType};
    enum class State {
        Pause,
        Resume,
        Hint,
        Gover,
        GameContinue,
        GameLose,
        CursorOn,
        CursorOff,
        Swap,
        DeleteBottom,
        ShowDigitSum,
        NewGame = 12,
        NewGameFromConfig,
        RestoreGame,
        FieldAppear,
        LoadGun,
        Normal,
        FBubMove = 22,
        FBubLanded,
        FieldRemove,
        RemoveDropWait,
        FieldRemoveDrop,
        AddRow,
        AddRowSettle,
        AddRowShift,
        PestCheck,
        FieldPop,
        GameOver,
        ShotPrepare = 34,
        RemoveBottomRow,
        BombDiagonalMove,
        CheckResult,
        Anim,
    };

    GBSGame(Engine& engine, GDataPtr params) : GBubbleShooter(engine, std::move(params), Generation::First) {}
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

protected:
    int enterNamedState(std::string_view name, GObject* sender) override;

private:
    /// The values of "addtype". With any other, no bubbles come.
    enum class RowMode { Slide, Grow };

    Codes codes() const override;
    bool act(int code) override;
    void enter(int code) override;
    void work() override;
    void workOnSwingingField();
    void release(GVec2f point) override;

    void newRandomGame();
    void newLevelGame();
    void setUp(int columns, int rows, int colorCount);
    void openGame();
    void loadGun();
    void beginTurn();

    void flyBullet();
    void land();
    void multiplyByNumber(Cell landed);
    void endShot();
    void afterAnimation();
    void drop();
    void afterDrop();
    void reportVanishedColors(int count);

    void addRow();
    void slideRows();
    void checkPests();
    [[nodiscard]] int randomColor();

    void checkResult();
    void lose();

    Scoring m_scoring{m_play};
    DigitFlyers m_digits{m_scenery};
    RowMode m_rowMode = RowMode::Slide;
};

} // namespace tessarine::viewer::bubbles
