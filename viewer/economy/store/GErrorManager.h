#pragma once

#include "viewer/core/services/IErrorManager.h"

namespace tessarine::viewer {

/// Shows a text and switches an object for each error that the designer has mapped.
class GErrorManager : public GObject, public IErrorManager {
public:
    static constexpr ClassInfo kClass{"GErrorManager", "errormanager", TypeCode{113}};

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }

    void onLoaded() override { engine().singletons.errorManager = this; }
    bool showError(const GObject& source, int code) override;
};

} // namespace tessarine::viewer
