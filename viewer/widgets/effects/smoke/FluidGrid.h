#pragma once

#include <array>
#include <vector>

namespace tessarine::viewer {

/// The operations of a fluid simulation on fields of one size. None of them allocates.
class FluidGrid {
public:
    /// A value for each cell, row by row.
    using Field = std::vector<float>;
    struct Flow {
        Field u;
        Field v;
    };

    /// Both are at least 2.
    FluidGrid(int width, int height);

    [[nodiscard]] int width() const { return m_width; }
    [[nodiscard]] int height() const { return m_height; }
    [[nodiscard]] int index(int x, int y) const { return x + y * m_width; }
    [[nodiscard]] Field makeField(float value = 0) const { return Field(index(0, m_height), value); }

    /// Shares an amount among the four cells around a point; nothing for a point outside.
    void addBilinear(Field& field, float x, float y, float amount) const;
    /// Moves each cell toward its neighbours.
    void diffuse(Field& field, float rate);
    /// Accelerates the flow from high pressure to low.
    void pressureAccel(Flow& flow, const Field& pressure, float rate) const;
    /// Strengthens the whirls.
    void vorticity(Flow& flow, float rate);
    /// Carries a quantity along the flow for `reach` times its speed. The total stays, and no cell gives more than it
    /// has.
    void advect(Field& field, const Flow& flow, float reach);
    /// Carries the flow along itself and turns it back at the borders.
    void advectFlow(Flow& flow, float reach);

private:
    /// The top left of the four cells around a point, and the share of each: that cell, right, below, below right.
    struct Spot {
        int cell = -1;
        std::array<float, 4> weights{};
    };

    [[nodiscard]] Spot spotAt(float x, float y) const;
    /// Where the flow takes each cell, mirrored at the borders. A cell at rest gets no spot.
    void trace(const Flow& flow, float reach);
    void forward(Field& field);
    template <typename Share>
    void pullFromSpots(Field& field, Share share);
    void reverseSimple(Field& field);
    void reverseNormalised(Field& field);

    int m_width;
    int m_height;
    /// Just short of the last column and row, so that a point always has four cells around it.
    float m_limitX;
    float m_limitY;
    std::array<int, 4> m_cornerOffsets;
    Field m_scratch;
    Field m_totals;
    Flow m_formerFlow;
    std::vector<Spot> m_spots;
};

} // namespace tessarine::viewer
