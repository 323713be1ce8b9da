#pragma once

#include "common/formats/HitMask.h"
#include "viewer/media/images/Bitmap.h"
#include "viewer/media/render/RenderTypes.h"
#include "viewer/media/resources/GResFile.h"

#include <cstdint>
#include <optional>
#include <vector>

namespace tessarine::viewer {

struct ImageFrame;

enum class AtlasFormat {
    Unknown = 0,
    Png = 1,
    Jpeg = 2,
    JpegWithAlpha = 3,
    Pvr = 4,
    Dxt5 = 5,
    Etc1 = 6,
    Etc1WithPngAlpha = 7,
    PvrWithPngAlpha = 8,
    PvrWithPvrAlpha = 9,
    Etc1WithPvrAlpha = 10,
    Pvr8888 = 11,
    Bpg = 12,
    PngWithAlpha = 13,
};

/// One picture file that frames are cut from, and how much of it is in memory.
struct Atlas : GResFile {
    Atlas() : GResFile(Kind::Texture) {}

    [[nodiscard]] bool inRam() const { return !ramData.empty(); }
    [[nodiscard]] int useCount() const { return videoFrames + ramFrames; }
    /// What it takes of the dynamic budget.
    [[nodiscard]] std::int64_t videoBytes() const;

    AtlasFormat format = AtlasFormat::Unknown;
    /// Loaded when it is first drawn, not with a screen.
    bool dynamic = false;
    int width = 0;
    int height = 0;
    int alphaFid = -1;
    /// Where the picture lies whole, for models. Empty when it fills the texture.
    GRect packed;
    /// Their masks are loaded with the atlas.
    std::vector<ImageFrame*> maskedImages;

    bool inVram = false;
    int rendererSlot = kNoTexture;
    Bitmap ramData;
    /// The last attempt to load it failed, so drawing does not ask for it again.
    bool broken = false;
    int lastDrawnFrame = 0;
    /// How many of its frames are needed in video memory, and how many in main memory.
    int videoFrames = 0;
    int ramFrames = 0;
};

/// The outline of a frame for physics, in the frame's pixels.
struct ImageShape {
    enum class Type { Circle = 1, Polygon = 2 };

    Type type = Type::Circle;
    float radius = 0;
    std::vector<GVec2f> points;
};

/// A rectangle of an atlas.
struct ImageFrame {
    /// Null when the index names no atlas.
    Atlas* texture = nullptr;
    int tx = 0;
    int ty = 0;
    /// The size as shown.
    int cw = 0;
    int ch = 0;
    /// The pivot, from the top left corner.
    int px = 0;
    int py = 0;
    /// Lies in the atlas turned a quarter clockwise.
    bool rotated = false;
    std::vector<ImageShape> shapes;
    /// The file id of the hit mask.
    int hid = -1;
    std::optional<HitMask> mask;
    /// How many loaded screens need it.
    int vramUses = 0;
    int ramUses = 0;
};

/// A still image, an animation or the atlases of a model.
struct ImageClip {
    float fps = 0;
    bool loop = false;
    /// Made while the game runs, with an atlas of its own.
    bool dynamic = false;
    std::vector<ImageFrame> images;
    /// Frame number k shows `images[order[k]]`.
    std::vector<int> order;
};

} // namespace tessarine::viewer
