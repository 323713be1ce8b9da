#pragma once

#include <algorithm>
#include <optional>
#include <span>
#include <vector>

namespace tessarine::viewer {

/// The columns, or the rows, of a table, and the window that moves over them. A "line" is one column or row, and
/// positions count from the window's first edge.
class TableAxis {
public:
    /// Which line is to become the first in the window.
    enum class Step { First, Nearest, Back, Forward, PageBack, PageForward, Last, Current };

    /// What is no size counts as 0.
    void setSizes(std::span<const float> sizes);
    [[nodiscard]] int count() const { return static_cast<int>(m_edges.size()) - 1; }
    [[nodiscard]] float size(int line) const { return static_cast<float>(edge(line + 1) - edge(line)); }
    /// Up to the end of the last line in use.
    [[nodiscard]] float content() const { return static_cast<float>(edge(last + 1)); }
    /// How many lines go round in a loop: those in use, however many more the table has room for.
    [[nodiscard]] int lap() const { return loop && last >= 0 ? last + 1 : count(); }
    /// The same line on the first lap.
    [[nodiscard]] int inLap(int line) const { return loop ? line % std::max(lap(), 1) : line; }
    /// How far the window can scroll.
    [[nodiscard]] float range() const { return content() - window; }
    /// The part of a further line that the window shows.
    [[nodiscard]] float extra() const { return fixed ? size(0) * fraction : 0; }

    /// Where a line is drawn, which in a looping table may be behind the last.
    [[nodiscard]] float position(int line) const;
    [[nodiscard]] float unwrappedPosition(int line) const { return static_cast<float>(edge(line) - offset - centring); }
    [[nodiscard]] bool isInView(int line) const;
    /// Costs no more than the lines that it finds.
    [[nodiscard]] std::vector<int> linesInView() const;
    [[nodiscard]] std::optional<int> lineAt(float point) const;

    /// Kept on the content. Stepping back past the start of a loop also moves the offset to the next lap.
    [[nodiscard]] int step(Step kind);
    /// The line itself, or the first of the last page. Of a loop any line can be the first.
    [[nodiscard]] int clamp(int line);
    /// Aims at the first line.
    void updateTarget();
    /// Brings the offset of a loop back into its lap, and tells by how much it moved.
    float wrapOffset();
    /// Stands at the first line at once.
    void jump();
    /// Moves toward the target, never past it.
    void fly(float distance);

    /// The lines that the window holds whole, as they are now and as they were set up.
    int visible = 1;
    int initialVisible = 1;
    float fraction = 0;
    float window = 0;
    float centring = 0;
    /// The highest line in use, and the highest that holds any cell; -1 for none.
    int last = -1;
    int lastWithCell = -1;
    int first = 0;
    float offset = 0;
    float target = 0;
    bool fixed = true;
    bool loop = false;
    /// Replaces the sizes that would be computed.
    std::vector<float> customSizes;

private:
    [[nodiscard]] double edge(int line) const;
    /// The line that covers a distance from the start of the content; `count` beyond the end.
    [[nodiscard]] int lineAtDistance(double distance) const;
    [[nodiscard]] int nearest() const;

    std::vector<double> m_edges{0};
};

} // namespace tessarine::viewer
