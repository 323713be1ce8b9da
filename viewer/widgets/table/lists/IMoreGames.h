#pragma once

#include "viewer/base/GData.h"

namespace tessarine::viewer {

/// Fetches the banners of the more-games list. The desktop has none; a platform that does registers it among the
/// engine's services.
class IMoreGames {
public:
    virtual ~IMoreGames() = default;
    /// `banners` has "url", "image_url", "file", "def_file", "instal_dir", "game_id", "platform_id" and "locale".
    virtual bool setup(const GData& banners) = 0;
};

} // namespace tessarine::viewer
