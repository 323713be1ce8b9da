#pragma once

#include <optional>
#include <vector>

namespace tessarine::exporting {

/// One thing that is done to a texture.
enum class Converter { JpgWithAlpha, Png, UncompressedRGBA, PVRTC_RGB, PVRTC_RGBA, ETC, BC3, A8, JXR, JXRMobile };

/// What a platform's textures go through at one quality and optimisation.
struct ConversionChain {
    std::vector<Converter> converters;
    /// False when the platform may not support the setting; nothing is converted then.
    bool supported = true;
    /// For `Converter::JXR`.
    int jxrQuality = -1;

    bool operator==(const ConversionChain&) const = default;
};

/// Nothing for a platform type outside 1 to 9, a quality outside 0 to 2 or an optimisation outside 0 and 1.
/// Without `pvr` the converters to device formats are left out.
[[nodiscard]] std::optional<ConversionChain> conversionChain(int platformTypeId, int quality, int optimization,
                                                             bool pvr);

} // namespace tessarine::exporting
