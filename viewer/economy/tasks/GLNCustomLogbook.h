#pragma once

#include "viewer/core/GObject.h"

#include <map>

namespace tessarine::viewer {

class GTable;

/// A logbook for tasks whose names are years: twenty centuries of ten decades each, and the years of one decade.
class GLNCustomLogbook : public GObject {
public:
    static constexpr ClassInfo kClass{"GLNCustomLogbook", "lncustomlogbook", TypeCode{95}};
    enum class State { Idle, Refresh, Decade };

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    void getResources(ResourceLists& lists) override;

protected:
    void readParams() override;
    void enterState(int code) override;

private:
    [[nodiscard]] bool isCompleted(int year) const;
    void showCenturies();
    void showTouchedDecade();
    void addYear(GTable& table, int year);

    /// The id of the last task that has each year as its name.
    std::map<int, int> m_taskOfYear;
};

} // namespace tessarine::viewer
