/*
 * Makes small media files for tests without reading anything from disk. A bitmap of one colour
 * goes through libpng or libjpeg and comes back as a string with the bytes of the file, while a
 * WAV file is put together by hand. A pixel can be read back as a colour to check what a decoder
 * made of them.
 */
#include "tests/support/media/TestFiles.h"

#include "common/formats/LittleEndian.h"

#include <cstdio>
#include <cstdlib>
#include <cstring>

#include <jpeglib.h>
#include <png.h>

namespace tessarine::test {

using namespace viewer;

Bitmap filledBitmap(int width, int height, IGColor color, int bytesPerPixel) {
    Bitmap bitmap(width, height, bytesPerPixel);
    for (std::size_t i = 0; i < bitmap.data.size(); i += bytesPerPixel)
        std::memcpy(&bitmap.data[i], &color, bytesPerPixel);
    return bitmap;
}

IGColor colorAt(const Bitmap& bitmap, int x, int y) {
    const std::uint8_t* rgba = bitmap.pixel(x, y);
    return {rgba[0], rgba[1], rgba[2], rgba[3]};
}

std::string encodePng(const Bitmap& bitmap) {
    png_image image{.version = PNG_IMAGE_VERSION};
    image.width = bitmap.width;
    image.height = bitmap.height;
    image.format = bitmap.bytesPerPixel == Bitmap::kGrey  ? PNG_FORMAT_GRAY
                   : bitmap.bytesPerPixel == Bitmap::kRgb ? PNG_FORMAT_RGB
                                                          : PNG_FORMAT_RGBA;
    // An upper bound for the buffer. The write sets size to the bytes really used, and the rest is
    // cut off.
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    std::string bytes(size, '\0');
    png_image_write_to_memory(&image, bytes.data(), &size, 0, bitmap.data.data(), 0, nullptr);
    return bytes.substr(0, size);
}

std::string encodeJpeg(Bitmap bitmap) {
    jpeg_error_mgr errors{};
    jpeg_compress_struct jpeg{.err = jpeg_std_error(&errors)};
    jpeg_create_compress(&jpeg);
    // Starting from null, libjpeg allocates the buffer itself and leaves it to the caller to free.
    // Pointer and size are final only after jpeg_finish_compress.
    unsigned char* buffer = nullptr;
    unsigned long size = 0;
    jpeg_mem_dest(&jpeg, &buffer, &size);
    jpeg.image_width = bitmap.width;
    jpeg.image_height = bitmap.height;
    jpeg.input_components = bitmap.bytesPerPixel;
    jpeg.in_color_space = bitmap.bytesPerPixel == Bitmap::kRgb ? JCS_RGB : JCS_CMYK;
    // Chooses the colour space of the file from in_color_space, so that must be set before.
    jpeg_set_defaults(&jpeg);
    jpeg_start_compress(&jpeg, TRUE);
    for (int y = 0; y < bitmap.height; ++y) {
        JSAMPROW row = bitmap.pixel(0, y);
        jpeg_write_scanlines(&jpeg, &row, 1);
    }
    jpeg_finish_compress(&jpeg);
    jpeg_destroy_compress(&jpeg);
    std::string bytes(buffer, buffer + size);
    std::free(buffer);
    return bytes;
}

std::string encodeWav(int milliseconds) {
    using namespace std::string_literals;
    // PCM, one channel, 8000 samples of 8 bits a second.
    std::string wav = "RIFF....WAVEfmt \x10\0\0\0\1\0\1\0\x40\x1F\0\0\x40\x1F\0\0\1\0\x08\0data...."s;
    // 44 bytes: the s suffix keeps the zeros in the literal.
    const std::size_t header = wav.size();
    // Each millisecond is one square wave of 8 samples, so the tone has 1000 Hz. Unsigned samples
    // rest at 0x80; these swing 0x60 to either side.
    for (int i = 0; i < milliseconds; ++i)
        wav += "\xE0\xE0\xE0\xE0\x20\x20\x20\x20";
    // RIFF counts what follows its first 8 bytes, data what follows the header. For 10 ms the file
    // has 124 bytes, so the fields hold 116 and 80.
    writeLittleEndian32(wav, 4, wav.size() - 8);
    writeLittleEndian32(wav, header - 4, wav.size() - header);
    return wav;
}

} // namespace tessarine::test
