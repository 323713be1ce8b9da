/*
 * Shows log lines in a table on the current screen. A listener collects the lines, cut into
 * pieces, in m_newLines, and update() moves them into the table once per call. History uses the
 * same path: the old log is replayed through the listener into a larger table, and listening then
 * stays off until the pause is lifted.
 */
#include "viewer/app/debug/DebugLog.h"

#include "viewer/app/debug/DebugWidgets.h"
#include "viewer/base/Log.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

constexpr std::size_t kRowLength = 64;
constexpr int kLiveRows = 1000;
constexpr int kLiveSpeed = 600;
constexpr int kHistoryRows = 100'000;
constexpr int kHistorySpeed = 20'000;
constexpr GVec2f kCorner{40, 40};

} // namespace

DebugLog::~DebugLog() {
    listen(false);
}

void DebugLog::listen(bool on) {
    // Touches the listener only on a change. The destructor depends on this call, since the
    // listener holds this object's address.
    if (std::exchange(m_listening, on) != on)
        setLogListener(on ? LogListener([this](std::string_view text) { addLogLine(text); }) : nullptr);
}

void DebugLog::addLogLine(std::string_view text) {
    std::vector<std::string>& pieces = m_newLines.emplace_back();
    std::u32string line = decodeUtf8(trimmed(text));
    std::ranges::replace_if(
        line, [](char32_t character) { return character < U' '; }, U' ');
    // Cut by characters before encoding, so no UTF-8 sequence is split. 150 characters give pieces
    // of 64, 64 and 22; a blank line gives none.
    for (std::size_t start = 0; start < line.size(); start += kRowLength)
        pieces.push_back(encodeUtf8(line.substr(start, kRowLength)));
}

void DebugLog::update(GObject& screen) {
    if (!m_switches.logShown) {
        listen(false);
        m_newLines.clear();
        m_switches.logPaused = m_switches.historyShown = m_holdsHistory = false;
        if (m_table)
            m_table->destroy();
        return;
    }
    // History is filled once, when switched on or when its table has gone. Switching it off keeps
    // the table.
    if (m_switches.historyShown && (!m_holdsHistory || !m_table))
        showHistory(screen);
    else if (!m_table)
        createTable(screen, kLiveRows, kLiveSpeed);
    m_holdsHistory = m_switches.historyShown;
    listen(!m_switches.logPaused);
    showNewLines();
    m_table->layout().style.color = m_switches.panelColor();
    keepOnTop(*m_table, screen);
}

void DebugLog::createTable(GObject& screen, int rows, int speed) {
    if (m_table)
        m_table->destroy();
    m_table = &addDebugTable(screen, screen, kCorner, formatText(R"(vel="%d")", speed));
    m_table->createTable(1, rows, 1, visibleRowsOf(*m_table));
}

void DebugLog::showHistory(GObject& screen) {
    createTable(screen, kHistoryRows, kHistorySpeed);
    // Without the pause, update() would listen again right after this.
    m_switches.logPaused = true;
    m_newLines.clear();
    listen(true);
    replayLog();
    listen(false);
    // Lines run from newest to oldest, but the pieces of each line stay in reading order.
    for (auto line = m_newLines.rbegin(); line != m_newLines.rend(); ++line) {
        for (const std::string& piece : *line)
            m_table->addTextCell(piece);
    }
    m_newLines.clear();
    m_table->state(GTable::State::Last);
}

void DebugLog::showNewLines() {
    // The list is taken out first, so a line logged while the table changes lands in a new list
    // and not in the one being walked.
    for (const std::vector<std::string>& pieces : std::exchange(m_newLines, {})) {
        for (int row = 0; const std::string& piece : pieces) {
            m_table->delCellAt(0, m_table->grid().rows() - 1);
            m_table->setTextCell(row++, 0, piece);
        }
    }
}

} // namespace tessarine::viewer
