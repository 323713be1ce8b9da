#pragma once

// The window sizes that the editor offers for a game, one a line in "scripts/set.viewer" of the system folder.

#include "common/files/Result.h"

#include <QSize>
#include <QStringList>

#include <optional>

namespace tessarine::level {

struct ScreenSetting {
    QSize size;
    /// "Landscape" or "Portrait".
    QString orientation;

    /// Such as "960x640 Landscape ratio:1.5".
    [[nodiscard]] QString toText() const;
    /// Nothing for a line that does not begin with a size and a word.
    [[nodiscard]] static std::optional<ScreenSetting> fromText(const QString& text);

    bool operator==(const ScreenSetting&) const = default;
};

/// The lines of the file; six usual sizes when it cannot be read.
[[nodiscard]] QStringList loadScreenSettings();
/// A file that is missing is not created.
Status saveScreenSettings(const QStringList& lines);

} // namespace tessarine::level
