#include "export/assets/packing/PngEncoder.h"

#include <QtEndian>
#include <libdeflate.h>

#include <cstdlib>
#include <limits>
#include <memory>
#include <span>
#include <vector>

namespace tessarine::exporting {

namespace {

constexpr int kSmallLevel = 6;
constexpr int kQuickLevel = 1;
constexpr int kSampledRows = 16;
constexpr int kSamplePeriod = 128;

using Bytes = std::vector<uchar>;

/// How a row's bytes are written: as they are, or less what their neighbours let expect. In the order of their numbers.
enum class Filter : uchar { None, Left, Above, Average, Paeth };
enum class Filtering { None, BestOfEachRow };

/// Without branches, since this runs for every byte.
template <Filter kFilter>
int expected(int left, int above, int aboveLeft) {
    if constexpr (kFilter == Filter::Left)
        return left;
    if constexpr (kFilter == Filter::Above)
        return above;
    if constexpr (kFilter == Filter::Average)
        return (left + above) / 2;
    if constexpr (kFilter == Filter::Paeth) {
        const int toLeft = std::abs(above - aboveLeft);
        const int toAbove = std::abs(left - aboveLeft);
        const int toBoth = std::abs(left + above - 2 * aboveLeft);
        const int nearer = toAbove <= toBoth ? above : aboveLeft;
        return toLeft <= toAbove && toLeft <= toBoth ? left : nearer;
    }
    return 0;
}

/// Both rows have a pixel of zeros before them. The result is the usual measure of how well a row will pack: how far
/// its bytes lie from zero. It stops early once that is no less than `least`.
template <Filter kFilter>
int applyFilter(const uchar* row, const uchar* above, int pixel, std::span<uchar> filtered, int least) {
    constexpr int kStride = 256;
    const int size = static_cast<int>(filtered.size());
    int sum = 0;
    for (int start = 0; start < size && sum < least; start += kStride) {
        for (int i = start; i < std::min(start + kStride, size); ++i) {
            filtered[i] = static_cast<uchar>(row[i] - expected<kFilter>(row[i - pixel], above[i], above[i - pixel]));
            sum += std::abs(static_cast<signed char>(filtered[i]));
        }
    }
    return sum;
}

/// Packs a picture's rows. They are converted one at a time, since a copy of a large page costs more than its packing.
class RowPacker {
public:
    RowPacker(const QImage& picture, int level)
        : m_picture(picture), m_pixel(picture.hasAlphaChannel() ? 4 : 3), m_row(picture.width() * m_pixel),
          m_current(m_pixel + m_row), m_above(m_pixel + m_row), m_tried(m_row), m_best(m_row),
          m_compressor(libdeflate_alloc_compressor(level), libdeflate_free_compressor) {}

    [[nodiscard]] QByteArray packAll(Filtering filtering) { return pack(filtering, m_picture.height(), 1); }

    /// The better one for a sample.
    [[nodiscard]] Filtering chooseFiltering() {
        const auto sampleSize = [&](Filtering filtering) {
            return pack(filtering, kSampledRows, kSamplePeriod / kSampledRows).size();
        };
        return sampleSize(Filtering::None) <= sampleSize(Filtering::BestOfEachRow) ? Filtering::None
                                                                                   : Filtering::BestOfEachRow;
    }

private:
    /// Packs one of every `period` bands of `rows`.
    QByteArray pack(Filtering filtering, int rows, int period) {
        const int height = m_picture.height();
        const std::size_t room =
            static_cast<std::size_t>(m_row + 1) * std::min(height, (height / rows / period + 1) * rows);
        const std::unique_ptr<uchar[]> filtered(new (std::nothrow) uchar[room]);
        if (!m_compressor || !filtered)
            return {};
        uchar* end = filtered.get();
        for (int y = 0; y < height; ++y) {
            if (y / rows % period == 0)
                end = addRow(end, y, filtering);
        }
        const std::size_t size = end - filtered.get();
        QByteArray packed(static_cast<int>(libdeflate_zlib_compress_bound(m_compressor.get(), size)),
                          Qt::Uninitialized);
        packed.resize(static_cast<int>(
            libdeflate_zlib_compress(m_compressor.get(), filtered.get(), size, packed.data(), packed.size())));
        return packed;
    }

    void convertRow(int y, uchar* bytes) const {
        const auto* pixels = reinterpret_cast<const QRgb*>(m_picture.constScanLine(y));
        for (int x = 0; x < m_picture.width(); ++x) {
            *bytes++ = static_cast<uchar>(qRed(pixels[x]));
            *bytes++ = static_cast<uchar>(qGreen(pixels[x]));
            *bytes++ = static_cast<uchar>(qBlue(pixels[x]));
            if (m_pixel == 4)
                *bytes++ = static_cast<uchar>(qAlpha(pixels[x]));
        }
    }

    /// Gives where the next row goes.
    uchar* addRow(uchar* out, int y, Filtering filtering) {
        if (filtering == Filtering::None) {
            *out = static_cast<uchar>(Filter::None);
            convertRow(y, out + 1);
            return out + 1 + m_row;
        }
        takeRow(y);
        int least = std::numeric_limits<int>::max();
        const auto attempt = [&]<Filter kFilter>(std::integral_constant<Filter, kFilter>) {
            const int sum =
                applyFilter<kFilter>(m_current.data() + m_pixel, m_above.data() + m_pixel, m_pixel, m_tried, least);
            if (sum >= least)
                return;
            least = sum;
            *out = static_cast<uchar>(kFilter);
            m_best.swap(m_tried);
        };
        attempt(std::integral_constant<Filter, Filter::Above>());
        attempt(std::integral_constant<Filter, Filter::Left>());
        attempt(std::integral_constant<Filter, Filter::None>());
        attempt(std::integral_constant<Filter, Filter::Average>());
        attempt(std::integral_constant<Filter, Filter::Paeth>());
        return std::ranges::copy(m_best, out + 1).out;
    }

    /// Into `m_current`, with the row above it in `m_above`.
    void takeRow(int y) {
        m_above.swap(m_current);
        if (y == 0)
            std::ranges::fill(m_above, 0);
        else if (m_currentRow != y - 1)
            convertRow(y - 1, m_above.data() + m_pixel);
        convertRow(y, m_current.data() + m_pixel);
        m_currentRow = y;
    }

    const QImage& m_picture;
    int m_pixel;
    int m_row;
    /// These begin with a pixel of zeros, which stands for what lies left of the picture.
    Bytes m_current;
    Bytes m_above;
    int m_currentRow = -1;
    Bytes m_tried;
    Bytes m_best;
    std::unique_ptr<libdeflate_compressor, void (*)(libdeflate_compressor*)> m_compressor;
};

void appendNumber(QByteArray& file, quint32 number) {
    const quint32 bytes = qToBigEndian(number);
    file.append(reinterpret_cast<const char*>(&bytes), sizeof bytes);
}

void appendChunk(QByteArray& file, const char* type, const QByteArray& content) {
    appendNumber(file, content.size());
    const int start = file.size();
    file.append(type).append(content);
    appendNumber(file, libdeflate_crc32(0, file.constData() + start, file.size() - start));
}

} // namespace

QByteArray encodePng(const QImage& picture, PngSize size) {
    const bool hasAlpha = picture.hasAlphaChannel();
    const QImage plain = picture.convertToFormat(hasAlpha ? QImage::Format_ARGB32 : QImage::Format_RGB32);
    if (plain.isNull())
        return {};
    Filtering filtering = Filtering::None;
    if (size == PngSize::Small)
        filtering = RowPacker(plain, kQuickLevel).chooseFiltering();
    const QByteArray pixels = RowPacker(plain, size == PngSize::Small ? kSmallLevel : kQuickLevel).packAll(filtering);
    if (pixels.isEmpty())
        return {};

    QByteArray header;
    appendNumber(header, plain.width());
    appendNumber(header, plain.height());
    // Eight bits a channel, with or without alpha, and nothing unusual.
    constexpr char kColour = 2;
    constexpr char kColourWithAlpha = 6;
    header.append('\x08').append(hasAlpha ? kColourWithAlpha : kColour).append(3, '\0');

    QByteArray file("\x89PNG\r\n\x1A\n");
    appendChunk(file, "IHDR", header);
    appendChunk(file, "IDAT", pixels);
    appendChunk(file, "IEND", {});
    return file;
}

} // namespace tessarine::exporting
