#pragma once

#include "viewer/core/GObject.h"

namespace tessarine::viewer {

/// How a widget comes and goes. Each step goes by the widget's state time and tells whether it is over.
struct Fade {
    Fade() = default;
    explicit Fade(const GObject& widget)
        : firstAlpha(widget.designedAlpha()), tmBeg(widget.getParamFloat("tmBeg")),
          tmOpn(widget.getParamFloat("tmOpn")), tmCls(widget.getParamFloat("tmCls")) {}

    /// The opacity at which a state shows the widget: the one that a script has set. What a script has hidden by
    /// setting 0, and then shows by a state such as "open", looks as it began.
    [[nodiscard]] float shownAlpha(const GObject& widget) const {
        return widget.designedAlpha() > 0 ? widget.designedAlpha() : firstAlpha;
    }

    bool wait(GObject& widget) const {
        if (widget.stateTime < tmBeg)
            widget.setAlpha(0);
        return widget.stateTime >= tmBeg;
    }
    bool in(GObject& widget) const {
        const float shown = shownAlpha(widget);
        widget.setAlpha(widget.stateTime < tmOpn ? shown * widget.stateTime / tmOpn : shown);
        return widget.stateTime >= tmOpn;
    }
    bool out(GObject& widget) const {
        // What is hidden does not come to light for it.
        const bool isSeen = widget.alpha() > 0 && widget.stateTime < tmCls;
        widget.setAlpha(isSeen ? shownAlpha(widget) * (1 - widget.stateTime / tmCls) : 0);
        return widget.stateTime >= tmCls;
    }

    /// Takes the widget from `Beg` through `Open` to `shown`, and from `Close` to `End`.
    template <typename State>
    void step(GObject& widget, State shown) const {
        if (widget.is(State::Beg) && wait(widget))
            widget.state(State::Open);
        else if (widget.is(State::Open) && in(widget))
            widget.state(shown);
        else if (widget.is(State::Close) && out(widget))
            widget.state(State::End);
    }

    /// To be called as "beg" or "open" begins. Takes back the opacity 0 by which a script has hidden the widget, unless
    /// it has only entered that state by itself, as at a visit.
    static void unhide(GObject& widget);

    /// To be called when the widget has left `previous`. A fade that is cut short would leave it half visible.
    template <typename State>
    void complete(GObject& widget, State previous) const {
        if (widget.is(State::Beg) || widget.is(State::Open))
            unhide(widget);
        const auto fades = [](State state) {
            return state == State::Beg || state == State::Open || state == State::Close;
        };
        if (previous == State::Close && widget.is(State::End))
            widget.setAlpha(0);
        else if (fades(previous) && !fades(widget.getState<State>()))
            widget.setAlpha(shownAlpha(widget));
    }

    float firstAlpha = 1;
    float tmBeg = 0;
    float tmOpn = 0;
    float tmCls = 0;
};

} // namespace tessarine::viewer
