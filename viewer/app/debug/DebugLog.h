#pragma once

#include "viewer/app/debug/DebugSwitches.h"
#include "viewer/widgets/table/GTable.h"

namespace tessarine::viewer {

/// The log as a table over the current screen, with the newest line at the top.
class DebugLog {
public:
    explicit DebugLog(DebugSwitches& switches) : m_switches(switches) {}
    ~DebugLog();
    DebugLog(const DebugLog&) = delete;
    DebugLog& operator=(const DebugLog&) = delete;

    /// Follows the switches, and shows the lines that have come since the last time.
    void update(GObject& screen);

private:
    void listen(bool on);
    /// Only takes note: a line can come from anywhere, even from the table itself.
    void addLogLine(std::string_view text);
    void createTable(GObject& screen, int rows, int speed);
    void showHistory(GObject& screen);
    void showNewLines();

    DebugSwitches& m_switches;
    Handle<GTable> m_table;
    /// For each line, its pieces of one row.
    std::vector<std::vector<std::string>> m_newLines;
    bool m_listening = false;
    bool m_holdsHistory = false;
};

} // namespace tessarine::viewer
