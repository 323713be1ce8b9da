/*
 * Reads one track of a media file through FFmpeg. open() creates the object and has connect() set
 * up the file, the decoder and the stream number, on which the other methods rely. feed() puts
 * packets into the decoder and readAhead() takes frames out, so that m_next is one frame ahead of
 * m_current. For pictures, copyPicture() converts m_current to RGBA and turns it as the file asks;
 * for sound, readSound() drains the track and resamples each m_next into a WAV file in memory.
 */
#include "viewer/media/video/general/MediaTrack.h"

#include "common/files/LinkGuard.h"
#include "common/files/Paths.h"
#include "common/files/ResolvedPath.h"
#include "common/formats/LittleEndian.h"
#include "common/formats/PictureLimits.h"
#include "viewer/base/Math.h"
#include "viewer/media/video/general/AvLibraries.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>
#include <vector>

namespace tessarine::viewer {
namespace {

constexpr double kUsualFrameDuration = 40;
constexpr int kChannels = 2;
constexpr int kBytesPerSoundFrame = kChannels * sizeof(std::int16_t);
/// More than three hours, and well within what the sizes of a WAV file can say.
constexpr std::size_t kMostSoundBytes = std::size_t{1} << 31;

/// A second's part by which sound may be off its time stamp, which some files round.
constexpr int kSoundSteps = 100;
constexpr double kUnitsPerMillisecond = AV_TIME_BASE / kMillisecondsPerSecond;

constexpr std::size_t kWavHeaderBytes = 44;

void writeWavHeader(std::string& file, int sampleRate) {
    using namespace std::string_view_literals;
    // PCM, two channels of 16 bits. The dots are filled in below.
    constexpr std::string_view kHeader = "RIFF....WAVEfmt \x10\0\0\0\1\0\2\0........\4\0\x10\0data...."sv;
    static_assert(kHeader.size() == kWavHeaderBytes);
    // In the order of the gaps in the header: the size after the first 8 bytes, the sample rate,
    // the bytes per second and the size of the samples. `file` must already hold room for the
    // header.
    const std::size_t numbers[]{file.size() - 8, static_cast<std::size_t>(sampleRate),
                                static_cast<std::size_t>(sampleRate) * kBytesPerSoundFrame,
                                file.size() - kWavHeaderBytes};
    std::ranges::copy(kHeader, file.begin());
    std::size_t at = 0;
    // The search runs over the constant header, not over the file, so a number that contains the
    // byte of a dot does no harm. The numbers land at 4, 24, 28 and 40.
    for (const std::size_t number : numbers) {
        at = kHeader.find('.', at);
        writeLittleEndian32(file, at, static_cast<std::uint32_t>(number));
        at += sizeof(std::uint32_t);
    }
}

} // namespace

MediaTrack::MediaTrack(const AvLibraries& av)
    : m_av(av), m_packet(av.av_packet_alloc()), m_current(av.av_frame_alloc()), m_next(av.av_frame_alloc()) {}

// A track whose connect() failed comes here too; these functions accept the pointers that are
// still null.
MediaTrack::~MediaTrack() {
    m_av.sws_freeContext(m_scaler);
    m_av.av_frame_free(&m_next);
    m_av.av_frame_free(&m_current);
    m_av.av_packet_free(&m_packet);
    m_av.avcodec_free_context(&m_codec);
    m_av.avformat_close_input(&m_format);
}

Result<std::unique_ptr<MediaTrack>> MediaTrack::open(const std::string& path, Kind kind, double from) {
    const AvLibraries* av = AvLibraries::get();
    if (!av)
        return Failure{"the FFmpeg libraries are not installed"};
    std::unique_ptr<MediaTrack> track(new MediaTrack(*av));
    if (const Status connected = track->connect(path, kind, from); !connected)
        return Failure{connected.reason()};
    return track;
}

Status MediaTrack::connect(const std::string& path, Kind kind, double from) {
    const Result<std::filesystem::path> real = pathToOpen("read", pathFromUtf8(path));
    if (!real)
        return real.failure();
    std::error_code error;
    const OpenFile file = openResolved(*real, error);
    if (!file)
        return Failure{errorText(error)};
    // Neither the name nor a play list inside the file may lead to another file or to the network.
    AVDictionary* options = nullptr;
    m_av.av_dict_set(&options, "protocol_whitelist", "file", 0);
    m_av.av_dict_set(&options, "format_whitelist", "mov,asf,ogg,avi,matroska,flv,mpeg,mpegts,mp3,wav", 0);
    const std::string name = "file:" + pathToUtf8(nameWhileOpen(file.get(), *real));
    // FFmpeg takes out the options that it uses, and the rest must be freed whether or not the
    // file opened. After a failure m_format is null, so findStreams() must not run.
    const int opened = m_av.avformat_open_input(&m_format, name.c_str(), nullptr, &options);
    m_av.av_dict_free(&options);
    if (opened < 0 || !findStreams())
        return Failure{"the file cannot be read as a video"};

    const AVCodec* decoder = nullptr;
    const AVMediaType type = kind == Kind::Pictures ? AVMEDIA_TYPE_VIDEO : AVMEDIA_TYPE_AUDIO;
    // Because the decoder is asked for as well, the result is also negative when the track exists
    // but FFmpeg has no decoder for it.
    m_stream = m_av.av_find_best_stream(m_format, type, -1, -1, &decoder, 0);
    if (m_stream < 0)
        return Failure{"the file has no track in a known format"};
    m_codec = m_av.avcodec_alloc_context3(decoder);
    // The pictures may grow in the middle of the file.
    m_codec->max_pixels = kMostPicturePixels;
    if (m_av.avcodec_parameters_to_context(m_codec, m_format->streams[m_stream]->codecpar) < 0 ||
        m_av.avcodec_open2(m_codec, decoder, nullptr) < 0)
        return Failure{"the decoder does not start"};
    if (kind == Kind::Pictures)
        readTurn();
    // Only pictures take room, once for each track, and m_room gives it back when the track is
    // destroyed.
    if (kind == Kind::Pictures && (std::min(width(), height()) < 1 || !m_room.take(width(), height())))
        return Failure{"the pictures have no usable size, or too many videos are open"};

    // Time stamps count from the file's own start. If that is 1,400,000 microseconds, m_origin is
    // 1400, and a start from 2000 ms seeks to 3,400,000. The seek may land earlier, so callers
    // pass over what comes before `from`.
    if (m_format->start_time != AV_NOPTS_VALUE)
        m_origin = static_cast<double>(m_format->start_time) / kUnitsPerMillisecond;
    // A file that cannot seek is decoded from its start.
    if (from > 0)
        m_av.av_seek_frame(m_format, -1, std::llround((m_origin + from) * kUnitsPerMillisecond), AVSEEK_FLAG_BACKWARD);
    return {};
}

bool MediaTrack::findStreams() {
    // Probing opens decoders of its own, which do not see the limit set on m_codec. FFmpeg wants
    // one dictionary for each stream known before the call, so the count is taken first.
    std::vector<AVDictionary*> options(m_format->nb_streams);
    for (AVDictionary*& each : options)
        m_av.av_dict_set(&each, "max_pixels", std::to_string(kMostPicturePixels).c_str(), 0);
    const bool found = m_av.avformat_find_stream_info(m_format, options.data()) >= 0;
    for (AVDictionary*& each : options)
        m_av.av_dict_free(&each);
    return found;
}

// Gives the size as shown, not as stored: with a quarter turn, 1920 by 1080 becomes 1080 wide.
int MediaTrack::width() const {
    const AVCodecParameters& stored = *m_format->streams[m_stream]->codecpar;
    return m_turn.swapsSides() ? stored.height : stored.width;
}

int MediaTrack::height() const {
    const AVCodecParameters& stored = *m_format->streams[m_stream]->codecpar;
    return m_turn.swapsSides() ? stored.width : stored.height;
}

void MediaTrack::readTurn() {
    const AVStream& stream = *m_format->streams[m_stream];
    for (int i = 0; i < stream.nb_side_data; ++i) {
        const AVPacketSideData& data = stream.side_data[i];
        constexpr std::size_t kMatrixBytes = 9 * sizeof(std::int32_t);
        if (data.type != AV_PKT_DATA_DISPLAYMATRIX || data.size < kMatrixBytes)
            continue;
        // The matrix has three numbers to a row in 16.16 fixed point, and parts 0, 1, 3 and 4 hold
        // the turn. Copying avoids reading numbers from bytes that may not be aligned.
        std::array<std::int32_t, 5> matrix{};
        std::memcpy(matrix.data(), data.data, sizeof matrix);
        constexpr double kOne = 65536;
        const auto step = [&](std::size_t part) { return static_cast<int>(std::lround(matrix[part] / kOne)); };
        // The parts 0, 65536, -65536 and 0 give {0, 1, -1, 0}: a step right leads down and a step
        // down leads left. A turn by 45 degrees rounds to {1, 1, -1, 1}, whose determinant is 2,
        // and is passed over, leaving m_turn as it was.
        const Turn turn{step(0), step(1), step(3), step(4)};
        // Any other than by quarters would not fill its rectangle.
        if (std::abs(turn.xToX * turn.yToY - turn.xToY * turn.yToX) == 1 && turn.xToX * turn.xToY == 0)
            m_turn = turn;
    }
}

// Measures m_current. A sound frame of 1024 samples at 48000 Hz lasts about 21.3 ms; a picture
// lasts as long as the average rate says, or the usual time if the file gives none.
double MediaTrack::frameDuration() const {
    if (m_current->sample_rate > 0)
        return double{kMillisecondsPerSecond} * m_current->nb_samples / m_current->sample_rate;
    const AVRational rate = m_format->streams[m_stream]->avg_frame_rate;
    return rate.num > 0 && rate.den > 0 ? kMillisecondsPerSecond / av_q2d(rate) : kUsualFrameDuration;
}

bool MediaTrack::feed() {
    int read = 0;
    do {
        m_av.av_packet_unref(m_packet);
        read = m_av.av_read_frame(m_format, m_packet);
    } while (read >= 0 && m_packet->stream_index != m_stream);
    // At the end of the file a null packet makes the decoder hand out the frames that it still
    // holds, after which it reports the end.
    if (read < 0 && read != AVERROR_EOF)
        return false;
    return m_av.avcodec_send_packet(m_codec, read >= 0 ? m_packet : nullptr) >= 0;
}

MediaTrack::Read MediaTrack::readAhead() {
    // The move comes before decoding, so the last frame becomes current even when the result is
    // End. One more call after that would leave m_current empty.
    m_av.av_frame_unref(m_current);
    m_av.av_frame_move_ref(m_current, m_next);
    int received = 0;
    // The decoder may need several packets before it gives a frame.
    while ((received = m_av.avcodec_receive_frame(m_codec, m_next)) == AVERROR(EAGAIN)) {
        if (!feed())
            return Read::Error;
    }
    // With a time base of 1/90000, a stamp of 180000 is 2000 ms, less the origin.
    if (received >= 0 && m_next->best_effort_timestamp != AV_NOPTS_VALUE) {
        const double unit = av_q2d(m_format->streams[m_stream]->time_base) * kMillisecondsPerSecond;
        m_nextTime = static_cast<double>(m_next->best_effort_timestamp) * unit - m_origin;
    } else {
        // Serves frames without a time stamp and also the end: after a last picture at 960 ms in a
        // clip of 25 frames a second, the next time is 1000.
        m_nextTime += frameDuration();
    }
    return received >= 0 ? Read::Frame : (received == AVERROR_EOF ? Read::End : Read::Error);
}

void MediaTrack::copyPicture(Bitmap& pixels) {
    // `pixels` has the shown size, so its sides are swapped back to get the stored one. The scaler
    // is made anew when the frames change their size or format.
    const int columns = m_turn.swapsSides() ? pixels.height : pixels.width;
    const int rows = m_turn.swapsSides() ? pixels.width : pixels.height;
    m_scaler = m_av.sws_getCachedContext(m_scaler, m_current->width, m_current->height,
                                         static_cast<AVPixelFormat>(m_current->format), columns, rows, AV_PIX_FMT_RGBA,
                                         SWS_BILINEAR, nullptr, nullptr, nullptr);
    // The scaler writes whole vectors, past the end of a row whose length is no multiple of theirs.
    AVFrame* converted = m_av.av_frame_alloc();
    if (m_scaler && m_av.sws_scale_frame(m_scaler, converted, m_current) >= 0) {
        // This is where the first stored pixel lands. With the turn {0, 1, -1, 0} and a shown
        // width of 1080, it goes to (1079, 0), and the stored pixel (5, 2) goes to (1077, 5).
        const int left = m_turn.xToX + m_turn.yToX < 0 ? pixels.width - 1 : 0;
        const int top = m_turn.xToY + m_turn.yToY < 0 ? pixels.height - 1 : 0;
        for (int y = 0; y < rows; ++y) {
            const std::uint8_t* row = converted->data[0] + std::ptrdiff_t{y} * converted->linesize[0];
            if (m_turn == Turn()) {
                std::copy_n(row, pixels.rowBytes(), pixels.pixel(0, y));
                continue;
            }
            for (int x = 0; x < columns; ++x)
                std::copy_n(
                    row + std::ptrdiff_t{x} * Bitmap::kRgba, Bitmap::kRgba,
                    pixels.pixel(left + m_turn.xToX * x + m_turn.yToX * y, top + m_turn.xToY * x + m_turn.yToY * y));
        }
    }
    m_av.av_frame_free(&converted);
}

MediaTrack::Sound MediaTrack::readSound(double from) {
    const int sampleRate = m_codec->sample_rate;
    // A damaged time stamp may lie far beyond.
    const double duration = static_cast<double>(m_format->duration) / kUnitsPerMillisecond;
    std::string file(kWavHeaderBytes, '\0');
    SwrContext* resampler = m_av.swr_alloc();
    AVFrame* converted = m_av.av_frame_alloc();
    while (sampleRate > 0 && file.size() < kMostSoundBytes && readAhead() == Read::Frame) {
        // Unreferencing clears the format too, so it is set again for each piece;
        // swr_convert_frame() then allocates the samples itself.
        m_av.av_frame_unref(converted);
        converted->format = AV_SAMPLE_FMT_S16;
        converted->sample_rate = sampleRate;
        m_av.av_channel_layout_default(&converted->ch_layout, kChannels);
        if (m_next->ch_layout.order == AV_CHANNEL_ORDER_UNSPEC)
            m_av.av_channel_layout_default(&m_next->ch_layout, m_next->ch_layout.nb_channels);
        if (m_av.swr_convert_frame(resampler, converted, m_next) < 0)
            break;
        // After a seek the first pieces may lie before the wanted time and are left out whole.
        if (m_nextTime < from && from > 0)
            continue;
        // The track may begin later than the pictures and have gaps, and its pieces may overlap.
        const auto written = static_cast<std::int64_t>((file.size() - kWavHeaderBytes) / kBytesPerSoundFrame);
        // `late` compares where the piece belongs with what is written. At 48000 Hz, a first piece
        // 500 ms after `from` is 24000 late and gets 96000 bytes of silence. A piece of 1024 that
        // is 1000 early keeps its last 24. Up to 480 either way is let be.
        const std::int64_t late = std::llround((m_nextTime - from) * sampleRate / kMillisecondsPerSecond) - written;
        const std::int64_t noticeable = sampleRate / kSoundSteps;
        if (late > noticeable && m_nextTime < duration)
            file.append(std::min(static_cast<std::size_t>(late) * kBytesPerSoundFrame, kMostSoundBytes - file.size()),
                        '\0');
        const std::int64_t count = converted->nb_samples;
        const std::int64_t skipped = late < -noticeable ? std::min(-late, count) : 0;
        file.append(reinterpret_cast<const char*>(converted->data[0]) + skipped * kBytesPerSoundFrame,
                    static_cast<std::size_t>(count - skipped) * kBytesPerSoundFrame);
    }
    m_av.av_frame_free(&converted);
    m_av.swr_free(&resampler);
    if (file.size() == kWavHeaderBytes)
        return {};
    writeWavHeader(file, sampleRate);
    // Inserted silence counts as well. This must come before the file is moved out.
    const double frames = static_cast<double>(file.size() - kWavHeaderBytes) / kBytesPerSoundFrame;
    return {std::move(file), frames * kMillisecondsPerSecond / sampleRate};
}

} // namespace tessarine::viewer
