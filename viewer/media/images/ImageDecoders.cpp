/*
 * Turns the bytes of PNG, JPEG, BMP and PVR files into a `Bitmap`, or into a `Failure` with the
 * reason. PNG and JPEG go through a decoder object that lives for one call and owns the library's
 * state, while BMP and PVR headers are read by hand at fixed offsets. On each path the size in the
 * header passes `isUsableSize` before memory for the pixels is taken. The hand-written readers
 * also compare the length of the file with what the header promises before they copy pixels.
 */
#include "viewer/media/images/ImageDecoders.h"

#include "common/formats/LittleEndian.h"
#include "common/formats/PictureLimits.h"

#include <algorithm>
#include <bit>
#include <csetjmp>
#include <cstdio>
#include <string>

#include <jpeglib.h>

#include <jerror.h>
#include <png.h>

namespace tessarine::viewer {
namespace {

// No other program lets a picture into a game that this one refuses.
static_assert(Bitmap::kMaxSide == kLongestPictureSide &&
              PictureLimits::kMostTextureBytes == kMostPicturePixels * Bitmap::kRgba);

constexpr const char* kBadSize = "the image has no size or is too large";
constexpr const char* kCutOff = "the file is cut off";

// Measures the picture as a texture with both sides rounded up to powers of two: 1025 x 1025
// counts as 2048 x 2048 x 4 = 16,777,216 bytes. The side limit is tested first, which keeps
// `bit_ceil` within 32 bits, and the product is taken in 64 bits.
bool isUsableSize(std::uint32_t width, std::uint32_t height, const PictureLimits& limits = {}) {
    if (width == 0 || height == 0 || std::max(width, height) > static_cast<std::uint32_t>(limits.longestSide))
        return false;
    return std::int64_t{std::bit_ceil(width)} * std::bit_ceil(height) * Bitmap::kRgba <= limits.textureBytes;
}

// Both libraries report an error by jumping back into `run`, so all that needs destroying is a member.

class PngDecoder {
public:
    // Good for one `decode`, which uses up `m_unread` and moves the bitmap out. The library holds
    // a pointer to this object, so it must stay where it was made.
    PngDecoder(std::string_view bytes, const PictureLimits& limits) : m_unread(bytes), m_limits(limits) {}
    ~PngDecoder() { png_destroy_read_struct(&m_png, &m_info, nullptr); }

    Result<Bitmap> decode(int bytesPerPixel) {
        // A null `m_info` means that one of the two structs could not be made. No callback has set
        // a message then, so the initial "out of memory" is reported.
        if (!m_info || !run(bytesPerPixel))
            return Failure{m_error};
        return std::move(m_bitmap);
    }

private:
    bool run(int bytesPerPixel) {
        if (setjmp(png_jmpbuf(m_png)))
            return false;
        png_set_read_fn(m_png, this, read);
        png_read_info(m_png, m_info);
        const png_uint_32 width = png_get_image_width(m_png, m_info);
        const png_uint_32 height = png_get_image_height(m_png, m_info);
        // `png_error` does not return: it goes through `fail` back to the `setjmp` above, so the
        // bitmap below is not allocated.
        if (!isUsableSize(width, height, m_limits))
            png_error(m_png, kBadSize);
        requestLayout(bytesPerPixel);
        m_bitmap = Bitmap(static_cast<int>(width), static_cast<int>(height), bytesPerPixel);
        for (int y = 0; y < m_bitmap.height; ++y)
            m_rows.push_back(m_bitmap.pixel(0, y));
        // Takes all rows at once because an interlaced picture is filled in several passes over
        // the whole image.
        png_read_image(m_png, m_rows.data());
        return true;
    }

    // Makes each row exactly width * bytesPerPixel bytes, which the row pointers into the bitmap
    // rely on. Palettes, low bit depths and transparent colours are expanded first, and 16-bit
    // channels cut to 8. For RGBA, 255 is added as alpha just where the picture has none.
    // `png_read_update_info` must come last, as it puts the requests into effect.
    void requestLayout(int bytesPerPixel) {
        png_set_expand(m_png);
        png_set_strip_16(m_png);
        if (bytesPerPixel == Bitmap::kGrey) {
            png_set_strip_alpha(m_png);
            png_set_rgb_to_gray(m_png, PNG_ERROR_ACTION_NONE, PNG_RGB_TO_GRAY_DEFAULT, PNG_RGB_TO_GRAY_DEFAULT);
        } else {
            png_set_gray_to_rgb(m_png);
            png_set_add_alpha(m_png, 255, PNG_FILLER_AFTER);
        }
        png_set_interlace_handling(m_png);
        png_read_update_info(m_png, m_info);
    }

    // Hands out the next bytes and shortens the view by as many. A request for more than is left
    // ends the decoding, so a file that is cut off gives no partial picture.
    static void read(png_structp png, png_bytep target, std::size_t size) {
        std::string_view& unread = static_cast<PngDecoder*>(png_get_io_ptr(png))->m_unread;
        if (unread.size() < size)
            png_error(png, "Read error");
        unread.remove_prefix(unread.copy(reinterpret_cast<char*>(target), size));
    }

    // The library does not expect its error callback to return. The message is copied first, since
    // the jump abandons the frames below `run`.
    static void fail(png_structp png, png_const_charp message) {
        static_cast<PngDecoder*>(png_get_error_ptr(png))->m_error = message;
        png_longjmp(png, 1);
    }

    std::string_view m_unread;
    PictureLimits m_limits;
    std::string m_error = "out of memory";
    Bitmap m_bitmap;
    std::vector<png_bytep> m_rows;
    // Must be declared before `m_info`, whose initializer uses it. The empty callback drops
    // warnings.
    png_structp m_png = png_create_read_struct(PNG_LIBPNG_VER_STRING, this, fail, [](png_structp, png_const_charp) {});
    png_infop m_info = png_create_info_struct(m_png);
};

class JpegDecoder {
public:
    explicit JpegDecoder(const PictureLimits& limits) : m_limits(limits) {}
    ~JpegDecoder() { jpeg_destroy_decompress(&m_jpeg); }

    Result<Bitmap> decode(std::string_view bytes) {
        // The error handler and `client_data` are set before `jpeg_create_decompress`, which keeps
        // both while it clears the rest of the struct and may itself fail.
        m_jpeg.err = jpeg_std_error(&m_errors);
        m_jpeg.client_data = this;
        m_errors.error_exit = fail;
        m_errors.emit_message = [](j_common_ptr jpeg, int) {
            // The library only warns when data runs out and fills up the rest of the picture. Here
            // that warning becomes an error; other warnings are ignored.
            if (jpeg->err->msg_code == JWRN_JPEG_EOF)
                fail(jpeg);
        };
        // `run` also returns false for a bad size, without a message from the library. An empty
        // `m_message` therefore stands for `kBadSize`.
        if (!run(bytes))
            return Failure{m_message[0] ? m_message : kBadSize};
        return std::move(m_bitmap);
    }

private:
    bool run(std::string_view bytes) {
        if (setjmp(m_escape))
            return false;
        jpeg_create_decompress(&m_jpeg);
        jpeg_mem_src(&m_jpeg, reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size());
        jpeg_read_header(&m_jpeg, TRUE);
        if (!isUsableSize(m_jpeg.image_width, m_jpeg.image_height, m_limits))
            return false;
        // The library turns YCCK into CMYK but neither of them into RGB, so these files are
        // decoded as four inks and mixed here, one row at a time.
        const bool isForPrint = m_jpeg.jpeg_color_space == JCS_CMYK || m_jpeg.jpeg_color_space == JCS_YCCK;
        m_jpeg.out_color_space = isForPrint ? JCS_CMYK : JCS_RGB;
        jpeg_start_decompress(&m_jpeg);
        m_bitmap = Bitmap(static_cast<int>(m_jpeg.output_width), static_cast<int>(m_jpeg.output_height), Bitmap::kRgb);
        if (isForPrint)
            m_inks.resize(m_jpeg.output_width * kInks);
        for (int y = 0; y < m_bitmap.height; ++y) {
            JSAMPROW row = isForPrint ? m_inks.data() : m_bitmap.pixel(0, y);
            jpeg_read_scanlines(&m_jpeg, &row, 1);
            if (isForPrint)
                mixInks(m_bitmap.pixel(0, y));
        }
        return true;
    }

    /// Such files hold the light that each ink leaves.
    void mixInks(std::uint8_t* pixel) const {
        for (std::size_t i = 0; i < m_inks.size(); i += kInks) {
            // The fourth ink scales the other three: 200 with a black value of 128 gives 200 * 128
            // / 255 = 100. A black value of 255 changes nothing, and 0 gives black.
            for (std::size_t ink = 0; ink < Bitmap::kRgb; ++ink)
                *pixel++ = static_cast<std::uint8_t>(m_inks[i + ink] * m_inks[i + Bitmap::kRgb] / 255);
        }
    }

    static void fail(j_common_ptr jpeg) {
        auto* self = static_cast<JpegDecoder*>(jpeg->client_data);
        jpeg->err->format_message(jpeg, self->m_message);
        std::longjmp(self->m_escape, 1);
    }

    static constexpr std::size_t kInks = 4;

    PictureLimits m_limits;
    std::vector<std::uint8_t> m_inks;
    jpeg_decompress_struct m_jpeg{};
    jpeg_error_mgr m_errors{};
    // Valid while `run` is active, which is why each library call that can fail is made from
    // there.
    std::jmp_buf m_escape{};
    char m_message[JMSG_LENGTH_MAX]{};
    Bitmap m_bitmap;
};

/// The first surface of a PVR version 3 file, as it is stored.
template <typename SurfaceSize>
Result<Bitmap> readPvr(std::string_view bytes, int bytesPerPixel, SurfaceSize surfaceSize) {
    constexpr std::size_t kHeightField = 24;
    constexpr std::size_t kWidthField = 28;
    constexpr std::size_t kMetadataSizeField = 48;
    constexpr std::size_t kHeaderSize = 52;
    // Makes sure that the header fields read below lie inside the file and that something follows
    // them.
    if (bytes.size() <= kHeaderSize)
        return Failure{kCutOff};
    const std::uint32_t width = readLittleEndian32(bytes, kWidthField);
    const std::uint32_t height = readLittleEndian32(bytes, kHeightField);
    if (!isUsableSize(width, height))
        return Failure{kBadSize};
    // The metadata, of variable length, lies between the header and the pixels.
    const std::size_t start = kHeaderSize + readLittleEndian32(bytes, kMetadataSizeField);
    const std::size_t size = surfaceSize(width, height);
    if (bytes.size() < start + size)
        return Failure{kCutOff};
    Bitmap surface(static_cast<int>(width), static_cast<int>(height), bytesPerPixel);
    // The stored size can exceed width * height * bytesPerPixel: a 5 x 5 DXT5 surface has blocks
    // for 8 x 8, so 64 bytes and not 25.
    surface.data.resize(size);
    bytes.copy(reinterpret_cast<char*>(surface.data.data()), size, start);
    return surface;
}

} // namespace

Result<Bitmap> decodePng(std::string_view bytes, const PictureLimits& limits) {
    return PngDecoder(bytes, limits).decode(Bitmap::kRgba);
}

Result<Bitmap> decodeAlphaPlane(std::string_view bytes) {
    return PngDecoder(bytes, {}).decode(Bitmap::kGrey);
}

Result<Bitmap> decodeJpeg(std::string_view bytes, const PictureLimits& limits) {
    return JpegDecoder(limits).decode(bytes);
}

Result<Bitmap> decodePicture(std::string_view bytes, const PictureLimits& limits) {
    // Whatever lacks the PNG signature goes to the JPEG decoder, so data of another kind fails
    // with that library's message.
    return bytes.starts_with("\x89PNG") ? decodePng(bytes, limits) : decodeJpeg(bytes, limits);
}

Result<Bitmap> readDxt5(std::string_view bytes) {
    constexpr std::size_t kBlockSide = 4;
    // A byte a pixel, and the blocks at the right and lower edges are stored whole.
    const auto inWholeBlocks = [](std::size_t side) { return (side + kBlockSide - 1) / kBlockSide * kBlockSide; };
    return readPvr(bytes, 1,
                   [&](std::size_t width, std::size_t height) { return inWholeBlocks(width) * inWholeBlocks(height); });
}

Result<Bitmap> readPvr8888(std::string_view bytes) {
    return readPvr(bytes, Bitmap::kRgba,
                   [](std::size_t width, std::size_t height) { return width * height * Bitmap::kRgba; });
}

Result<Bitmap> decodeBmp(std::string_view bytes) {
    constexpr std::size_t kPixelOffsetField = 10;
    constexpr std::size_t kWidthField = 18;
    constexpr std::size_t kHeightField = 22;
    if (bytes.size() < kHeightField + sizeof(std::uint32_t))
        return Failure{kCutOff};
    const std::size_t start = readLittleEndian32(bytes, kPixelOffsetField);
    const std::uint32_t width = readLittleEndian32(bytes, kWidthField);
    // Read as unsigned, so the negative height of a top-down file becomes a huge number and is
    // refused as a bad size.
    const std::uint32_t height = readLittleEndian32(bytes, kHeightField);
    if (!isUsableSize(width, height))
        return Failure{kBadSize};
    // Rows are padded to a multiple of 4 bytes: 5 pixels take 15 bytes and are stored in 16.
    const std::size_t stride = (std::size_t{width} * Bitmap::kRgb + 3) / 4 * 4;
    if (bytes.size() < start + stride * height)
        return Failure{kCutOff};

    Bitmap bitmap(static_cast<int>(width), static_cast<int>(height), Bitmap::kRgb);
    for (int y = 0; y < bitmap.height; ++y) {
        // The file starts with the bottom row, so row 0 of the bitmap comes from the last stored
        // one. Its pixels are blue, green, red, hence the reversed copy.
        const char* blueFirst = bytes.data() + start + (bitmap.height - 1 - y) * stride;
        for (int x = 0; x < bitmap.width; ++x, blueFirst += Bitmap::kRgb)
            std::reverse_copy(blueFirst, blueFirst + Bitmap::kRgb, bitmap.pixel(x, y));
    }
    return convertedToRgba(std::move(bitmap));
}

} // namespace tessarine::viewer
