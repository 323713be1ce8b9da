#include "levelcomposer/analysis/AnalyserLog.h"

#include "common/files/qt/QtFiles.h"

#include <QHash>

#include <memory_resource>
#include <unordered_map>
#include <utility>
#include <vector>

namespace tessarine::level {
namespace {

const QString kFlagsMarker = QStringLiteral("Flags: ");
const QString kFiller = QStringLiteral(" ");

/// Finds lines of a list without walking it, for a caller that moves down the list.
class LineIndex {
public:
    explicit LineIndex(const QStringList& lines) : m_nextAlike(lines.size()) {
        m_firstRows.reserve(lines.size());
        for (int row = lines.size() - 1; row >= 0; --row) {
            int& first = m_firstRows.try_emplace(lines[row], -1).first->second;
            m_nextAlike[row] = std::exchange(first, row);
        }
    }

    /// The first row at or after `from` that holds the line; else -1. `from` never goes back.
    [[nodiscard]] int find(const QString& line, int from) {
        const auto first = m_firstRows.find(line);
        if (first == m_firstRows.end())
            return -1;
        int& row = first->second;
        while (row >= 0 && row < from)
            row = m_nextAlike[row];
        return row;
    }

private:
    struct Hash {
        std::size_t operator()(QStringView line) const { return qHash(line); }
    };

    std::pmr::monotonic_buffer_resource m_memory;
    std::pmr::unordered_map<QStringView, int, Hash> m_firstRows{&m_memory};
    /// For each row the next one with the same line, or -1.
    std::vector<int> m_nextAlike;
};

} // namespace

std::optional<AnalyserLog> AnalyserLog::read(const QString& path) {
    const QString text = QString::fromUtf8(readFile(path).valueOr({})).replace("\r\n", "\n");
    if (text.isEmpty())
        return std::nullopt;
    AnalyserLog log{.lines = text.split('\n')};
    if (text.endsWith('\n'))
        log.lines.removeLast();
    if (log.lines.first().contains(kFlagsMarker))
        log.flags = log.lines.takeFirst().remove(kFlagsMarker);
    return log;
}

Status AnalyserLog::write(const QString& path) const {
    QString text = kFlagsMarker + flags + '\n';
    for (const QString& line : lines)
        text += line + '\n';
    return writeFile(path, text.toUtf8());
}

AlignedLines alignWithLog(const QStringList& current, const QStringList& log) {
    LineIndex inCurrent(current);
    LineIndex inLog(log);
    AlignedLines aligned;
    int next = 0;
    const auto placeLogLine = [&] {
        aligned.current << kFiller;
        aligned.log << log[next++];
    };

    for (int row = 0; row < current.size(); ++row) {
        const int match = inLog.find(current[row], next);
        while (next < match)
            placeLogLine();
        aligned.current << current[row];
        aligned.log << (match >= 0 ? log[next++] : kFiller);
        while (match < 0 && next < log.size() && inCurrent.find(log[next], row + 1) < 0)
            placeLogLine();
    }
    while (next < log.size())
        placeLogLine();
    return aligned;
}

QStringList splitAtLineFeeds(const QStringList& lines) {
    return lines.isEmpty() ? lines : lines.join('\n').split('\n');
}

} // namespace tessarine::level
