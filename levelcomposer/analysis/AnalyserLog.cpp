/*
 * Keeps an analysis as a text file, with one line of flags and then the report, and lines a new
 * report up with an old one. The alignment finds the next equal line of either list through a
 * LineIndex. splitAtLineFeeds gives fresh lines the shape in which read returns them, so that
 * equal reports compare as equal.
 */
#include "levelcomposer/analysis/AnalyserLog.h"

#include "common/files/qt/OldText.h"
#include "common/files/qt/QtFiles.h"

#include <QHash>

#include <algorithm>
#include <vector>

namespace tessarine::level {
namespace {

const QString kFlagsMarker = QStringLiteral("Flags: ");
const QString kFiller = QStringLiteral(" ");

/// Finds lines of a list without walking it.
class LineIndex {
public:
    explicit LineIndex(const QStringList& lines) {
        for (int row = 0; row < lines.size(); ++row)
            m_rows[lines[row]].push_back(row);
    }

    /// The first row at or after `from` that holds the line; else -1.
    [[nodiscard]] int find(const QString& line, int from) const {
        const auto rows = m_rows.find(line);
        if (rows == m_rows.end())
            return -1;
        // The rows were added in ascending order, which the binary search needs.
        const auto row = std::ranges::lower_bound(*rows, from);
        return row == rows->end() ? -1 : *row;
    }

private:
    QHash<QString, std::vector<int>> m_rows;
};

} // namespace

std::optional<AnalyserLog> AnalyserLog::read(const QString& path) {
    const QString text = oldText(readFile(path).valueOr({})).replace("\r\n", "\n");
    if (text.isEmpty())
        return std::nullopt;
    // "a\nb\n" splits into a, b and an empty piece; that piece only marks the end of b and is
    // removed below.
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
    const LineIndex inCurrent(current);
    const LineIndex inLog(log);
    AlignedLines aligned;
    int next = 0;
    const auto placeLogLine = [&] {
        aligned.current << kFiller;
        aligned.log << log[next++];
    };

    // With a, b, c against a log of a, x, c: a shares a row, b faces a blank, x is placed at once
    // because it does not occur further down, and c shares a row again.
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
    // An empty list is kept as it is, since joining and splitting it would give one empty line.
    return lines.isEmpty() ? lines : lines.join('\n').split('\n');
}

} // namespace tessarine::level
