#pragma once

#include "viewer/widgets/table/lists/RowTemplate.h"

namespace tessarine::viewer::social {

/// A gift that the player can send, with how many they have and what sending costs.
class GESocialGiftItem : public RowTemplate {
public:
    static constexpr ClassInfo kClass{"GESocialGiftItem", "esocialgiftitem", TypeCode{85}};

    using RowTemplate::RowTemplate;
    const ClassInfo& classInfo() const override { return kClass; }

protected:
    void fill(int row) override;
};

} // namespace tessarine::viewer::social
