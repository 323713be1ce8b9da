#pragma once

#include "viewer/core/ClassInfo.h"

#include <span>

namespace tessarine::viewer {

class GObject;

/// An object that can be told messages which carry numbers, beside those of `GObject::say`.
class IDataListener {
public:
    virtual ~IDataListener() = default;
    virtual void sayData(GObject* from, Message message, std::span<const float> data) = 0;
};

} // namespace tessarine::viewer
