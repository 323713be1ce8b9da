/*
 * Runs a table of resource names in several scripts through objectNameAfter and compares each
 * resulting object name as text.
 */
#include "levelcomposer/sceneview/ObjectName.h"

#include <gtest/gtest.h>

namespace tessarine::level {
namespace {

TEST(ObjectName, KeepsTheNameOfTheResourceReadable) {
    // Comma and space each become an underscore, so "crystal, blue" gets two in a row.
    const std::pair<const char*, const char*> cases[] = {
        {"crystal, blue", "crystal__blue"},
        {"a-b_c+1", "a-b_c+1"},
        {"Огонь анимация", "Ogon_animatsiya"},
        {"ключ #1", "klyuch__1"},
        {"щит їжака", "shchit_yizhaka"},
        {"café", "cafe"},
        {"鍵", ""},
        {"", ""},
    };
    for (const auto& [resource, name] : cases)
        EXPECT_EQ(objectNameAfter(resource).toStdString(), name) << resource;
}

} // namespace
} // namespace tessarine::level
