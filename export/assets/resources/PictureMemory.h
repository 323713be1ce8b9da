#pragma once

// A few kilobytes can stand for a picture of gigabytes.

#include "common/files/Result.h"

#include <QSize>
#include <QString>

namespace tessarine::exporting {

/// Names the picture when it has more pixels than a game can show.
Status checkPictureSize(const QString& path, QSize size);

/// While it lives, its picture counts in what all cores may hold at once. Making it waits until there is room.
class PictureMemory {
public:
    explicit PictureMemory(QSize size);
    ~PictureMemory();
    Q_DISABLE_COPY_MOVE(PictureMemory)

private:
    int m_megabytes;
};

} // namespace tessarine::exporting
