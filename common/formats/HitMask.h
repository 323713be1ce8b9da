#pragma once

#include <cstddef>
#include <functional>
#include <optional>
#include <string>

namespace tessarine {

/// Which pixels of an image are solid, as a ".msk" file holds it: no header, one bit a pixel, row after row without
/// padding, most significant bit first.
class HitMask {
public:
    /// The length of the file for an image of this size.
    [[nodiscard]] static std::size_t byteCount(int width, int height);

    /// Nothing when there are fewer bytes than the size needs.
    [[nodiscard]] static std::optional<HitMask> fromFile(int width, int height, std::string bytes);
    [[nodiscard]] static HitMask fromPixels(int width, int height, const std::function<bool(int x, int y)>& isSolid);

    /// Whether the pixel is solid; false outside the image.
    [[nodiscard]] bool test(int x, int y) const;

    [[nodiscard]] int width() const { return m_width; }
    [[nodiscard]] int height() const { return m_height; }
    /// The content of the file.
    [[nodiscard]] const std::string& bytes() const { return m_bytes; }

private:
    HitMask(int width, int height, std::string bytes);

    int m_width;
    int m_height;
    std::string m_bytes;
};

} // namespace tessarine
