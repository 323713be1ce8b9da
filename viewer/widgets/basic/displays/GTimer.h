#pragma once

#include "viewer/core/services/ObjectInterfaces.h"
#include "viewer/widgets/basic/Fade.h"
#include "viewer/widgets/basic/displays/DigitFont.h"

namespace tessarine::viewer {

/// A clock that counts up or down once a second and keeps its time in the options.
class GTimer : public GObject, public IValueDisplay {
public:
    static constexpr ClassInfo kClass{"GTimer", "timer", TypeCode{21}};
    enum class State { Beg, Open, Start, Run, Save, Fast, Pause, Alarm, Add, Del, Stop, Close, End, Time };

    /// What a clock shows, and in which font or images.
    struct Face {
        GClip digits;
        GClip colon;
        DigitFont font;
        bool showHours = false;
        bool showMinutes = true;
        bool showSeconds = true;
        int hourDigits = 2;
        float digitGap = 0;
        float colonGap = 0;
        GVec2f shift;
    };

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    void getResources(ResourceLists& lists) override;
    void timer(float dt) override;
    void draw(IGRender& render) override;
    void sayToAll(Broadcast message) override;

    /// Chooses the units that suit the time, up to whole days, and checks the thresholds.
    void showValue(std::int64_t milliseconds, std::int64_t max) override;
    [[nodiscard]] std::string place() const override;
    void follow() override;
    /// In milliseconds.
    [[nodiscard]] std::int64_t value() const { return m_value; }
    /// How long the player has taken, whichever way the clock counts.
    [[nodiscard]] std::int64_t timeUsed() const {
        return m_reverse ? std::max<std::int64_t>(m_limit - m_value, 0) : m_value;
    }
    /// The options keep the time multiplied by `multiplier`.
    void setTime(std::int64_t milliseconds, std::int64_t multiplier = 1);
    /// For somebody who counts the time and sets it: until the next `Start` the clock only shows that.
    void stopCounting();
    /// The same for a time that ends by the clock of the device, whether it is seen or not: nobody has to set it again.
    void showTimeLeft(std::int64_t milliseconds);
    /// For a game that starts the clock as the player begins to play. `beginAnew` also shows the full time again.
    void awaitPlay();
    void beginAnew();
    /// For a game that has started the clock: until the next `Start` it rests whenever that game is out of sight.
    void restWith(GObject& game) { m_game = &game; }
    /// For a game with a limit, whichever way the clock usually counts.
    void countDownFrom(std::int64_t milliseconds);
    /// Fires every threshold that the time is at or below, once for each second.
    void checkLowStates();
    void save();

    /// Centred on the origin.
    static void drawClock(IGRender& render, std::int64_t milliseconds, Face face);

    Face face{clip, clip};

protected:
    void readParams() override;
    void reset() override;
    bool needsReset() const override { return isAnyGiven({"val", "state", "reverse", "result"}); }
    void enterState(int code) override;

private:
    [[nodiscard]] bool isFadingIn() const { return is(State::Beg) || is(State::Open); }
    void countAsUsual();
    /// False when no time is stored.
    bool load();
    /// Shows the player's value that "result" names, unless the clock has counted or been set since.
    void followResult();
    void showLook(bool alarm);
    void storeDate();
    void run(float dt);
    /// The time has run out.
    void endTime();
    /// As each second passes.
    void tellTime();
    void showOnBar();
    /// What a bar is shown first in a visit is no news to it, and that may be the end of a countdown.
    void showBeforeChange();
    void runFast(float dt);
    /// False when a countdown has run out.
    bool countSeconds(std::int64_t seconds);

    /// Whose time it is, when it is a player's own.
    KnownPlayer m_player;
    /// As the clock has last found or left it.
    std::string m_stored;
    Fade m_fade;
    Handle<GObject> m_game;
    std::int64_t m_value = 0;
    /// What "result" has last given.
    std::int64_t m_result = 0;
    std::int64_t m_multiplier = 1;
    int m_startValue = 0;
    float m_secondSum = 0;
    bool m_reverse = false;
    /// What a countdown began with.
    std::int64_t m_limit = 0;
    bool m_counts = true;
    /// A countdown has told its end, and does so again only after more time or in another round.
    bool m_isOver = false;
    /// Of the time that is left, in seconds since 1970.
    std::optional<std::int64_t> m_end;
    /// What a fade-in leads to.
    State m_afterFade = State::Start;
    std::optional<std::int64_t> m_checkedSecond;
};

} // namespace tessarine::viewer
