#pragma once

#include "viewer/core/GObject.h"

// Networks that a layout may name and that this player does not connect to.

namespace tessarine::viewer::social {

/// Takes every state and does nothing.
class SilentNetwork : public GObject {
public:
    using GObject::GObject;

protected:
    int enterNamedState(std::string_view, GObject*) override { return 0; }
    void enterState(int) override {}
};

class GGooglePlus : public SilentNetwork {
public:
    static constexpr ClassInfo kClass{"GGooglePlus", "googleplus", TypeCode::Any};

    using SilentNetwork::SilentNetwork;
    const ClassInfo& classInfo() const override { return kClass; }
};

class GOdnoklassniki : public SilentNetwork {
public:
    static constexpr ClassInfo kClass{"GOdnoklassniki", "odnoklassniki", TypeCode{64}};

    using SilentNetwork::SilentNetwork;
    const ClassInfo& classInfo() const override { return kClass; }
};

/// Keeps nothing of its element but the id, by which its scene finds it.
class GTwitter : public GObject {
public:
    static constexpr ClassInfo kClass{"GTwitter", "twitter", TypeCode{40}};

    GTwitter(Engine& engine, const GDataPtr& params) : GObject(engine, onlyIdOf(params)) {}
    const ClassInfo& classInfo() const override { return kClass; }

private:
    static GDataPtr onlyIdOf(const GDataPtr& params) {
        auto element = std::make_shared<GData>("obj");
        element->setValueInt("id", params ? params->getInt("id", kNoId) : kNoId);
        return element;
    }
};

} // namespace tessarine::viewer::social
