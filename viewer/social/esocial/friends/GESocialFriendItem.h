#pragma once

#include "viewer/widgets/table/lists/RowTemplate.h"

namespace tessarine::viewer::social {

/// A friend in any of the social layer's tables.
class GESocialFriendItem : public RowTemplate {
public:
    static constexpr ClassInfo kClass{"GESocialFriendItem", "esocialfrienditem", TypeCode{81}};

    using RowTemplate::RowTemplate;
    const ClassInfo& classInfo() const override { return kClass; }

protected:
    void fill(int row) override;
};

} // namespace tessarine::viewer::social
