/*
 * Gives the input as "app.icf" to two readers: the viewer's device settings and the editor's
 * options. The editor's side then changes a value, writes the file and reads it again with a fresh
 * object.
 */
#include "project/settings/AppIcfOptions.h"
#include "tests/fuzz/targets/Targets.h"
#include "tests/support/qt/Fakes.h"
#include "tests/support/qt/QtTesting.h"
#include "viewer/app/DeviceSettings.h"
#include "viewer/media/GameConfig.h"

namespace tessarine::fuzz {

void icf(std::string_view input) {
    const test::TemporaryFolder folder;
    folder.write("app.icf", input);

    std::vector<std::string> errors;
    std::ignore = viewer::DeviceSettings().loadIni(folder.write("viewer.xml", "<viewer><default/></viewer>"),
                                                   viewer::GameConfig::load(folder.path()), errors);

    test::RecordingPrompts prompts;
    level::AppIcfOptions options;
    options.readEditorOptions(fromPath(folder.path()), "Game");
    std::ignore = options.fontFiles();
    // After this the width is known whatever the input said, while the height is still what was
    // read. The check below thus covers one value that was set and one that was carried over.
    options.winWidth = 640;
    ASSERT_TRUE(options.writeEditorOptions(prompts));

    level::AppIcfOptions again;
    again.readEditorOptions(fromPath(folder.path()), "Game");
    EXPECT_EQ(again.winWidth, options.winWidth);
    EXPECT_EQ(again.winHeight, options.winHeight);
}

} // namespace tessarine::fuzz
