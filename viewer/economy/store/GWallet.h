#pragma once

#include "viewer/core/GObject.h"

namespace tessarine::viewer {

/// Turns the products that the store has sold into the economy's currencies.
class GWallet : public GObject {
public:
    static constexpr ClassInfo kClass{"GWallet", "wallet", TypeCode{112}};

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }

    /// Tells whether the product was credited.
    bool processInApp(const std::string& productId);

private:
    void readParams() override;
};

} // namespace tessarine::viewer
