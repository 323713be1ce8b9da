/*
 * Turns the stored hexadecimal text of a colour into a QColor and back, and paints the small
 * swatch that previews one.
 */
#include "levelcomposer/properties/browser/ColorText.h"

#include <QPainter>

namespace tessarine::level {

QColor colorFromText(const QString& text, bool withAlpha) {
    constexpr int kRgbDigits = 6;
    const QString digits = text.startsWith('#') ? text.mid(1) : text;
    bool ok = false;
    const QRgb rgba = digits.toUInt(&ok, 16);
    if (!ok)
        return {};
    // With alpha, 80FF0000 is a half transparent red. Six digits go through fromRgb, which sets
    // the alpha to 255; fromRgba would read FF0000 as fully transparent.
    return withAlpha && digits.size() > kRgbDigits ? QColor::fromRgba(rgba) : QColor::fromRgb(rgba);
}

QString colorToText(const QColor& color, bool withAlpha) {
    return color.name(withAlpha ? QColor::HexArgb : QColor::HexRgb).mid(1).toUpper();
}

QIcon colorSwatch(const QColor& color) {
    constexpr int kSize = 16;
    constexpr int kHalf = kSize / 2;
    QPixmap swatch(kSize, kSize);
    swatch.fill(Qt::white);
    QPainter painter(&swatch);
    painter.fillRect(0, 0, kHalf, kHalf, Qt::lightGray);
    painter.fillRect(kHalf, kHalf, kHalf, kHalf, Qt::lightGray);
    painter.setPen(Qt::darkGray);
    painter.setBrush(color);
    painter.drawRect(0, 0, kSize - 1, kSize - 1);
    painter.end();

    QIcon sample(swatch);
    // Given for the selected state too, else the style would tint the sample in a highlighted row.
    sample.addPixmap(swatch, QIcon::Selected);
    return sample;
}

} // namespace tessarine::level
