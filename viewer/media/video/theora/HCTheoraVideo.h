#pragma once

#include "viewer/media/video/theora/YuvConversion.h"

#include <memory>
#include <optional>
#include <string_view>

namespace tessarine::viewer {

/// Decodes the Theora stream of an Ogg file in memory, frame by frame as time passes. Other streams are ignored.
class HCTheoraVideo {
public:
    enum class Advance { NewFrame, NotOpen, NoFrameDue, Ended };

    HCTheoraVideo();
    ~HCTheoraVideo();

    /// Opens the stream at its start; `bytes` must stay while it is open. False when they have no Theora headers.
    bool play(std::string_view bytes, bool loop);
    /// Decodes one frame at most; time beyond that is dropped. The first call always finds a frame due.
    Advance advance(float seconds);
    /// The frame decoded last, good until the next `advance`.
    [[nodiscard]] std::optional<YuvFrame> frame() const;

    /// How often a loop has begun anew.
    [[nodiscard]] int rounds() const { return m_rounds; }
    /// Since `play`; a loop counts on.
    [[nodiscard]] int frameCount() const { return m_frameCount; }
    /// How far the stream has been played, in seconds.
    [[nodiscard]] float time() const { return static_cast<float>(m_frameCount) * m_frameDuration + m_accumulator; }

private:
    class Stream;

    /// False, with the stream closed, at the end.
    bool decodeFrame();

    std::unique_ptr<Stream> m_stream;
    bool m_loop = false;
    float m_frameDuration = 0;
    float m_accumulator = 0;
    int m_frameCount = 0;
    int m_rounds = 0;
};

} // namespace tessarine::viewer
