#pragma once

#include "viewer/games/common/EarlyInput.h"
#include "viewer/games/puzzles/dragbox/BoardPainter.h"
#include "viewer/games/puzzles/dragbox/HintStatistics.h"
#include "viewer/games/puzzles/dragbox/rules/Dragging.h"

namespace tessarine::viewer::dragbox {

/// The puzzle in which boxes are dragged into runs of one colour, in a limited number of moves.
class GDragBox : public GObject {
public:
    static constexpr ClassInfo kClass{"GDragBox", "dragbox", TypeCode{41}};

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    void start() override;
    void getResources(ResourceLists& lists) override;
    void timer(float dt) override;
    void draw(IGRender& render) override;
    bool mouseDn(const PointerEvent& event) override;
    bool mouseMv(const PointerEvent& event) override;
    bool mouseUp(const PointerEvent& event) override;
    bool capturedRelease(GVec2f screenPoint) override;

    /// Null for a board that was refused.
    [[nodiscard]] const Level* level() const { return m_play ? &m_play->level : nullptr; }

protected:
    void reset() override;
    void goOn() override { m_play->adopt(*this, GDragBoxParams(params())); }
    bool needsReset() const override;
    bool isPlayedOut() const override { return m_play && (m_play->level.isOver() || m_play->level.isLost()); }
    int enterNamedState(std::string_view name, GObject* sender) override;
    void enterState(int code) override;

private:
    /// All that is made anew with a level.
    struct Play {
        Play(const GObject& owner, const GDragBoxParams& params)
            : geometry(owner, params.cols, params.rows), level(params, geometry.cell) {
            show(owner);
        }
        /// Goes on by other rules and in another look.
        void adopt(const GObject& owner, const GDragBoxParams& params) {
            geometry = BoardGeometry(owner, params.cols, params.rows);
            level.adopt(params, geometry.cell);
            show(owner);
        }
        void show(const GObject& owner) {
            level.frozen = geometry.isVoid();
            painter.emplace(owner, geometry, level);
        }

        BoardGeometry geometry;
        Level level;
        Dragging dragging{level};
        std::optional<BoardPainter> painter;
    };

    [[nodiscard]] bool isShowingMove() const;
    [[nodiscard]] std::optional<EarlyInput::Target> boxAt(GVec2f point) const;
    void reload();
    /// Tells whether a child has taken the event.
    bool route(InputHandler handler, const PointerEvent& event, void (*act)(Dragging&, GVec2f));
    void performCues();
    void perform(Cue cue);
    void refreshCounter(std::string_view key, int value);
    void fire(const std::string& suffix);

    std::unique_ptr<Play> m_play;
    EarlyInput m_early{*this, [this] { return isShowingMove(); }, [this](GVec2f point) { return boxAt(point); }};
    HintStatistics m_statistics{*this};
    /// The first level is counted when the screen starts, since the board is not in its place before.
    bool m_startUncounted = false;
    bool m_tellsEnd = false;
};

} // namespace tessarine::viewer::dragbox
