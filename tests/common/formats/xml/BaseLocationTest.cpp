/*
 * Writes project files that spell the folder of their texts in different ways, and expects
 * findBase() to give the same kind of full path and a base name for each.
 */
#include "tests/support/qt/QtTesting.h"

#include "common/formats/xml/BaseLocation.h"

namespace tessarine {
namespace {

TEST(BaseLocation, IsTheSameHoweverTheProjectFileWritesIt) {
    const test::QtTemporaryFolder folder;
    // Expected is what follows the project's folder, then a space and the base name. Without
    // base_name the last folder, texts, supplies it; an empty base_name stays empty.
    const std::pair<const char*, const char*> cases[] = {
        {R"(path="base/texts" base_name="en")", "/base/texts en"},
        {R"(path="base\texts\" base_name="en")", "/base/texts en"},
        {R"(path=".\base/x/../texts")", "/base/texts texts"},
        {R"(path="" base_name="en")", " en"},
        {R"(path="" base_name="")", " "},
    };
    for (const auto& [attributes, expected] : cases) {
        const QString project = folder.write("game.ridova", QByteArray("<project><settings><string_resource ") +
                                                                attributes + "/></settings></project>");
        const Result<BaseLocation> base = findBase(project, Base::Texts);
        ASSERT_TRUE(base) << attributes;
        EXPECT_EQ(base->folder + ' ' + base->baseName, folder.path() + expected) << attributes;
        // The project has no element for resources, so there is nothing to find.
        EXPECT_FALSE(findBase(project, Base::Resources));
    }
}

} // namespace
} // namespace tessarine
