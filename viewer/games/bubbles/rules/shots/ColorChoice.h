#pragma once

#include "viewer/games/bubbles/rules/field/GroupFinder.h"
#include "viewer/games/bubbles/rules/shots/GBSPathQuery.h"

namespace tessarine::viewer::bubbles {

/// How far new bubbles favour the colours with which the player can pop something.
struct ColorWeights {
    /// 0 makes all colours equally likely, and 1 follows the openings alone.
    float gunK = 0;
    /// The least chance of a colour, as a part of the equal one.
    float gunA = 0;
};

/// The second generation's choice of a colour for every new bubble.
class ColorChoice {
public:
    explicit ColorChoice(GBSField& field)
        : m_field(field), m_finder(field), m_query(field, GBSPathQuery::Purpose::Prediction) {}

    /// One of the field's colours or `waitingColor`; 0 when there is none.
    [[nodiscard]] int getColor(GVec2f gun, ColorWeights weights, int waitingColor);
    /// For each colour, the number of cells in reach where it pops a group, times the bubbles that it pops there.
    [[nodiscard]] std::array<float, ColorSet::kHighest + 1> calcMatchGroups(GVec2f gun);

private:
    GBSField& m_field;
    GroupFinder m_finder;
    GBSPathQuery m_query;
    std::vector<Cell> m_tried;
};

} // namespace tessarine::viewer::bubbles
