/*
 * Checks that a vector is stretched along its own direction, {3, -4} of length 5 becoming {6, -8},
 * and that a zero vector stays zero.
 */
#include "viewer/games/common/VectorLength.h"

#include <gtest/gtest.h>

namespace tessarine::viewer {
namespace {

TEST(VectorLength, IsSetAlongTheDirectionIfThereIsOne) {
    for (auto [vector, expected] : {std::pair{GVec2f{3, -4}, GVec2f{6, -8}}, {{}, {}}}) {
        setLength(vector, 10);
        EXPECT_EQ(vector, expected);
    }
}

} // namespace
} // namespace tessarine::viewer
