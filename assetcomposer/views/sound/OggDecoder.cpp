/*
 * Turns an Ogg Vorbis file into 16-bit PCM held in memory. loadOgg reads the whole file into a
 * buffer, lets vorbisfile reach it through the read, seek and tell callbacks, asks for the length
 * and format, and decodes the samples if they are wanted. Sound with more than two channels is
 * then mixed down, so the result has at most two.
 */
#include "assetcomposer/views/sound/OggDecoder.h"

#include "common/files/qt/QtFiles.h"
#include "common/formats/StereoMix.h"

#include <QBuffer>
#include <QDebug>

#define OV_EXCLUDE_STATIC_CALLBACKS
#include <vorbis/vorbisfile.h>

#include <array>

namespace tessarine::assets {

namespace {

constexpr int kChunkBytes = 4096;
constexpr int kLittleEndian = 0;
constexpr int kBytesPerSample = 2;
constexpr int kSigned = 1;
constexpr int kWholeStream = -1;
/// Well over an hour of stereo sound, and within what a byte array can hold.
constexpr int kMostSampleBytes = 1'000'000'000;

std::size_t oggMemoryRead(void* destination, std::size_t itemSize, std::size_t itemCount, void* source) {
    const qint64 read =
        static_cast<QBuffer*>(source)->read(static_cast<char*>(destination), static_cast<qint64>(itemSize * itemCount));
    // Like fread, this counts items and not bytes; the end of the data and a failed read both give
    // 0.
    return read > 0 ? static_cast<std::size_t>(read) / itemSize : 0;
}

int oggMemorySeek(void* source, ogg_int64_t offset, int whence) {
    QBuffer& buffer = *static_cast<QBuffer*>(source);
    // The offset counts from the start, the present position or the end: -100 from the end of
    // 5,000 bytes gives 4,900. A target outside the buffer is refused with -1 and leaves the
    // position as it was.
    const qint64 target = offset + (whence == SEEK_CUR ? buffer.pos() : whence == SEEK_END ? buffer.size() : 0);
    return target >= 0 && target <= buffer.size() && buffer.seek(target) ? 0 : -1;
}

long oggMemoryTell(void* source) {
    return static_cast<long>(static_cast<QBuffer*>(source)->pos());
}

QByteArray decodeSamples(OggVorbis_File& stream) {
    QByteArray pcm;
    std::array<char, kChunkBytes> chunk{};
    while (pcm.size() < kMostSampleBytes) {
        const long count =
            ov_read(&stream, chunk.data(), kChunkBytes, kLittleEndian, kBytesPerSample, kSigned, nullptr);
        // Zero is the end of the stream and a negative count an error; either way the samples
        // decoded so far are kept. Reaching the size limit, in contrast, gives up the whole sound.
        if (count <= 0) {
            qInfo("TSoundPropertiesWidget::loadOgg -- %s", count == 0 ? "eof" : "Error reading buffer");
            return pcm;
        }
        pcm.append(chunk.data(), static_cast<int>(count));
    }
    qInfo("TSoundPropertiesWidget::loadOgg -- Not enough memory!");
    return {};
}

/// Few machines have more than two speakers.
QByteArray mixedToStereo(const QByteArray& pcm, int channels) {
    const StereoMix mix(channels, StereoMix::Order::Vorbis);
    const auto* samples = reinterpret_cast<const qint16*>(pcm.constData());
    // Counts sample frames, one sample for each channel: 24,000 bytes in six channels are 2,000
    // frames and become 8,000 bytes of stereo.
    const int count = pcm.size() / (kBytesPerSample * channels);
    QByteArray stereo(count * 2 * kBytesPerSample, Qt::Uninitialized);
    auto* target = reinterpret_cast<qint16*>(stereo.data());
    for (int i = 0; i < count; ++i, samples += channels) {
        for (const float side : mix(samples))
            *target++ = static_cast<qint16>(side);
    }
    return stereo;
}

} // namespace

OggSound loadOgg(const QString& path, OggParts parts) {
    QByteArray bytes = readFile(path).valueOr({});
    if (bytes.isEmpty()) {
        qInfo("TSoundPropertiesWidget::loadOgg -- datasource is empty or null!");
        return {};
    }
    QBuffer source(&bytes);
    source.open(QIODevice::ReadOnly);
    OggVorbis_File stream;
    // There is no close callback, because the buffer is a local of this function and not
    // vorbisfile's to release.
    const ov_callbacks callbacks{oggMemoryRead, oggMemorySeek, nullptr, oggMemoryTell};
    if (const int code = ov_open_callbacks(&source, &stream, nullptr, 0, callbacks); code < 0) {
        qInfo() << "TSoundPropertiesWidget::loadOgg -- [" << code << "] Input does not appear to be an Ogg bitstream";
        return {};
    }

    const vorbis_info& info = *ov_info(&stream, kWholeStream);
    // The values are copied out here, since info points into the stream and is gone after
    // ov_clear.
    OggSound sound{{}, ov_time_total(&stream, kWholeStream), static_cast<int>(info.rate), info.channels};
    if (parts == OggParts::HeaderAndSamples)
        sound.pcm = decodeSamples(stream);
    ov_clear(&stream);
    if (sound.channels > 2) {
        sound.pcm = mixedToStereo(sound.pcm, sound.channels);
        sound.channels = 2;
    }
    return sound;
}

} // namespace tessarine::assets
