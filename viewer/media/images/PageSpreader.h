#pragma once

#include "viewer/media/images/ImageRecords.h"

namespace tessarine::viewer {

/// An atlas from a file, which remembers where its frames lie there.
struct AtlasPage : Atlas {
    struct Place {
        ImageFrame* frame;
        int x;
        int y;
    };

    std::vector<Place> places;
};

/// Pages are packed without gaps, so that a frame which is drawn larger, smaller or turned would show its neighbours.
/// This gives each frame room of its own, filled with its edge, and tells the frames where they lie now. A page that
/// would grow beyond `longestSide` stays as it is.
[[nodiscard]] Bitmap spreadPage(Bitmap pixels, AtlasPage& page, int longestSide);

} // namespace tessarine::viewer
