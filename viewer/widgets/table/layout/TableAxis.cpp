/*
 * Keeps the lines of one axis as running sums of their sizes, so finding the line at a distance is
 * a binary search. To scroll, `step` turns a request into a line fit for `first`, `updateTarget`
 * turns `first` into a distance, and `fly` moves `offset` toward it call by call, or `jump` at
 * once. In a loop, `offset` and `target` may run a lap ahead until they are folded back.
 */
#include "viewer/widgets/table/layout/TableAxis.h"

#include <algorithm>
#include <cmath>

namespace tessarine::viewer {

void TableAxis::setSizes(std::span<const float> sizes) {
    // The leading 0 stays, so line i lies between edges i and i + 1. As no size is negative, the
    // edges never fall, which the binary search relies on.
    m_edges.resize(1);
    for (const float each : sizes)
        m_edges.push_back(m_edges.back() + (std::isfinite(each) && each > 0 ? each : 0));
}

double TableAxis::edge(int line) const {
    return m_edges[static_cast<std::size_t>(std::clamp(line, 0, count()))];
}

int TableAxis::lineAtDistance(double distance) const {
    return std::max(static_cast<int>(std::ranges::upper_bound(m_edges, distance) - m_edges.begin()) - 1, 0);
}

float TableAxis::position(int line) const {
    const float plain = unwrappedPosition(line);
    // A line that is still in view stays there, however short the loop.
    const bool wraps = loop && range() < offset && edge(line) - centring < window && plain + size(line) <= 0;
    return wraps ? plain + content() : plain;
}

bool TableAxis::isInView(int line) const {
    const float start = std::ceil(position(line));
    return line >= 0 && line < count() && start > std::ceil(-size(line)) && start < std::ceil(window);
}

std::vector<int> TableAxis::linesInView() const {
    std::vector<int> lines;
    const auto collect = [&](double from, int end) {
        for (int line = lineAtDistance(from); line < end && edge(line) < from + window;
             line = lineAtDistance(edge(line + 1))) {
            if (isInView(line))
                lines.push_back(line);
        }
    };
    const double start = static_cast<double>(offset) + centring;
    // Lines drawn behind the last are found one lap back: with content 100, window 50 and offset
    // 80, this sweep covers -20 to 30. It ends at the line where the next sweep begins, so no line
    // is found twice.
    if (loop)
        collect(start - content(), lineAtDistance(start));
    collect(start, count());
    return lines;
}

std::optional<int> TableAxis::lineAt(float point) const {
    for (const int line : linesInView()) {
        if (point >= position(line) && point < position(line) + size(line))
            return line;
    }
    return std::nullopt;
}

int TableAxis::nearest() const {
    const int line = lineAtDistance(offset);
    if (line >= count())
        return 0;
    return size(line) / 2 < edge(line + 1) - offset ? line : line + 1;
}

int TableAxis::step(Step kind) {
    switch (kind) {
    case Step::First:
        break;
    case Step::Nearest:
        return clamp(nearest());
    case Step::Back:
        return clamp(first - 1);
    case Step::Forward:
        return clamp(first + 1);
    case Step::PageBack:
        return clamp(first - visible);
    case Step::PageForward:
        return clamp(first + visible);
    case Step::Last:
        return clamp(loop ? lap() : last);
    case Step::Current:
        return clamp(first);
    }
    return 0;
}

int TableAxis::clamp(int line) {
    if (last < 0)
        return 0;
    if (loop) {
        if (line >= 0)
            return line;
        offset += content();
        return line + lap();
    }
    if (fixed)
        return std::max(std::min(line, last + 1 - visible), 0);
    line = std::clamp(line, 0, last);
    while (line > 0 && content() - edge(line - 1) < window)
        --line;
    return line;
}

void TableAxis::updateTarget() {
    if (count() == 0) {
        target = 0;
        return;
    }
    const int laps = std::max(first, 0) / lap();
    target = static_cast<float>(laps * edge(lap()) + edge(first % lap()));
    // A lap comes off both at once, so the distance left to fly stays the same.
    if (content() <= target && content() <= offset) {
        target -= content();
        offset -= content();
        first %= lap();
    }
}

float TableAxis::wrapOffset() {
    float shift = 0;
    if (loop && (offset < 0 || offset >= content()))
        shift = offset < 0 ? content() : -content();
    offset += shift;
    return shift;
}

void TableAxis::jump() {
    if (loop && lap() > 0)
        first %= lap();
    updateTarget();
    offset = target;
}

void TableAxis::fly(float distance) {
    offset = offset < target ? std::min(offset + distance, target) : std::max(offset - distance, target);
    const float shift = wrapOffset();
    target += shift;
    // Left a lap ahead, the first line would send the next flight all the way round.
    if (shift < 0 && first >= lap())
        first -= lap();
}

} // namespace tessarine::viewer
