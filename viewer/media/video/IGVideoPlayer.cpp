#include "viewer/media/video/IGVideoPlayer.h"

#include "viewer/media/video/general/GVideoPlayerPlatform.h"
#include "viewer/media/video/theora/GVideoPlayerTheora.h"

namespace tessarine::viewer {

std::unique_ptr<IGVideoPlayer> createVideoPlayer(std::string_view extension, const VideoContext& context) {
    // A player claims every extension that its own contains, and the general one is asked first.
    const auto isPartOf = [extension](std::string_view own) { return own.find(extension) != std::string_view::npos; };
    if (!isPartOf("wmv") && isPartOf("ogv"))
        return std::make_unique<GVideoPlayerTheora>(context);
    return std::make_unique<GVideoPlayerPlatform>(context);
}

} // namespace tessarine::viewer
