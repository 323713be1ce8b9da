#pragma once

#include "viewer/base/IGColor.h"
#include "viewer/base/Math.h"

#include <array>
#include <vector>

namespace tessarine::viewer {

/// How what is drawn mixes with the frame. The values are those of an object's "bl".
enum class AlphaMode { Inherit = 0, Normal = 1, Blend = 2, Add = 3, Darken = 4, Replace = 5 };
/// Which faces of a mesh are left out.
enum class CullMode { Front = 0, Back = 1, None = 2 };
enum class TextureFormat { Rgba = 1, Rgb = 2, Dxt5 = 4 };
/// Mipmaps keep a shrunken texture smooth, but every update of the texture makes all of them again.
enum class Mipmaps { On, Off };

inline constexpr int kNoTexture = -1;

/// A rectangle of whole pixels.
struct GRect {
    int x = 0;
    int y = 0;
    int w = 0;
    int h = 0;

    friend bool operator==(const GRect&, const GRect&) = default;
};

/// The colours of a quad's corners. One colour converts to four equal ones.
struct CornerColors {
    IGColor topLeft;
    IGColor topRight;
    IGColor bottomRight;
    IGColor bottomLeft;

    constexpr CornerColors(IGColor all = kWhite) : CornerColors(all, all, all, all) {}
    constexpr CornerColors(IGColor topLeft, IGColor topRight, IGColor bottomRight, IGColor bottomLeft)
        : topLeft(topLeft), topRight(topRight), bottomRight(bottomRight), bottomLeft(bottomLeft) {}

    friend bool operator==(const CornerColors&, const CornerColors&) = default;
};

/// Top left, bottom left, bottom right, top right.
using QuadPoints = std::array<IGVector3, 4>;

/// Factors for the red, green and blue of what is drawn.
struct Tint {
    float r = 1;
    float g = 1;
    float b = 1;

    friend bool operator==(Tint, Tint) = default;
};

/// A triangle list. It has one texture coordinate for each position, and as many colours or none.
struct IGMesh {
    std::vector<IGVector3> positions;
    std::vector<IGVector2> texCoords;
    std::vector<IGColor> colors;
};

/// A corner as the device gets it, in screen pixels.
struct Vertex {
    IGVector3 position;
    IGVector2 texCoord;
    IGColor color;
};

/// Draws letters in `textColor`, with their outer `size` pixels in `borderColor`.
struct IGTextEffectBorder {
    int size = 1;
    IGColor borderColor = kBlack;
    IGColor textColor = kWhite;

    friend bool operator==(const IGTextEffectBorder&, const IGTextEffectBorder&) = default;
};

/// Recolours everything outside a circle of light.
struct IGRenderEffectAmbientWithLight {
    /// Factors for the input's red, green and blue, then a constant.
    using Equation = std::array<float, 4>;

    Equation red{1, 1, 1, 0};
    Equation green{0, 1, 0, 0};
    Equation blue{0, 0, 1, 0};
    /// In screen pixels from the top left corner.
    GVec2f light;
    float lightRadius = 0;
    float lightBorder = 0;

    friend bool operator==(const IGRenderEffectAmbientWithLight&, const IGRenderEffectAmbientWithLight&) = default;
};

/// What the debug displays show of the renderer.
struct RenderStatistics {
    int liveTextures = 0;
    /// Of the frame being drawn.
    int quads = 0;
    int drawCalls = 0;
    int lastQuads = 0;
    int lastDrawCalls = 0;
    int maxLiveTextures = 0;
    int maxQuads = 0;
    int maxDrawCalls = 0;
    /// The pixels of all images ever drawn.
    std::uint64_t fillArea = 0;
};

} // namespace tessarine::viewer
