#pragma once

#include "viewer/media/render/RenderTypes.h"

#include <memory>
#include <string>
#include <string_view>

namespace tessarine::viewer {

class IGRender;
class IGResImg;
class ISoundManager;

/// A player's way back to its owner. The two events are the last thing that a tick does.
class IGVideoEventListener {
public:
    virtual ~IGVideoEventListener() = default;
    [[nodiscard]] virtual bool isSeen() const = 0;
    virtual void onPlayEnd() = 0;
    virtual void onPlayError(std::string_view message) = 0;
};

/// What a player works with. All of it outlives the player.
struct VideoContext {
    IGVideoEventListener& listener;
    IGResImg& images;
    /// The game's pointer itself, which may be null and changes with the project.
    ISoundManager* const& sound;
};

/// Plays one video clip.
class IGVideoPlayer {
public:
    explicit IGVideoPlayer(const VideoContext& context) : m_context(context) {}
    virtual ~IGVideoPlayer() = default;
    IGVideoPlayer(const IGVideoPlayer&) = delete;
    IGVideoPlayer& operator=(const IGVideoPlayer&) = delete;

    [[nodiscard]] virtual const char* getClassName() const = 0;
    /// The second clip, which may be empty, gives the first its opacity.
    virtual void openFile(const std::string& path, std::string alphaBytes) = 0;
    virtual void openMemory(std::string /*bytes*/, std::string /*alphaBytes*/) {}
    /// A sound resource to play along.
    virtual void setSound(int /*soundId*/) {}

    // These two are false when the clip does not start.
    virtual bool play() = 0;
    /// Shows the first frame and holds it.
    virtual bool first() { return true; }
    virtual void pause() = 0;
    virtual void resume() = 0;
    virtual void stop() = 0;
    /// `dt` is in milliseconds.
    virtual void timer(float dt) = 0;
    [[nodiscard]] virtual bool hasFrame() const = 0;
    /// Whether a picture of the clip is on the screen now.
    [[nodiscard]] virtual bool showsPicture() const { return hasFrame(); }
    virtual void draw(IGRender& render) = 0;

    virtual void onWindowChange() {}
    /// The game has lost the focus, or has it back.
    virtual void onSuspend() = 0;
    virtual void onResume() = 0;

    /// In window pixels.
    GRect area;
    bool loop = false;

protected:
    VideoContext m_context;
};

/// The Theora player for "ogv", in small letters, and the general one for every other extension.
[[nodiscard]] std::unique_ptr<IGVideoPlayer> createVideoPlayer(std::string_view extension, const VideoContext& context);

} // namespace tessarine::viewer
