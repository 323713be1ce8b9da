/*
 * Looks up which converters a texture goes through, from platform, quality and optimization. Two
 * kinds of refusal are kept apart: arguments out of range give no chain at all, while a known
 * platform without textures gives an empty chain marked as unsupported.
 */
#include "export/assets/conversion/ConversionChains.h"

#include "export/assets/conversion/TextureSettings.h"

namespace tessarine::exporting {

namespace {

enum class Format { Unsupported, Source, Jpg, Rgba, JxrRgba, PvrtcAlpha, PvrtcRgb, PvrtcRgba, EtcAlpha, Etc, Bc3, Jxr };
using enum Format;

/// JPEG XR is quantised by this much more in each column.
constexpr int kJxrQualityStep = 5;

/// A row for each platform type; the columns are best, medium and low quality, each for size and for speed. The Viewer,
/// which plays the builds for Linux, reads no JPEG XR.
constexpr Format kTextureConversionTable[platform::kTypeCount][kQualityCount * kOptimizationCount] = {
    {Source, JxrRgba, Jpg, EtcAlpha, Etc, EtcAlpha},
    {Source, JxrRgba, Jpg, PvrtcAlpha, PvrtcRgb, PvrtcRgba},
    {Source, JxrRgba, Jpg, Bc3, Jpg, Bc3},
    {Source, JxrRgba, Jpg, JxrRgba, Jpg, JxrRgba},
    {Unsupported, Unsupported, Unsupported, Unsupported, Unsupported, Unsupported},
    {Jxr, Jxr, Jxr, Jxr, Jxr, Jxr},
    {Source, JxrRgba, Jpg, Bc3, Jpg, Bc3},
    {Source, Rgba, Jpg, Bc3, Jpg, Bc3},
    {Source, Source, JxrRgba, JxrRgba, JxrRgba, JxrRgba},
};

// Source and Unsupported both give an empty list; conversionChain() tells them apart by its flag.
std::vector<Converter> convertersFor(Format format) {
    using enum Converter;
    switch (format) {
    case Jpg:
        return {JpgWithAlpha};
    case Rgba:
        return {UncompressedRGBA};
    case JxrRgba:
        return {UncompressedRGBA, JXRMobile};
    case PvrtcAlpha:
        return {Png, PVRTC_RGB, A8, JXRMobile};
    case PvrtcRgb:
        return {Png, PVRTC_RGB};
    case PvrtcRgba:
        return {PVRTC_RGBA};
    case EtcAlpha:
        return {Png, ETC, A8, JXRMobile};
    case Etc:
        return {Png, ETC};
    case Bc3:
        return {BC3};
    case Jxr:
        return {JXR};
    case Unsupported:
    case Source:
        break;
    }
    return {};
}

// Names the converters that are left out when `pvr` is off.
bool needsPvrSwitch(Converter converter) {
    return converter != Converter::JpgWithAlpha && converter != Converter::Png && converter != Converter::JXR;
}

} // namespace

std::optional<ConversionChain> conversionChain(int platformTypeId, int quality, int optimization, bool pvr) {
    quality = formatQuality(quality);
    // Checks the quality after formatQuality() has mapped it. Platform ids start at 1, hence the
    // row is the id less one.
    if (platformTypeId < 1 || platformTypeId > platform::kTypeCount || !isTextureQuality(quality) ||
        !isTextureOptimization(optimization))
        return std::nullopt;
    // Medium quality for speed is 1 * 2 + 1 = 3. On platform 1 that is EtcAlpha, which without
    // `pvr` shrinks to Png alone.
    const int column = quality * kOptimizationCount + optimization;
    const Format format = kTextureConversionTable[platformTypeId - 1][column];
    // A Jxr format in column 3 gets 3 * 5 = 15, and other formats get -1.
    ConversionChain chain{convertersFor(format), format != Unsupported, format == Jxr ? column * kJxrQualityStep : -1};
    if (!pvr)
        std::erase_if(chain.converters, needsPvrSwitch);
    return chain;
}

} // namespace tessarine::exporting
