#pragma once

#include <QString>

namespace tessarine {

/// The name to try when `name` is taken: "pic" gives "pic_1", and "pic_7" gives "pic_8".
[[nodiscard]] inline QString nextNumberedName(const QString& name) {
    if (name.endsWith('_'))
        return name + '1';
    const int start = name.lastIndexOf('_') + 1;
    bool numbered = false;
    const qint64 number = name.midRef(start).toInt(&numbered);
    return start > 0 && numbered ? name.left(start) + QString::number(number + 1) : name + "_1";
}

} // namespace tessarine
