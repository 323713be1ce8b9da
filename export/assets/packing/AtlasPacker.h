#pragma once

#include "common/files/Result.h"
#include "export/assets/packing/AtlasPage.h"

#include <functional>
#include <vector>

namespace tessarine::exporting {

enum class SortOrder { ByHeight, ByWidth, ByLargerSide, ByPerimeter, AsGiven };

/// What becomes of the last page, which is rarely full.
enum class PackMode { KeepSize, ShrinkSquare, ShrinkRect };

/// Places a group of frames on as few pages as first fit allows. It works on sizes alone.
class AtlasPacker {
public:
    /// More lines about a resource for a message, each beginning with a line break.
    using DescribeImage = std::function<QString(int imageId)>;

    /// The title under which a failure of `selecting` is shown.
    static constexpr char kSelectingTitle[] = "Packing - Selecting";

    /// The side of the smallest square page that holds all of them together.
    [[nodiscard]] static int sideForAll(std::vector<AtlasFrame> frames);

    explicit AtlasPacker(QSize textureSize, SortOrder order = SortOrder::ByLargerSide)
        : m_textureSize(textureSize), m_order(order) {}

    /// Fails for the first frame that cannot be read or is larger than a page.
    Status selecting(const std::vector<AtlasFrame>& frames, const DescribeImage& describe = {}) const;

    /// The pages for frames that `selecting` has passed, numbered from `firstPageNumber`.
    [[nodiscard]] std::vector<AtlasPage> pack(std::vector<AtlasFrame> frames, PackMode mode,
                                              int firstPageNumber = 0) const;

private:
    void sort(std::vector<AtlasFrame>& frames) const;
    void shrink(AtlasPage& page, PackMode mode) const;

    QSize m_textureSize;
    SortOrder m_order;
};

} // namespace tessarine::exporting
