#pragma once

#include "common/files/Result.h"
#include "viewer/media/images/Bitmap.h"
#include "viewer/media/video/VideoRoom.h"

#include <memory>
#include <string>

struct AVCodecContext;
struct AVFormatContext;
struct AVFrame;
struct AVPacket;
struct SwsContext;

namespace tessarine::viewer {

class AvLibraries;

/// Decodes the pictures or the sound of a media file. Times are milliseconds from the start of the clip.
class MediaTrack {
public:
    enum class Kind { Pictures, Sound };
    enum class Read { Frame, End, Error };
    /// A WAV file and how long it lasts.
    struct Sound {
        std::string file;
        double duration = 0;
    };

    /// Reading begins at the last key frame before `from`.
    static Result<std::unique_ptr<MediaTrack>> open(const std::string& path, Kind kind, double from);
    ~MediaTrack();
    MediaTrack(const MediaTrack&) = delete;
    MediaTrack& operator=(const MediaTrack&) = delete;

    /// Decodes the next frame; the one that was decoded before it becomes the current one.
    [[nodiscard]] Read readAhead();
    /// When the frame read ahead is due; after the end, when the last one is over.
    [[nodiscard]] double nextTime() const { return m_nextTime; }

    [[nodiscard]] int width() const;
    [[nodiscard]] int height() const;
    /// Fills RGBA `pixels` with the current frame.
    void copyPicture(Bitmap& pixels);
    /// Decodes all that is left from a time on, up to the first damage. Silence fills the gaps.
    [[nodiscard]] Sound readSound(double from);

private:
    /// Where a step to the right and a step down in the stored picture lead in the one that is shown.
    struct Turn {
        int xToX = 1;
        int xToY = 0;
        int yToX = 0;
        int yToY = 1;

        [[nodiscard]] bool swapsSides() const { return xToX == 0; }
        friend bool operator==(const Turn&, const Turn&) = default;
    };

    explicit MediaTrack(const AvLibraries& av);
    Status connect(const std::string& path, Kind kind, double from);
    /// Decodes some frames to learn what the file leaves open.
    [[nodiscard]] bool findStreams();
    void readTurn();
    /// Hands the decoder the next packet of this track, or the end.
    [[nodiscard]] bool feed();
    [[nodiscard]] double frameDuration() const;

    const AvLibraries& m_av;
    AVFormatContext* m_format = nullptr;
    AVCodecContext* m_codec = nullptr;
    AVPacket* m_packet;
    AVFrame* m_current;
    AVFrame* m_next;
    SwsContext* m_scaler = nullptr;
    VideoRoom m_room;
    int m_stream = -1;
    Turn m_turn;
    /// The time that the file gives its beginning.
    double m_origin = 0;
    double m_nextTime = 0;
};

} // namespace tessarine::viewer
