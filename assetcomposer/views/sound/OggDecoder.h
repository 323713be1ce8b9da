#pragma once

#include <QByteArray>
#include <QString>

namespace tessarine::assets {

struct OggSound {
    /// Interleaved 16-bit little-endian samples.
    QByteArray pcm;
    double seconds = 0;
    int sampleRate = 0;
    int channels = 0;
};

enum class OggParts { Header, HeaderAndSamples };

/// Empty for a file that is no Ogg Vorbis; of a damaged one, what could be decoded.
[[nodiscard]] OggSound loadOgg(const QString& path, OggParts parts);

} // namespace tessarine::assets
