#pragma once

#include "viewer/core/GObject.h"

namespace tessarine::viewer {

/// Turns the products that the store has sold into the economy's currencies.
class GWallet : public GObject {
public:
    static constexpr ClassInfo kClass{"GWallet", "wallet", TypeCode{112}};

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }

    /// Tells whether the product was credited. One that lasts is bought for good.
    bool processInApp(const std::string& productId, bool lasts);
    /// Whether one that lasts was credited to who plays now, on any of his devices.
    [[nodiscard]] bool hasCredited(const std::string& productId);

private:
    void readParams() override;
};

} // namespace tessarine::viewer
