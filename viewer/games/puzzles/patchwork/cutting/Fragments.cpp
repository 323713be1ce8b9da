/*
 * Splits a template's pixels into numbered areas. Pixels are first sorted into clear, white and
 * seam; the clear ones are labelled by connected area, the seams go to the area nearest to them,
 * and last the boxes and neighbours are measured. The steps share the map's labels and depend on
 * their order: the seam search needs at least one area, and the measuring uses labels as indexes,
 * so no seam may remain by then.
 */
#include "viewer/games/puzzles/patchwork/cutting/Fragments.h"

#include <algorithm>

namespace tessarine::viewer::patchwork {
namespace {

// Transparent must stay first: a new list of classes is filled with zeros, and classify changes
// only the opaque and the lone pixels in it.
enum class PixelClass : std::uint8_t { Transparent, White, Seam };
using Classes = std::vector<PixelClass>;

constexpr int kSeam = -1;
constexpr std::uint8_t kFull = 255;
constexpr std::uint8_t kLeastOpaque = 128;
/// A template that is noise would otherwise use up the memory.
constexpr int kMostFragments = 4096;
constexpr std::int64_t kMostPixelsInPortions = 64 << 20;

Classes classify(const Bitmap& pattern) {
    const int width = pattern.width;
    Classes classes(pattern.data.size() / Bitmap::kRgba);
    const std::uint8_t* pixel = pattern.data.data();
    for (PixelClass& each : classes) {
        // The bitwise and is 255 only if all three colours are: 255, 255, 254 gives 254 and makes
        // a seam. An alpha of 127 still counts as transparent.
        if (pixel[Bitmap::kAlpha] >= kLeastOpaque)
            each = (pixel[0] & pixel[1] & pixel[2]) == kFull ? PixelClass::White : PixelClass::Seam;
        pixel += Bitmap::kRgba;
    }
    const auto isClear = [&](int x, int y) {
        return pattern.contains(x, y) && classes[y * width + x] == PixelClass::Transparent;
    };
    // A clear pixel with no clear one beside it becomes seam rather than a fragment of its own.
    // Changing it in place is harmless: none of its neighbours was clear, so no other answer
    // depends on it.
    for (int y = 0; y < pattern.height; ++y) {
        for (int x = 0; x < width; ++x) {
            if (isClear(x, y) && !isClear(x + 1, y) && !isClear(x, y + 1) && !isClear(x - 1, y) && !isClear(x, y - 1))
                classes[y * width + x] = PixelClass::Seam;
        }
    }
    return classes;
}

/// Labels that have turned out to be one area.
class Unions {
public:
    int add() {
        m_parents.push_back(count());
        return m_parents.back();
    }
    [[nodiscard]] int count() const { return static_cast<int>(m_parents.size()); }
    int rootOf(int label) {
        // Each label passed is put under its grandparent, which shortens later searches: with 3
        // under 2 under 1 under 0, label 3 ends up under 1.
        while (m_parents[label] != label)
            label = m_parents[label] = m_parents[m_parents[label]];
        return label;
    }
    void merge(int label, int into) {
        const int root = rootOf(into);
        m_parents[rootOf(label)] = root;
    }

private:
    std::vector<int> m_parents;
};

/// Numbers the areas from 0, the white one first, and gives their count.
int labelAreas(FragmentMap& map, const Classes& classes, bool hasWhite) {
    Unions unions;
    // Takes label 0 for white before the scan can. Only clear pixels are merged, so it stays a
    // root and, as the first one, gets number 0.
    if (hasWhite)
        unions.add();
    map.labels.assign(classes.size(), kSeam);
    for (int y = 0, at = 0; y < map.height; ++y) {
        for (int x = 0; x < map.width; ++x, ++at) {
            if (classes[at] == PixelClass::White)
                map.labels[at] = 0;
            if (classes[at] != PixelClass::Transparent)
                continue;
            const int left = x > 0 && classes[at - 1] == classes[at] ? map.labels[at - 1] : kSeam;
            const int above = y > 0 && classes[at - map.width] == classes[at] ? map.labels[at - map.width] : kSeam;
            map.labels[at] = left != kSeam ? left : above != kSeam ? above : unions.add();
            // The two arms of a U start with different labels; where they meet, left and above
            // differ and are merged. Left is a real label here, as otherwise the pixel would have
            // taken the one above.
            if (above != kSeam && above != map.labels[at])
                unions.merge(left, above);
        }
    }
    std::vector<int> numbers(unions.count());
    int count = 0;
    // Roots are numbered without gaps: if label 1 went under 2, the roots 0, 2 and 3 become 0, 1
    // and 2, and label 1 gets 1 by way of its root.
    for (int label = 0; label < unions.count(); ++label) {
        if (unions.rootOf(label) == label)
            numbers[label] = count++;
    }
    for (int& label : map.labels)
        label = label == kSeam ? kSeam : numbers[unions.rootOf(label)];
    return count;
}

/// Finds the area nearest to a pixel of a seam in constant time, whatever the seam's width.
class SeamSearch {
public:
    explicit SeamSearch(const FragmentMap& map)
        : m_width(map.width), m_height(map.height), m_radius(map.labels.size()), m_below(map.labels.size()),
          m_before(map.labels.size()) {
        // A radius is the larger of the steps across and down to the nearest area. This sweep sees
        // only areas reached from the left or above; the one from the far corner adds the rest.
        for (int y = 0, at = 0; y < m_height; ++y) {
            for (int x = 0; x < m_width; ++x, ++at) {
                const bool isSeam = map.labels[at] == kSeam;
                m_radius[at] = isSeam ? radiusVia(x, y, -1) : 0;
                m_before[at] = narrow(!isSeam ? x : x > 0 ? m_before[at - 1] : -kFar);
            }
        }
        for (int y = m_height - 1, at = m_width * m_height - 1; y >= 0; --y) {
            for (int x = m_width - 1; x >= 0; --x, --at) {
                const bool isSeam = map.labels[at] == kSeam;
                m_radius[at] = isSeam ? std::min(m_radius[at], radiusVia(x, y, 1)) : 0;
                m_below[at] = narrow(!isSeam ? y : y + 1 < m_height ? m_below[at + m_width] : kFar);
            }
        }
    }

    /// In the smallest square around the pixel that holds any: the topmost of the column furthest right.
    [[nodiscard]] int nearest(int x, int y) const {
        // Nothing but seam lies within the square's border, so only the border is searched, its
        // right side first. Take (5, 5) with radius 2: if column 7 has no area in rows 3 to 7,
        // those two rows are followed leftward from it. If they give columns 4 and 6, column 6
        // wins, and its topmost area pixel is in row 7.
        const int radius = m_radius[y * m_width + x];
        const int top = std::max(y - radius, 0) * m_width;
        const int right = std::min(x + radius, m_width - 1);
        int column = right;
        if (m_below[top + right] > y + radius) {
            column = x - radius;
            for (const int row : {y - radius, y + radius}) {
                if (row >= 0 && row < m_height)
                    column = std::max<int>(column, m_before[row * m_width + right]);
            }
        }
        return m_below[top + column] * m_width + column;
    }

private:
    // More than any row plus a radius: with sides of kMaxSide at most, these add up to 2 *
    // kMaxSide - 2. So a column with no area below never seems to be within reach.
    static constexpr int kFar = 2 * Bitmap::kMaxSide - 1;

    static std::int16_t narrow(int value) { return static_cast<std::int16_t>(value); }
    /// By way of the neighbours that a sweep has passed: those before the pixel, or those after it.
    [[nodiscard]] std::int16_t radiusVia(int x, int y, int side) const {
        int least = kFar;
        for (const auto& [col, row] : {std::pair{x + side, y}, {x - 1, y + side}, {x, y + side}, {x + 1, y + side}}) {
            if (col >= 0 && row >= 0 && col < m_width && row < m_height)
                least = std::min(least, m_radius[row * m_width + col] + 1);
        }
        return narrow(least);
    }

    int m_width;
    int m_height;
    /// For each pixel: that square's radius, and the next pixel of an area from it downward and to the left.
    std::vector<std::int16_t> m_radius;
    std::vector<std::int16_t> m_below;
    std::vector<std::int16_t> m_before;
};

void shareOutSeams(FragmentMap& map) {
    // The search answers with pixels that were areas when it was built, so the labels written
    // below cannot carry an area further.
    const SeamSearch search(map);
    for (int y = 0, at = 0; y < map.height; ++y) {
        for (int x = 0; x < map.width; ++x, ++at) {
            if (map.labels[at] == kSeam)
                map.labels[at] = map.labels[search.nearest(x, y)];
        }
    }
}

void introduce(FragmentMap& map, int one, int other) {
    std::vector<int>& known = map.fragments[one].neighbours;
    // The list stays sorted and free of doubles. The second call enters the other direction, and
    // the third finds the pair known and ends it.
    if (const auto place = std::ranges::lower_bound(known, other); place == known.end() || *place != other) {
        known.insert(place, other);
        introduce(map, other, one);
    }
}

void survey(FragmentMap& map) {
    for (int y = 0, at = 0; y < map.height; ++y) {
        for (int x = 0; x < map.width; ++x, ++at) {
            const int label = map.labels[at];
            Fragment& fragment = map.fragments[label];
            fragment.left = std::min(fragment.left, x);
            fragment.top = std::min(fragment.top, y);
            fragment.right = std::max(fragment.right, x);
            fragment.bottom = y;
            if (x > 0 && map.labels[at - 1] != label)
                introduce(map, label, map.labels[at - 1]);
            if (y > 0 && map.labels[at - map.width] != label)
                introduce(map, label, map.labels[at - map.width]);
        }
    }
}

} // namespace

Result<FragmentMap> findFragments(const Bitmap& pattern) {
    FragmentMap map{pattern.width, pattern.height};
    const Classes classes = classify(pattern);
    const bool hasWhite = std::ranges::find(classes, PixelClass::White) != classes.end();
    const int count = labelAreas(map, classes, hasWhite);
    if (count == 0)
        return Failure{"the template has neither transparent nor white areas"};
    if (count > kMostFragments)
        return Failure{"the template has more than " + std::to_string(kMostFragments) + " areas"};
    map.fragments.resize(count);
    map.fragments.front().white = hasWhite;
    shareOutSeams(map);
    survey(map);
    // Boxes are counted, not areas, as the images are rectangles: a ring counts what it encloses
    // as well.
    std::int64_t pixels = 0;
    for (const Fragment& fragment : map.fragments)
        pixels += fragment.width() * fragment.height();
    if (pixels > kMostPixelsInPortions)
        return Failure{"the portions of the template would be too large"};
    return map;
}

} // namespace tessarine::viewer::patchwork
