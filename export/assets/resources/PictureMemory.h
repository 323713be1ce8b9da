#pragma once

// A few kilobytes can stand for a picture of gigabytes.

#include <QSize>

namespace tessarine::exporting {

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
