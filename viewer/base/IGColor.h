#pragma once

#include <cstdint>

namespace tessarine::viewer {

/// The engine's one colour type, laid out as a vertex wants it. Packed forms exist only at the edges, by name.
struct IGColor {
    std::uint8_t r = 255;
    std::uint8_t g = 255;
    std::uint8_t b = 255;
    std::uint8_t a = 255;

    friend constexpr bool operator==(IGColor, IGColor) = default;

    /// From 0xAARRGGBB, as scene files write colours.
    [[nodiscard]] static constexpr IGColor fromArgb(std::uint32_t value) {
        return {byte(value >> 16), byte(value >> 8), byte(value), byte(value >> 24)};
    }
    /// Opaque, from 0xRRGGBB.
    [[nodiscard]] static constexpr IGColor fromRgb(std::uint32_t value) { return fromArgb(value | 0xFF000000U); }

    [[nodiscard]] constexpr std::uint32_t argb() const {
        return std::uint32_t{a} << 24 | std::uint32_t{r} << 16 | std::uint32_t{g} << 8 | b;
    }
    [[nodiscard]] constexpr IGColor withAlpha(std::uint8_t alpha) const { return {r, g, b, alpha}; }

private:
    static constexpr std::uint8_t byte(std::uint32_t value) { return static_cast<std::uint8_t>(value); }
};

inline constexpr IGColor kWhite{255, 255, 255, 255};
inline constexpr IGColor kBlack{0, 0, 0, 255};

} // namespace tessarine::viewer
