#pragma once

#include "common/environment/Prompts.h"

#include <QSize>

namespace tessarine::level {

/// Reads the frame size of a Theora video from the first pages of its file.
class OgvHeaderReader {
public:
    explicit OgvHeaderReader(const QString& path);

    /// False for a file that cannot be read, is cut off or holds no video.
    [[nodiscard]] bool ok() const { return m_size.isValid(); }
    /// The coded size, in multiples of 16.
    [[nodiscard]] QSize size() const { return m_size; }

private:
    QSize m_size;
};

/// Invalid for anything but a readable ".ogv" file; a missing or broken one is reported.
[[nodiscard]] QSize getVideoSize(const QString& path, Prompts& prompts);

} // namespace tessarine::level
