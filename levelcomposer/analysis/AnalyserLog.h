#pragma once

#include "common/files/Result.h"

#include <QStringList>

#include <optional>

namespace tessarine::level {

/// The lines of an analysis as they are kept in a file, with the flags that produced them.
struct AnalyserLog {
    QString flags;
    QStringList lines;

    /// Nothing for a file that is empty or cannot be read.
    [[nodiscard]] static std::optional<AnalyserLog> read(const QString& path);
    [[nodiscard]] Status write(const QString& path) const;
};

/// Two lists of one length: equal lines share a row, and any other faces a blank.
struct AlignedLines {
    QStringList current;
    QStringList log;
};

[[nodiscard]] AlignedLines alignWithLog(const QStringList& current, const QStringList& log);

/// The lines as a log gives them back: one that holds line feeds becomes several.
[[nodiscard]] QStringList splitAtLineFeeds(const QStringList& lines);

} // namespace tessarine::level
