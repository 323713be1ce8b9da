#pragma once

#include "viewer/games/common/LoopingSound.h"
#include "viewer/games/common/TempObjects.h"
#include "viewer/games/gemslider/view/GGemSliderItem.h"

namespace tessarine::viewer::gemslider {

class Launchpads;

/// The board and the launchpads on the screen. The first cell lies at the origin, and the children are the flyers.
class GGemSliderField : public GObject, public GemView {
public:
    /// `game` holds the parameters of the gem slider.
    GGemSliderField(Engine& engine, GDataPtr params, const GData& game, const GemGrid& grid);

    void addItem(Kind kind, GridPos at, int lock) override { m_items[at] = makeItem(kind, at, lock); }
    void removeItem(GridPos at) override { m_items[at].reset(); }
    void moveItem(GridPos from, GridPos to) override;
    void shiftItem(GridPos from, GridPos to) override;
    void matchItem(GridPos at) override;
    void unlockItem(GridPos at) override { m_items[at]->unlockStep(); }
    void launchFlying(Kind kind, GridPos from, GridPos to) override;
    void addMarker(Kind kind, GridPos at) override { m_marker = makeItem(kind, at); }
    void removeMarker() override { m_marker.reset(); }
    void showCross(GridPos at) override;
    void showFeedback(Feedback feedback, GridPos at) override;
    void playSound(Moment moment, Kind kind) override;
    bool isBusy() const override;
    void finishMoves() override;

    /// Brings the cells and the launchpads up to date. A slot in front of a hole stays empty.
    void show(const GemGrid& grid, const Launchpads& launchpads);
    void resumeSound() { m_idleSound.resume(); }

    void timer(float dt) override;
    void draw(IGRender& render) override;
    bool hitTest(GVec2f) override { return false; }

    /// The position of the board, or beside it, at a point in this object's coordinates.
    [[nodiscard]] std::optional<GridPos> positionAt(GVec2f point) const;
    [[nodiscard]] GVec2f cellSize() const { return m_cellSize; }
    [[nodiscard]] int colorCount() const { return m_resources.colorCount(); }

protected:
    void onDestroy() override;

private:
    using ItemPtr = std::shared_ptr<GGemSliderItem>;
    struct FeedbackIds {
        int flyer;
        int sound;
    };

    [[nodiscard]] GVec2f placeOf(GridPos at) const;
    [[nodiscard]] ItemPtr makeItem(Kind kind, GridPos at, int lock = 0);
    void addEffect(int templateId, GridPos at, float turn = 0);
    void playIdleSound(Kind offered);
    template <typename Visit>
    void forEachItem(Visit visit);

    GGemSliderResources m_resources;
    std::array<FeedbackIds, 2> m_feedback;
    /// Pixels a millisecond.
    float m_speed;
    GClip m_cellImage;
    GVec2f m_cellSize;
    std::vector<GridPos> m_cells;
    CellGrid<ItemPtr> m_items;
    /// Those that fly or fade, and have no place in the grid.
    std::vector<ItemPtr> m_leaving;
    ItemPtr m_marker;
    std::array<std::vector<ItemPtr>, kSides.size()> m_slots;
    TempObjects m_effects;
    Kind m_idleSoundKind = Kind::None;
    LoopingSound m_idleSound{engine()};
};

} // namespace tessarine::viewer::gemslider
