#pragma once

#include "viewer/economy/tasks/rules/Task.h"
#include "viewer/widgets/table/lists/RowTemplate.h"

namespace tessarine::viewer {

namespace economy {
class Tasks;
} // namespace economy

/// A row of a task window's table: one goal of that task, with the buttons that lead to it.
class GETaskItem : public RowTemplate {
public:
    static constexpr ClassInfo kClass{"GETaskItem", "etaskitem", TypeCode{58}};
    enum class State { Idle, Buy, SetFilter };

    using RowTemplate::RowTemplate;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;
    bool mouseDn(const PointerEvent& event) override;
    bool mouseUp(const PointerEvent& event) override;
    bool tap(const PointerEvent& event) override;

protected:
    void enterState(int code) override;
    void fill(int row) override;
    std::vector<std::string_view> rowButtons() const override { return {"buy", "find", "coll", "inv", "shop"}; }
    float rowAlpha() const override { return 1; }

private:
    /// Null without an organizer.
    [[nodiscard]] economy::Tasks* tasks() const;
    /// That of the table.
    [[nodiscard]] economy::TaskPtr task() const;
    /// Another task's table may have been drawn last.
    void goToPressedTable();
    void showCount(std::optional<std::pair<int, int>> count);
    void showPrice(const economy::Goal& goal);
    /// The player has what it asks for, and can have only one of that.
    [[nodiscard]] bool isEnough(const economy::Goal& goal) const;
    void buy(const economy::Goal& goal);
};

} // namespace tessarine::viewer
