/*
 * Smooths, pushes and carries quantities on a grid of cells. Transport takes two passes: trace()
 * records in m_spots where the flow takes each cell and forward() spreads the contents there, then
 * trace() with the opposite reach finds where they come from and a pull fetches them. Each pass
 * relies on the trace just before it, since m_spots is overwritten. m_scratch serves by turns as
 * output, snapshot and curl, so its contents do not outlast an operation.
 */
#include "viewer/widgets/effects/smoke/FluidGrid.h"

#include <algorithm>
#include <cmath>

namespace tessarine::viewer {
namespace {

// Slightly more than 1, so that a point at the limit still has a column to its right: a width of
// 100 gives 98.9999, hence column 98 and its neighbour 99.
constexpr float kLimitInset = 1.0001F;
constexpr std::size_t kCorners = 4;

/// What is not a number ends at 0.
float reflected(float position, float limit) {
    // Mirrors once. With a limit of 98.9999, 103 comes back to about 95, while 250 would land
    // below 0.
    if (position < 0)
        position = -position;
    else if (position > limit)
        position = limit - (position - limit);
    // Catches what is still outside after one reflection: 250 ends at 0, and -200 at the limit.
    return position > 0 ? std::min(position, limit) : 0;
}

} // namespace

// The order of the members matters: makeField() needs both sides, and m_spots takes its size from
// m_scratch.
FluidGrid::FluidGrid(int width, int height)
    : m_width(width), m_height(height), m_limitX(static_cast<float>(width) - kLimitInset),
      m_limitY(static_cast<float>(height) - kLimitInset), m_cornerOffsets{0, 1, width, width + 1},
      m_scratch(makeField()), m_totals(makeField()), m_formerFlow{makeField(), makeField()}, m_spots(m_scratch.size()) {
}

// Expects a point from 0 to the limits. The weights add up to 1: at (2.25, 3.5) they are 0.375,
// 0.125, 0.375 and 0.125.
inline FluidGrid::Spot FluidGrid::spotAt(float x, float y) const {
    const int column = static_cast<int>(x);
    const int row = static_cast<int>(y);
    const float fx = x - static_cast<float>(column);
    const float fy = y - static_cast<float>(row);
    return {index(column, row), {(1 - fx) * (1 - fy), fx * (1 - fy), (1 - fx) * fy, fx * fy}};
}

void FluidGrid::addBilinear(Field& field, float x, float y, float amount) const {
    if (x < 0 || y < 0 || x > m_limitX || y > m_limitY)
        return;
    const Spot spot = spotAt(x, y);
    for (std::size_t k = 0; k < kCorners; ++k)
        field[spot.cell + m_cornerOffsets[k]] += amount * spot.weights[k];
}

void FluidGrid::diffuse(Field& field, float rate) {
    for (int y = 0; y < m_height; ++y) {
        for (int x = 0; x < m_width; ++x) {
            // A neighbour that does not exist counts as the cell itself.
            const float around = field[index(std::max(x - 1, 0), y)] + field[index(std::min(x + 1, m_width - 1), y)] +
                                 field[index(x, std::max(y - 1, 0))] + field[index(x, std::min(y + 1, m_height - 1))];
            const float own = field[index(x, y)];
            // Written to a second field so that later cells still read the old values. With a rate
            // of 0.1, a lone 1 becomes 0.6 and gives 0.1 to each of four neighbours; above 0.25 it
            // would fall below 0.
            m_scratch[index(x, y)] = own + rate * (around - 4 * own);
        }
    }
    field.swap(m_scratch);
}

// Both cells of a pair get the same push. The last row gets none sideways and the last column none
// downward.
void FluidGrid::pressureAccel(Flow& flow, const Field& pressure, float rate) const {
    for (int y = 0; y < m_height - 1; ++y) {
        for (int cell = index(0, y); cell < index(m_width - 1, y); ++cell) {
            const float rightward = rate * (pressure[cell] - pressure[cell + 1]);
            flow.u[cell] += rightward;
            flow.u[cell + 1] += rightward;
            const float downward = rate * (pressure[cell] - pressure[cell + m_width]);
            flow.v[cell] += downward;
            flow.v[cell + m_width] += downward;
        }
    }
}

void FluidGrid::vorticity(Flow& flow, float rate) {
    constexpr float kLeastGradient = 0.000001F;
    const auto forInnerCells = [this](int margin, auto visit) {
        for (int y = margin; y < m_height - margin; ++y) {
            for (int cell = index(margin, y); cell < index(m_width - margin, y); ++cell)
                visit(cell);
        }
    };
    // Kept apart from the flow, so that the second pass can change the flow without disturbing the
    // curl it reads.
    Field& curl = m_scratch;
    forInnerCells(1, [&](int cell) {
        curl[cell] = (flow.u[cell + m_width] - flow.u[cell - m_width]) / 2 - (flow.v[cell + 1] - flow.v[cell - 1]) / 2;
    });
    // One cell further in than the curl, because the outermost cells of m_scratch still hold older
    // values. A side shorter than 5 leaves nothing to do.
    forInnerCells(2, [&](int cell) {
        const float gx = (std::abs(curl[cell + 1]) - std::abs(curl[cell - 1])) / 2;
        const float gy = (std::abs(curl[cell + m_width]) - std::abs(curl[cell - m_width])) / 2;
        // The small addend prevents a division by zero where the curl is even.
        const float length = std::sqrt(gx * gx + gy * gy) + kLeastGradient;
        flow.u[cell] -= rate * (gy / length) * curl[cell];
        flow.v[cell] += rate * (gx / length) * curl[cell];
    });
}

void FluidGrid::trace(const Flow& flow, float reach) {
    for (int y = 0; y < m_height; ++y) {
        for (int x = 0; x < m_width; ++x) {
            const int cell = index(x, y);
            const float u = flow.u[cell];
            const float v = flow.v[cell];
            m_spots[cell] = u == 0 && v == 0 ? Spot()
                                             : spotAt(reflected(static_cast<float>(x) + reach * u, m_limitX),
                                                      reflected(static_cast<float>(y) + reach * v, m_limitY));
        }
    }
}

void FluidGrid::forward(Field& field) {
    // Amounts come from this snapshot, so what arrives in a cell during the pass is not carried on
    // a second time.
    m_scratch = field;
    for (std::size_t cell = 0; cell < m_spots.size(); ++cell) {
        const Spot& target = m_spots[cell];
        const float amount = m_scratch[cell];
        if (target.cell < 0 || amount == 0)
            continue;
        float moved = 0;
        for (std::size_t k = 0; k < kCorners; ++k) {
            const float part = amount * target.weights[k];
            field[target.cell + m_cornerOffsets[k]] += part;
            moved += part;
        }
        // Takes off the sum of the parts and not the amount itself, so that rounding in the
        // weights does not change the total.
        field[cell] -= moved;
    }
}

// Each cell that has a spot collects from the four cells around it, and what it gains is taken
// from them, so the total stays. `share` scales what a giving cell yields.
template <typename Share>
void FluidGrid::pullFromSpots(Field& field, Share share) {
    m_scratch = field;
    for (std::size_t cell = 0; cell < m_spots.size(); ++cell) {
        const Spot& source = m_spots[cell];
        if (source.cell < 0)
            continue;
        float gained = 0;
        for (std::size_t k = 0; k < kCorners; ++k) {
            const int from = source.cell + m_cornerOffsets[k];
            const float part = source.weights[k] * share(from) * m_scratch[from];
            field[from] -= part;
            gained += part;
        }
        field[cell] += gained;
    }
}

// Several cells together may draw more than a cell holds, which suits the components of a
// velocity, as they may be negative.
void FluidGrid::reverseSimple(Field& field) {
    pullFromSpots(field, [](int) { return 1.0F; });
}

void FluidGrid::reverseNormalised(Field& field) {
    std::ranges::fill(m_totals, 0.0F);
    for (const Spot& source : m_spots) {
        for (std::size_t k = 0; k < kCorners && source.cell >= 0; ++k)
            m_totals[source.cell + m_cornerOffsets[k]] += source.weights[k];
    }
    // Demands that add up to 2 are halved, and those of 1 or less stay as they are, so no cell is
    // overdrawn.
    for (float& total : m_totals)
        total = 1 / std::max(total, 1.0F);
    pullFromSpots(field, [this](int from) { return m_totals[from]; });
}

void FluidGrid::advect(Field& field, const Flow& flow, float reach) {
    if (reach == 0)
        return;
    trace(flow, reach);
    forward(field);
    trace(flow, -reach);
    reverseNormalised(field);
}

void FluidGrid::advectFlow(Flow& flow, float reach) {
    if (reach != 0) {
        // Both traces need the flow as it was, while the passes between them already change u and
        // v.
        m_formerFlow = flow;
        trace(m_formerFlow, reach);
        forward(flow.u);
        forward(flow.v);
        trace(m_formerFlow, -reach);
        reverseSimple(flow.u);
        reverseSimple(flow.v);
    }
    // Makes the borders point into the grid, even when the reach is 0 and nothing was carried.
    const auto turnInward = [](float& first, float& last) {
        first = std::abs(first);
        last = -std::abs(last);
    };
    for (int y = 0; y < m_height; ++y)
        turnInward(flow.u[index(0, y)], flow.u[index(m_width - 1, y)]);
    for (int x = 0; x < m_width; ++x)
        turnInward(flow.v[index(x, 0)], flow.v[index(x, m_height - 1)]);
}

} // namespace tessarine::viewer
