#pragma once

#include "viewer/widgets/table/lists/RowTemplate.h"

namespace tessarine::viewer::social {

/// A gift that waits to be taken, with the picture of its sender.
class GGiftReceiveItem : public RowTemplate {
public:
    static constexpr ClassInfo kClass{"GGiftReceiveItem", "giftreceiveitem", TypeCode{104}};

    using RowTemplate::RowTemplate;
    const ClassInfo& classInfo() const override { return kClass; }

protected:
    void fill(int row) override;
    std::vector<std::string_view> rowButtons() const override { return {"button"}; }
};

} // namespace tessarine::viewer::social
