#pragma once

#include "viewer/widgets/table/lists/GTableList.h"

namespace tessarine::viewer::social {

/// Lists the players of this device with a value of their options, ranked by it when "sort" is 1, and shows where the
/// current player stands.
class GLocalTopList : public GTableList {
public:
    static constexpr ClassInfo kClass{"GLocalTopList", "localtoplist", TypeCode{34}};

    using GTableList::GTableList;
    const ClassInfo& classInfo() const override { return kClass; }
    void start() override;
};

} // namespace tessarine::viewer::social
