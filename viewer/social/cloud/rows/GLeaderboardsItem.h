#pragma once

#include "viewer/widgets/table/lists/RowTemplate.h"

namespace tessarine::viewer::social {

/// A row of the cloud's leaderboard. That of a friend who does not play yet has an invite button.
class GLeaderboardsItem : public RowTemplate {
public:
    static constexpr ClassInfo kClass{"GLeaderboardsItem", "leaderboardsitem", TypeCode{103}};

    using RowTemplate::RowTemplate;
    const ClassInfo& classInfo() const override { return kClass; }

protected:
    void fill(int row) override;
    std::vector<std::string_view> rowButtons() const override { return {"invite", "info"}; }
};

} // namespace tessarine::viewer::social
