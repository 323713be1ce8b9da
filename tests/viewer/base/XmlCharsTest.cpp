/*
 * Checks that stripping markup characters, quotes and slashes leaves the other characters in
 * order.
 */
#include "viewer/base/XmlChars.h"

#include <gtest/gtest.h>

namespace tessarine::viewer {
namespace {

TEST(RemoveXmlChars, KeepsAllOthers) {
    std::string text = "a<b>/c&\"d'";
    removeXmlChars(text);
    EXPECT_EQ(text, "abcd");
}

} // namespace
} // namespace tessarine::viewer
