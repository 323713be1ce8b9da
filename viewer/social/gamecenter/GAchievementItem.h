#pragma once

#include "viewer/widgets/table/lists/RowTemplate.h"

namespace tessarine::viewer::social {

/// A row of the game service object's table of achievements. It is pale until its achievement is earned.
class GAchievementItem : public RowTemplate {
public:
    static constexpr ClassInfo kClass{"GAchievementItem", "achievementitem", TypeCode{99}};

    using RowTemplate::RowTemplate;
    const ClassInfo& classInfo() const override { return kClass; }
    void getResources(ResourceLists& lists) override;

protected:
    void fill(int row) override;
    float rowAlpha() const override;

private:
    bool m_earned = true;
};

} // namespace tessarine::viewer::social
