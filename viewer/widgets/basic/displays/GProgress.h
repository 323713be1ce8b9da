#pragma once

#include "viewer/core/services/ObjectInterfaces.h"
#include "viewer/widgets/basic/displays/ProgressBar.h"
#include "viewer/widgets/basic/displays/StartValue.h"

namespace tessarine::viewer {

/// A value between two limits that moves at a set speed, fires groups on its way and is kept in the options.
class GProgress : public GObject, public IValueDisplay {
public:
    static constexpr ClassInfo kClass{"GProgress", "progress", TypeCode{22}};
    enum class State { Beg, Idle, Change, Next, Update, Animate, End };

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    void getResources(ResourceLists& lists) override;
    void timer(float dt) override;
    void draw(IGRender& render) override;
    bool mouseUp(const PointerEvent& event) override;
    void showValue(std::int64_t value, std::int64_t max) override;

    [[nodiscard]] float value() const { return m_value; }
    /// What is on display; it lags behind the value while the bar moves.
    [[nodiscard]] float shown() const { return m_shown; }

protected:
    void readParams() override;
    void reset() override;
    /// It counts up to a value that it is given.
    bool needsReset() const override { return isAnyGiven({"val", "new_val", "state", "game", "level"}); }
    void enterState(int code) override;

private:
    void readValue();
    void applyChange();
    void next();
    void update();
    void save();
    void animate(float dt);
    void updateRange();
    void tellRangeObject(const GData& range, std::string_view objectKey, std::string_view stateKey) const;

    ProgressBar m_bar{*this};
    StartValue m_start{"val"};
    std::string m_designedNewValue = getParamStr("new_val");
    GDataGroup m_ranges;
    GDataPtr m_currentRange;
    float m_value = 0;
    float m_target = 0;
    float m_shown = 0;
    float m_min = 0;
    float m_max = 0;
    float m_speed = 0;
    bool m_decreasing = false;
    /// The end actions of the move in progress have run already.
    bool m_endFired = false;
};

} // namespace tessarine::viewer
