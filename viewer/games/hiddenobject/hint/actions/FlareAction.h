/*
 * Declares a timed hint that marks the target with a picture and gives a cue for success or
 * failure.
 */
#pragma once

#include "viewer/games/hiddenobject/hint/GAction.h"

namespace tessarine::viewer::hidden {

/// Puts the hint's object on a hidden one.
class FlareAction final : public GAction {
public:
    FlareAction(GHiddenHint& hint, const GData& element);

    Progress begin(const HintContext& context) override;
    bool timer(float dt) override { return !m_display || m_watch.passes(m_time, dt); }

private:
    // An object and the state it is put into when the hint begins or fails to.
    struct Cue {
        Handle<GObject> object;
        std::string state;

        void give() const;
    };

    float m_time;
    Cue m_failure;
    Cue m_success;
    Handle<GObject> m_display;
    Stopwatch m_watch;
};

} // namespace tessarine::viewer::hidden
