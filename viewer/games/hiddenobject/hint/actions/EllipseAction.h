#pragma once

#include "viewer/games/hiddenobject/hint/GAction.h"
#include "viewer/games/hiddenobject/rules/EllipsePath.h"

namespace tessarine::viewer::hidden {

/// Leads the hint's object once around a hidden one.
class EllipseAction final : public GAction {
public:
    EllipseAction(GHiddenHint& hint, const GData& element);

    Progress begin(const HintContext& context) override;
    bool timer(float dt) override;

private:
    void place() const;

    EllipsePath::Speeds m_speeds;
    std::optional<GVec2f> m_start;
    EllipsePath m_path;
    Handle<GObject> m_display;
    /// The parent of the hidden object, in whose coordinates the path lies.
    Handle<GObject> m_space;
};

} // namespace tessarine::viewer::hidden
