#pragma once

#include "viewer/widgets/basic/displays/KeptDisplay.h"
#include "viewer/widgets/basic/displays/ProgressBar.h"

namespace tessarine::viewer {

/// A value between two limits that moves at a set speed and fires groups on its way.
class GProgress : public KeptDisplay {
public:
    static constexpr ClassInfo kClass{"GProgress", "progress", TypeCode{22}};
    enum class State { Beg, Idle, Change, Next, Update, Animate, End };

    using KeptDisplay::KeptDisplay;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    void onScreenVisit() override { m_isNewVisit = true; }
    void getResources(ResourceLists& lists) override;
    void start() override;
    void timer(float dt) override;
    void draw(IGRender& render) override;
    bool mouseUp(const PointerEvent& event) override;
    void showValue(std::int64_t value, std::int64_t max) override;
    /// Moves to what the value is now.
    void follow() override;
    /// For a new round of a game: the value that it was designed with, or the one that is stored.
    void beginAnew();

    [[nodiscard]] float value() const { return m_value; }
    /// What is on display; it lags behind the value while the bar moves.
    [[nodiscard]] float shown() const { return static_cast<float>(m_shown); }

protected:
    void readParams() override;
    void reset() override;
    /// It counts up to a value that it is given.
    bool needsReset() const override { return isAnyGiven({"val", "new_val", "state", "game", "level"}); }
    void enterState(int code) override;
    bool countsDown() const override { return m_decreasing; }

private:
    /// What is kept, or else "new_val", which is kept from now on.
    [[nodiscard]] float takeValue();
    /// What a visit or another player brings has not happened just now.
    void takeAsFound(float value);
    /// Finds out whether its end has been told before.
    void recallEnd();
    /// Shows another player's value at once.
    void followPlayer();
    /// Tells of it, if it is one.
    void change(float newValue);
    /// The same for a value that is to be shown at once.
    void changeAtOnce(float newValue);
    void setValue(float newValue);
    [[nodiscard]] float end() const { return m_decreasing ? m_min : m_max; }
    /// On the way to the end.
    [[nodiscard]] bool isBefore(float one, float other) const { return m_decreasing ? one > other : one < other; }
    [[nodiscard]] bool isAtEnd() const { return !isBefore(m_value, end()); }
    [[nodiscard]] bool tellsEnd() const;
    /// Whether the end is reached and nobody has heard of it yet.
    [[nodiscard]] bool isEndNews() const;
    /// Enters the state that befits the value, and first moves to an end of which it has yet to tell.
    void rest();
    /// Where it has arrived.
    void settle();
    void readLimits();
    void next();
    void update();
    void animate(float dt);
    void updateRange();
    /// Who keeps for good what he is told hears only news.
    void tellRangeObject(const GData& range, std::string_view objectKey, std::string_view stateKey, bool isNews);

    ProgressBar m_bar{*this};
    std::string m_designedNewValue = getParamStr("new_val");
    GDataGroup m_ranges;
    GDataPtr m_currentRange;
    float m_value = 0;
    /// A step can be too small for a `float` of the value's size.
    double m_shown = 0;
    float m_min = 0;
    float m_max = 0;
    float m_speed = 0;
    bool m_decreasing = false;
    /// A game or the economy has shown what it has since the visit began.
    bool m_isFed = false;
    /// It shows what another player has, who has yet to set out. His own limits may only be set as his visit begins.
    bool m_awaitsVisit = false;
    /// Those who have forgotten since the last visit what it has told are yet to hear it again.
    bool m_isNewVisit = true;
};

} // namespace tessarine::viewer
