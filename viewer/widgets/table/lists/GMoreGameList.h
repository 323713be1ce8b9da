#pragma once

#include "viewer/widgets/table/lists/GTableList.h"

namespace tessarine::viewer {

/// The list of the publisher's other games. The desktop fetches no banners, so it stays empty.
class GMoreGameList : public GTableList {
public:
    static constexpr ClassInfo kClass{"GMoreGameList", "moregameslist", kType};

    using GTableList::GTableList;
    const ClassInfo& classInfo() const override { return kClass; }
};

} // namespace tessarine::viewer
