#pragma once

#include "viewer/games/bubbles/scene/GBubbleShooter.h"
#include "viewer/games/bubbles/second/AimSectors.h"
#include "viewer/games/bubbles/second/Dealer.h"
#include "viewer/games/bubbles/second/FogAndFire.h"
#include "viewer/games/bubbles/second/GBS2Indicators.h"
#include "viewer/games/bubbles/second/Scroll.h"
#include "viewer/games/bubbles/storage/GBSLevel.h"

namespace tessarine::viewer::bubbles {

/// The second bubble shooter: levels of three kinds with goals, a dozen special bubbles, and boosters.
class GBS2Game : public GBubbleShooter {
public:
    static constexpr ClassInfo kClass{"GBS2Game", "bs2", TypeCode{70}};

    GBS2Game(Engine& engine, GDataPtr params) : GBubbleShooter(engine, std::move(params), Generation::Second) {}
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

private:
    using Kind = GBS2LevelData::Kind;

    bool act(State state) override;
    void enter(State state) override;
    void work() override;
    void workOnSwingingField() override;
    bool restore(SavedGame& saved) override;
    void onStarted() override;
    void showAgain() override;
    void stop() override;
    void animate() override;
    void press(GVec2f point) override;
    void drag(GVec2f point) override;
    void release(GVec2f point) override;
    const GClip& dotPicture() const override;
    const GClip* labelPicture(int label) const override { return m_labels.pictureOf(label); }

    void newRandomGame() override;
    void newLevelGame() override;
    void setUp(int columns, int rows, int colorCount);
    void reload() override;
    void beginTurn() override;

    [[nodiscard]] State flightState() const;
    void launch();
    void land() override;
    void resolveLandings();
    void endShot();
    void endMiss();
    void afterAnimation() override;
    void drop() override;
    void afterDrop() override;
    void score(int bubbles, bool doubled);

    void addRow() override;
    void slideRows();
    /// The rows of bubbles above the top edge.
    [[nodiscard]] int hiddenRows() const { return m_field.massHeight() - m_field.visibleRows(); }

    void checkResult() override;
    void track();

    /// Without its cells. A random game is played as a level of the defaults.
    GBS2LevelData m_level;
    Dealer m_dealer{m_play, m_level.weights};
    AimSectors m_sectors{m_scenery};
    GBS2Indicators m_indicators{m_scenery};
    FogAndFire m_labels{m_field, m_scenery};
    bubbles::Scroll m_scroll;
    /// The colour of the bubble with which the player began to aim.
    int m_dotColor = 0;
    bool m_tracked = false;
    /// How far the field started above its place, and with it the object that moves along.
    float m_moverShift = 0;
    float m_moverAt = 0;
};

} // namespace tessarine::viewer::bubbles
