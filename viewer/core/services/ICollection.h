#pragma once

#include "viewer/core/GObject.h"

namespace tessarine::viewer {

/// Keeps track of the hidden objects that are collected across games. They speak to it through `say`.
class ICollection : public GObject {
public:
    static constexpr TypeCode kType{27};
    /// The sender has been found.
    static constexpr Message kFound{1};
    /// The sender is one of this collection's collectables.
    static constexpr Message kRegister{3};

    using GObject::GObject;
    [[nodiscard]] virtual bool isCollected(int objectId) = 0;
};

} // namespace tessarine::viewer
