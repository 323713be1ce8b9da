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

    void onScreenVisit() override;
    void sayToAll(Broadcast message) override;
    void getResources(ResourceLists& lists) override;
    void timer(float dt) override;
    void draw(IGRender& render) override;
    /// "val" is what is stored, also while the display lags behind.
    std::string getParam(std::string_view path) const override;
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
    void takeAsFound();
    void followStored();
    [[nodiscard]] bool isAtEnd() const { return m_decreasing ? m_value <= m_min : m_value >= m_max; }
    /// The end is told when the value gets there, and again only after it has left.
    void tellEnd();
    [[nodiscard]] std::string valueText() const;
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
    bool m_isEndTold = false;
    /// A game or the economy has shown what it has since the visit began.
    bool m_isFed = false;
};

} // namespace tessarine::viewer
