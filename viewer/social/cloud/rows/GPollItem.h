#pragma once

#include "viewer/widgets/table/lists/RowTemplate.h"

namespace tessarine::viewer::social {

/// An answer of the cloud's current poll, or of the previous one in the table that the cloud names for that.
class GPollItem : public RowTemplate {
public:
    static constexpr ClassInfo kClass{"GPollItem", "pollitem", TypeCode{105}};

    using RowTemplate::RowTemplate;
    const ClassInfo& classInfo() const override { return kClass; }
    void getResources(ResourceLists& lists) override;

protected:
    void fill(int row) override;
    std::vector<std::string_view> rowButtons() const override { return {"btn_yes", "btn_no"}; }
};

} // namespace tessarine::viewer::social
