#pragma once

#include "viewer/core/GObject.h"

namespace tessarine::viewer {

/// Stands for a phone's built-in browser. The desktop has none, so it only holds its parameters and children.
class GWebView : public GObject {
public:
    static constexpr ClassInfo kClass{"GWebView", "webview", TypeCode{42}};

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }
};

} // namespace tessarine::viewer
