#include "project/model/ValueCodec.h"

#include <QStringList>
#include <QVector>

#include <algorithm>
#include <bit>
#include <cmath>
#include <limits>

namespace tessarine::level {

QString floatToText(float value) {
    return QString::number(value);
}

int truncateToInt(double value) {
    using Limits = std::numeric_limits<int>;
    return std::isnan(value) ? 0 : static_cast<int>(std::clamp<double>(value, Limits::min(), Limits::max()));
}

QList<int> idListFromText(const QString& text) {
    QList<int> ids;
    for (const QStringRef& part : text.splitRef(',', Qt::SkipEmptyParts))
        ids.append(part.toInt());
    return ids;
}

QString intListToString(const QList<int>& numbers) {
    QStringList parts;
    for (int number : numbers)
        parts.append(QString::number(number));
    return parts.join(',');
}

int nextPowerOfTwo(int n) {
    constexpr int kLargest = 1 << 30;
    return n == 0 ? 0 : static_cast<int>(std::bit_ceil(static_cast<unsigned>(std::clamp(n, 2, kLargest))));
}

} // namespace tessarine::level
