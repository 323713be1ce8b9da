/*
 * Turns window sizes into lines of text and back, and loads and saves the list of such lines. The
 * list is handled as plain lines; fromText takes a single one apart when a caller needs its size.
 */
#include "project/settings/ScreenSettings.h"

#include "common/environment/Folders.h"
#include "common/files/qt/QtFiles.h"

#include <QFileInfo>
#include <QRegularExpression>

namespace tessarine::level {

namespace {

QString listFile() {
    return systemDir() + "scripts/set.viewer";
}

} // namespace

QString ScreenSetting::toText() const {
    const float ratio = static_cast<float>(size.width()) / static_cast<float>(size.height());
    return QString("%1x%2 %3 ratio:%4")
        .arg(QString::number(size.width()), QString::number(size.height()), orientation, QString::number(ratio));
}

std::optional<ScreenSetting> ScreenSetting::fromText(const QString& text) {
    // Anchored at the start only, so the ratio is ignored and a line without it passes too. Minus
    // signs are accepted.
    static const QRegularExpression pattern(R"(^(-?\d+)x(-?\d+) (\S*))");
    const QRegularExpressionMatch match = pattern.match(text);
    if (!match.hasMatch())
        return std::nullopt;
    return ScreenSetting{{match.captured(1).toInt(), match.captured(2).toInt()}, match.captured(3)};
}

QStringList loadScreenSettings() {
    // A file that is readable but empty gives an empty list, not the sizes below.
    if (const Result<QByteArray> file = readFile(listFile()))
        return QString::fromUtf8(*file).remove('\r').split('\n', Qt::SkipEmptyParts);
    return {"1024x768 Landscape ratio:1.33", "768x1024 Portrait ratio:0.75",   "960x640 Landscape ratio:1.5",
            "640x960 Portrait ratio:0.66",   "1136x640 Landscape ratio:1.775", "640x1136 Portrait ratio:0.563"};
}

Status saveScreenSettings(const QStringList& lines) {
    // A missing file counts as success, as a default Status does.
    return QFileInfo::exists(listFile()) ? writeFile(listFile(), lines.join('\n').toUtf8()) : Status();
}

} // namespace tessarine::level
