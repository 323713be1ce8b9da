#pragma once

#include "viewer/games/hiddenobject/hint/GAction.h"
#include "viewer/games/hiddenobject/hint/StageMover.h"

namespace tessarine::viewer {

/// The object behind the hint buttons of a hidden-object scene. Each button has a record with one action.
class GHiddenHint : public GObject {
public:
    static constexpr ClassInfo kClass{"GHiddenHint", "hiddenhint", TypeCode{24}};
    enum class Phase {
        Idle,
        SceneIn,
        SceneInDone,
        StartAction,
        Running,
        ActionDone,
        SceneReverse,
        SceneOut,
        SceneOutDone
    };

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }
    /// "start" asks for the hint of the button that sends it, and "end" puts a magnifier away. Neither is kept.
    StateNames stateNames() const override;
    std::string_view getStateName() const override { return {}; }

    void start() override;
    void timer(float dt) override;
    void sayToAll(Broadcast message) override;

    /// The list that is asked what is left to find.
    void setSource(GHiddenList& list);
    [[nodiscard]] GHiddenList* source() const;
    void onListChanged(const GHiddenList& list);
    [[nodiscard]] Phase phase() const { return m_phase; }

protected:
    void reset() override;
    bool needsReset() const override { return isGiven("state"); }
    int enterNamedState(std::string_view name, GObject* sender) override;

private:
    struct GHintData {
        enum class Use { None, Pending, Running };

        int type = 0;
        std::unique_ptr<hidden::GAction> action;
        Handle<GObject> button;
        Handle<GObject> display;
        /// How long the button waits after each use, if it does, and how much of that is left.
        std::optional<float> chargeTime;
        std::optional<float> chargeLeft;
        /// Blocks all buttons, not only its own.
        bool exclusive = true;
        Use use = Use::None;
        bool holdsClock = false;
        /// The action had done all in its `begin`.
        bool isOver = false;
        /// The display is hidden but for the hint.
        bool showsDisplay = false;
        /// From its beginning to the first frame without a pause: whatever it has set off may have asked for that.
        bool ownsPause = false;
    };
    /// Shared, since an action may set off the scripts that make the records anew.
    using Record = std::shared_ptr<GHintData>;

    void buildRecords();
    /// Fires the group that says why the list gives no hint, if that is so.
    bool refuse();
    void request(const GObject* button);
    void announce(GHintData& record);
    [[nodiscard]] std::vector<GHiddenObject*> candidates();
    /// Gives the phase that follows.
    [[nodiscard]] Phase startPending();
    void hiddenComplete(GHintData& record);
    void endAction(GHintData& record);
    void releaseClock(GHintData& record) const;
    [[nodiscard]] bool isPaused() const;
    /// Whether a record's time stands still: in every pause but one that its beginning, its button or its picture has
    /// set off, which may last until the hint ends.
    [[nodiscard]] bool awaitsResume(const GHintData& record) const;
    /// The exclusive record that is in use, or null.
    [[nodiscard]] Record current() const;

    void setState(Phase wanted);
    /// Gives the phase that is to follow; its own to stay.
    [[nodiscard]] Phase enterPhase(Phase former);
    [[nodiscard]] Phase leaveScene(Phase former);
    void enableButtons();
    void enableButton(const GHintData& record);

    std::vector<Record> m_records;
    hidden::StageMover m_mover{*this};
    Handle<GHiddenList> m_source;
    Handle<GHiddenObject> m_target;
    Phase m_phase = Phase::Idle;
};

} // namespace tessarine::viewer
