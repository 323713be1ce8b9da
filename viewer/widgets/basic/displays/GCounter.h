#pragma once

#include "viewer/widgets/basic/Fade.h"
#include "viewer/widgets/basic/displays/DigitFont.h"
#include "viewer/widgets/basic/displays/KeptDisplay.h"

namespace tessarine::viewer {

/// Shows a number digit by digit and steps it within limits.
class GCounter : public KeptDisplay {
public:
    static constexpr ClassInfo kClass{"GCounter", "counter", TypeCode{23}};
    enum class State { Beg, Open, Wait, Init, Reset, Read, Min, Max, Inc, Dec, Close, Save, End, ReadAnimated };

    using KeptDisplay::KeptDisplay;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    void timer(float dt) override;
    void draw(IGRender& render) override;

    /// Jumps to the value.
    void showValue(std::int64_t newValue, std::int64_t max) override;
    /// Counts to what the value is now. The counter has not stepped, so it tells nothing.
    void follow() override;
    /// Shows what somebody else counts. Scripts ask for it as "val".
    void showCount(int count) { saveValue(count); }
    /// Counts to the value as "inc" and "dec" do.
    void countTo(int newValue, int max);
    /// For a new round of a game: the value that it was designed with, or the one that is stored.
    void beginAnew();
    /// Whether the last "inc" or "dec" met a limit and the conditions for that limit held.
    [[nodiscard]] bool metLimit() const { return m_metLimit; }

    int value = 0;

protected:
    void readParams() override;
    void reset() override;
    void enterState(int code) override;

private:
    enum class Mode { Number, Time, Fraction };
    enum class Align { Right, Left, Centre };

    [[nodiscard]] bool isCounting() const { return is(State::Inc) || is(State::Dec); }
    /// What is on display; it lags behind the value while the counter counts.
    [[nodiscard]] int shown() const { return isCounting() ? m_shown : value; }
    void countFrom(int former);
    void readLimits();
    void takeValue();
    void countToKept(int from);
    void saveValue(int newValue);
    /// Hides the counter while its value is beyond its limits.
    void showInRange();
    [[nodiscard]] bool isInRange() const { return value >= m_min && (m_max == 0 || value <= m_max); }
    void runInstantState(State state);
    void step(bool up);
    void count(float dt);
    [[nodiscard]] std::string characters() const;
    void drawCells(IGRender& render) const;
    void drawCell(IGRender& render, char character, float width) const;

    Fade m_fade;
    DigitFont m_font;
    std::string m_divider;
    Mode m_mode = Mode::Number;
    Align m_align = Align::Right;
    int m_value2 = 0;
    int m_min = 0;
    int m_max = 0;
    /// What the next step adds or takes, if not "dval".
    int m_distance = 0;
    /// What is drawn while the counter counts.
    int m_shown = 0;
    int m_countFrom = 0;
    int m_tmChg = 0;
    int m_tmChgIt = 0;
    float m_stepSum = 0;
    float m_velChg = 0;
    float m_digitGap = 0;
    float m_maxWidth = 0;
    bool m_metLimit = false;
};

} // namespace tessarine::viewer
