#pragma once

#include "viewer/core/GObject.h"

namespace tessarine::viewer::bubbles {

/// Lines the booster buttons that a game of "bs2" has use for up on a row of placeholders.
class GBS2Hint : public GObject {
public:
    static constexpr ClassInfo kClass{"GBS2Hint", "bs2hint", TypeCode::Any};

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }

    void start() override;
    void timer(float dt) override;
    void sayToAll(Broadcast message) override;

private:
    struct Place {
        Handle<GObject> button;
        Handle<GObject> placeholder;
        /// When a script sets one of its parameters, the button reads its own place again. 0 has it placed anew.
        int initCount;
    };

    void placeButtons();
    void keepPlaces();

    std::vector<Place> m_places;
    /// The game starts after this object, so its field is not known yet.
    bool m_waitsForGame = false;
};

} // namespace tessarine::viewer::bubbles
