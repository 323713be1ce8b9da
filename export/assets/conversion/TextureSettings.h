#pragma once

// The numbers that choose a texture's format. They are those of Export's command line and of the resource bases.

namespace tessarine::exporting {

/// The platform types, by their id in "Platform.sets".
namespace platform {
inline constexpr int kAndroid = 1;
/// Its compressed textures are square, and it plays MP4 files under their own suffix.
inline constexpr int kIos = 2;
inline constexpr int kWindows = 3;
inline constexpr int kWindowsPhone = 4;
/// Like the web, it takes MP3 sounds and JPEG XR textures only.
inline constexpr int kFlash = 6;
inline constexpr int kMacOs = 7;
inline constexpr int kLinux = 8;
inline constexpr int kWeb = 9;
inline constexpr int kTypeCount = 9;
} // namespace platform

inline constexpr int kBestQuality = 0;
inline constexpr int kMediumQuality = 1;
inline constexpr int kLowQuality = 2;
inline constexpr int kQualityCount = 3;

inline constexpr int kOptimizeForSize = 0;
inline constexpr int kOptimizeForSpeed = 1;
inline constexpr int kOptimizationCount = 2;

[[nodiscard]] constexpr bool isTextureQuality(int quality) {
    return quality >= 0 && quality < kQualityCount;
}

/// A container may ask for "ultra", but no platform has a better format than that of best quality.
[[nodiscard]] constexpr int formatQuality(int quality) {
    constexpr int kUltraQuality = 3;
    return quality == kUltraQuality ? kBestQuality : quality;
}

[[nodiscard]] constexpr bool isTextureOptimization(int optimization) {
    return optimization >= 0 && optimization < kOptimizationCount;
}

} // namespace tessarine::exporting
