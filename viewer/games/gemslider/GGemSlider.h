#pragma once

#include "viewer/core/GObject.h"
#include "viewer/games/common/Battle.h"
#include "viewer/games/common/EarlyInput.h"
#include "viewer/games/common/KnownLevel.h"
#include "viewer/games/common/LossNews.h"
#include "viewer/games/gemslider/rules/GGemSliderModel.h"

namespace tessarine::viewer {

class GProgress;

namespace gemslider {
class GGemSliderField;
}

/// A board of gems with a launchpad on each side, from which the player shoots gems to form chains. Its states are the
/// actions on the board.
class GGemSlider : public GObject, public IFoughtGame {
public:
    static constexpr ClassInfo kClass{"GGemSlider", "gemslider", TypeCode{92}};

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;
    std::string_view getStateName() const override { return {}; }

    void start() override;
    void getResources(ResourceLists& lists) override;
    void timer(float dt) override;
    void draw(IGRender& render) override;
    bool hitTest(GVec2f point) override { return recordHit(positionAt(point).has_value(), HitKind::Rectangle); }
    bool mouseDn(const PointerEvent& event) override;
    void sayToAll(Broadcast message) override;

    /// Null without a board.
    [[nodiscard]] const gemslider::GGemSliderModel* model() const { return m_model.get(); }
    bool isDecided() const override { return m_model && m_model->isWon(); }

protected:
    void readParams() override;
    bool needsReset() const override { return false; }
    bool isPlayedOut() const override;
    void enterState(int code) override;
    void onDestroy() override { release(); }

private:
    using Model = gemslider::GGemSliderModel;

    void release();
    void centreBoard();
    [[nodiscard]] std::optional<GridPos> positionAt(GVec2f local) const;
    [[nodiscard]] std::optional<EarlyInput::Target> pieceAt(GVec2f point) const;
    /// Of the top launchpad, before a turn changes it.
    void showCountdown() const;
    /// Lets the rules work, then shows and tells what came of it.
    template <typename Work>
    void play(Work work);
    void report(const Model& model, Model::Event event);
    void reportTurn(const gemslider::Launchpads& launchpads);
    void reportWin(const gemslider::Scoring& scoring);
    void storeScores(const gemslider::Scoring& scoring, const IBattle& limits);

    /// Shared with every call into it, since a group may release the board meanwhile.
    std::shared_ptr<Model> m_model;
    Handle<gemslider::GGemSliderField> m_field;
    Handle<GProgress> m_futileDisplay;
    int m_shownScore = 0;
    EarlyInput m_early{*this, [this] { return m_model && m_model->isShowingMove(); },
                       [this](GVec2f point) { return pieceAt(point); }};
    KnownLevel m_level{*this, {"level_file", "level_num"}};
    bool m_hasEnded = false;
    LossNews m_loss;
    /// While the rules work, a flyer's script may ask for an action. That waits for the next tick.
    bool m_rulesAtWork = false;
    std::optional<Model::Action> m_waitingAction;
};

} // namespace tessarine::viewer
