/*
 * Distributes frames over atlas pages of a given size and makes the last page as small as its
 * frames allow. `pack` sorts the frames, puts each on the first page that takes it and opens a new
 * page when none does. It does not check that a frame fits an empty page, so `selecting` has to
 * accept the frames first. Only the last page is shrunk, by a search through halved sizes.
 */
#include "export/assets/packing/AtlasPacker.h"

#include "common/files/qt/QtFiles.h"

#include <QFileInfo>
#include <QtAlgorithms>

#include <algorithm>
#include <bit>
#include <cmath>
#include <map>

namespace tessarine::exporting {

namespace {

// Bounds the search for a smaller page only: the final halving in `shrink` can go below it.
constexpr int kSmallestPageSide = 16;

bool goesFirst(QSize a, QSize b, SortOrder order) {
    if (order == SortOrder::ByPerimeter)
        return a.width() + a.height() > b.width() + b.height();
    // For `ByLargerSide` the pair decides which side counts: 10x50 and 40x20 have a largest height
    // of 50 and a largest width of 40, so heights are compared and 10x50 goes first. A tie between
    // the two falls to the height.
    const bool byWidth = order == SortOrder::ByLargerSide
                             ? std::max(a.height(), b.height()) < std::max(a.width(), b.width())
                             : order == SortOrder::ByWidth;
    return byWidth ? a.width() > b.width() : a.height() > b.height();
}

// All or nothing: one frame without a place gives no page. The frames are tried in the order
// given, without sorting.
std::optional<AtlasPage> fillPage(int index, QSize size, const std::vector<AtlasFrame>& frames) {
    AtlasPage page(index, size);
    for (const AtlasFrame& frame : frames) {
        if (!page.placeFrame(frame))
            return std::nullopt;
    }
    return page;
}

/// Halves a page's sides, together and apart, for as long as its frames still fit.
class PageSizeSearch {
public:
    PageSizeSearch(const std::vector<AtlasFrame>& frames, QSize textureSize)
        : m_frames(frames), m_textureSize(textureSize) {}

    /// The texture's size when nothing from `trySize` down holds the frames.
    QSize findMinPageSize(QSize trySize) {
        const std::pair key(trySize.width(), trySize.height());
        // Different orders of halving lead to the same size, so each result is kept and a size is
        // packed only once. The recursion ends because every step halves a side.
        if (!m_found.contains(key))
            m_found.emplace(key, search(trySize));
        return m_found.at(key);
    }

private:
    QSize search(QSize trySize) {
        // The full size stands for "does not fit". As no candidate has a larger area, it never
        // displaces one that holds the frames.
        if (std::min(trySize.width(), trySize.height()) < kSmallestPageSide || !fillPage(0, trySize, m_frames))
            return m_textureSize;
        const auto smaller = [](QSize best, QSize other) { return areaOf(other) < areaOf(best) ? other : best; };
        // Both sides are halved first, then each alone from the best size so far. If a 1024x1024
        // page can go down to 512x512 and 256x512 but no further, the result is 256x512. On equal
        // areas the earlier candidate stays.
        const QSize best = smaller(trySize, findMinPageSize({trySize.width() / 2, trySize.height() / 2}));
        const QSize lower = findMinPageSize({best.width(), best.height() / 2});
        const QSize narrower = findMinPageSize({best.width() / 2, best.height()});
        return smaller(smaller(best, lower), narrower);
    }

    const std::vector<AtlasFrame>& m_frames;
    QSize m_textureSize;
    std::map<std::pair<int, int>, QSize> m_found;
};

// For a side of 1024 and 200 used, it goes to 512 and 256 and stops, since 128 is too short.
// `used` must be above 0, or the loop would never end.
int halvedToHold(int side, int used) {
    while (side / 2 >= used)
        side /= 2;
    return side;
}

QString sizeText(QSize size) {
    return QString("%1x%2").arg(size.width()).arg(size.height());
}

} // namespace

int AtlasPacker::sideForAll(std::vector<AtlasFrame> frames) {
    std::erase_if(frames, [](const AtlasFrame& frame) { return frame.size.isEmpty(); });
    int longest = 1;
    double area = 0;
    for (const AtlasFrame& frame : frames) {
        longest = std::max({longest, frame.size.width(), frame.size.height()});
        area += static_cast<double>(areaOf(frame.size));
    }
    // No smaller square can do, so the search starts here: four frames of 100x100 have an area of
    // 40000 with the root 200, which rounds up to 256. The side then doubles until one page is
    // enough. Without frames the result is 1.
    unsigned side = std::bit_ceil(std::max(static_cast<unsigned>(longest), static_cast<unsigned>(std::sqrt(area))));
    const auto pagesOf = [&](int length) { return AtlasPacker({length, length}).pack(frames, PackMode::KeepSize); };
    while (pagesOf(static_cast<int>(side)).size() > 1)
        side *= 2;
    return static_cast<int>(side);
}

Status AtlasPacker::selecting(const std::vector<AtlasFrame>& frames, const DescribeImage& describe) const {
    for (const AtlasFrame& frame : frames) {
        QString problem;
        // A frame fits if bounding it by the texture changes neither side. Turning is not
        // considered: 300x100 is refused for a texture of 200x400. Only the first problem is
        // returned.
        if (frame.size.isEmpty())
            problem = "Cannot read the picture " + frame.path;
        else if (frame.size.boundedTo(m_textureSize) != frame.size)
            problem =
                QString("Size of the frame \"%1\" = %2 and size of the texture = %3\nIncrease the size of the texture.")
                    .arg(QFileInfo(frame.path).baseName(), sizeText(frame.size), sizeText(m_textureSize));
        if (!problem.isEmpty())
            return failure(describe ? problem + describe(frame.imageId) : problem);
    }
    return {};
}

std::vector<AtlasPage> AtlasPacker::pack(std::vector<AtlasFrame> frames, PackMode mode, int firstPageNumber) const {
    sort(frames);
    std::vector<AtlasPage> pages;
    for (const AtlasFrame& frame : frames) {
        // `placeFrame` places the frame as well as testing it, and `none_of` stops at the first
        // page that accepts, so no frame lands on two pages. New pages are numbered on from
        // `firstPageNumber`.
        if (std::ranges::none_of(pages, [&](AtlasPage& page) { return page.placeFrame(frame); }))
            pages.emplace_back(firstPageNumber + static_cast<int>(pages.size()), m_textureSize).placeFrame(frame);
    }
    if (!pages.empty() && mode != PackMode::KeepSize)
        shrink(pages.back(), mode);
    return pages;
}

void AtlasPacker::sort(std::vector<AtlasFrame>& frames) const {
    if (m_order == SortOrder::AsGiven)
        return;
    // Not std::sort: `ByLargerSide` is no strict weak order, and how ties fall decides the atlases, which an
    // incremental export compares with those of earlier runs.
    QT_WARNING_PUSH
    QT_WARNING_DISABLE_DEPRECATED
    qSort(frames.begin(), frames.end(),
          [this](const AtlasFrame& a, const AtlasFrame& b) { return goesFirst(a.size, b.size, m_order); });
    QT_WARNING_POP
}

void AtlasPacker::shrink(AtlasPage& page, PackMode mode) const {
    const QSize used = page.usedSize();
    // Repacking is worth trying only if the frames leave at least half of one side unused. The
    // page is replaced only once the new one holds all frames.
    if (m_textureSize.width() / 2 >= used.width() || m_textureSize.height() / 2 >= used.height()) {
        const QSize smallest = PageSizeSearch(page.frames(), m_textureSize).findMinPageSize(m_textureSize);
        if (std::optional<AtlasPage> repacked = fillPage(page.index(), smallest, page.frames()))
            page = std::move(*repacked);
    }
    // Halving starts from the texture's size, so each side stays that size divided by a power of
    // two. With 300x200 used of 1024x1024 the page becomes 512x256, or 512x512 when it has to be
    // square.
    const int width = halvedToHold(m_textureSize.width(), page.usedSize().width());
    const int height = halvedToHold(m_textureSize.height(), page.usedSize().height());
    const int side = std::max(width, height);
    page.setSize(mode == PackMode::ShrinkSquare ? QSize(side, side) : QSize(width, height));
}

} // namespace tessarine::exporting
