/*
 * Adapts the shared shooter to first-generation play: the class overrides the base's hooks for
 * setting up, shooting, landing, dropping, adding rows and judging the result. Points go through
 * one Scoring object, which works on the same play state as the base, so the score and the record
 * exist once. The flying digits are handed the base's scenery in the same way.
 */
#pragma once

#include "viewer/games/bubbles/first/DigitFlyers.h"
#include "viewer/games/bubbles/first/Scoring.h"
#include "viewer/games/bubbles/scene/GBubbleShooter.h"

namespace tessarine::viewer::bubbles {

/// The first bubble shooter: rows that come with misses or time, three bombs, four special bubbles, and numbers.
class GBSGame : public GBubbleShooter {
public:
    static constexpr ClassInfo kClass{"GBSGame", "bs", TypeCode{79}};

    // Passing Generation::First fixes which rules the shared code follows; rows, colours and
    // bursts differ by it.
    GBSGame(Engine& engine, GDataPtr params) : GBubbleShooter(engine, std::move(params), Generation::First) {}
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

protected:
    int enterNamedState(std::string_view name, GObject* sender) override;

private:
    /// The values of "addtype". With any other, no bubbles come.
    enum class RowMode { Slide, Grow };

    bool act(State state) override;
    void enter(State state) override;
    void work() override;
    void workOnSwingingField() override;
    void release(GVec2f point) override;

    void newRandomGame() override;
    void newLevelGame() override;
    void setUp(int columns, int rows, int colorCount);
    void reload() override;

    void flyBullet();
    void land() override;
    void multiplyByNumber(Cell landed);
    void endShot();
    void afterAnimation() override;
    void drop() override;
    void afterDrop() override;
    void reportVanishedColors(int count);

    void addRow() override;
    void slideRows();
    [[nodiscard]] int randomColor();

    void checkResult() override;
    void lose();

    // Scoring's constructor already reads the scenery through this reference, which works because
    // bases are built before members.
    Scoring m_scoring{m_play};
    DigitFlyers m_digits{m_scenery};
    RowMode m_rowMode = RowMode::Slide;
};

} // namespace tessarine::viewer::bubbles
