/*
 * Runs every stored fuzz input through its target as an ordinary test. Each folder of inputs
 * becomes one test case, and its name selects the function to call.
 */
#include "common/files/Files.h"
#include "tests/fuzz/targets/Targets.h"
#include "tests/support/files/TestFolders.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <iostream>
#include <map>

namespace tessarine::fuzz {
namespace {

namespace fs = std::filesystem;

// A folder's name must be a key here, or at() throws in the test.
const std::map<std::string, void (*)(std::string_view)> kTargets{FUZZ_TARGETS};

fs::path inputsFolder() {
    return test::sourceFolder() / "tests/fuzz/inputs";
}

std::vector<std::string> inputFolderNames() {
    std::vector<std::string> names;
    for (const fs::directory_entry& folder : fs::directory_iterator(inputsFolder()))
        names.push_back(folder.path().filename().string());
    return names;
}

using FuzzTarget = testing::TestWithParam<std::string>;

TEST_P(FuzzTarget, SurvivesItsSeedsAndWhatOnceBrokeIt) {
    // The name is printed before the target runs, so after a crash the last one is the culprit.
    for (const fs::directory_entry& file : fs::directory_iterator(inputsFolder() / GetParam())) {
        // Not a trace, which a crash would take with it.
        std::cerr << file.path().filename() << std::endl;
        const Result<std::string> input = readFile(file.path());
        ASSERT_TRUE(input) << input.reason();
        kTargets.at(GetParam())(*input);
    }
}

// GoogleTest takes only letters, digits and underscores in these names, which limits the names of
// the folders.
INSTANTIATE_TEST_SUITE_P(Every, FuzzTarget, testing::ValuesIn(inputFolderNames()),
                         [](const auto& each) { return each.param; });

} // namespace
} // namespace tessarine::fuzz
