/*
 * Checks which stored tools get into the menu and how they are started. The fixture declares the
 * prompts and the starter before the menu, which works with these very objects: a test can set the
 * starter to fail later on.
 */
#include "common/ui/UtilitiesMenu.h"

#include "common/environment/Scripts.h"
#include "tests/support/qt/Fakes.h"
#include "tests/support/qt/QtTesting.h"

#include <QFile>

namespace tessarine {
namespace {

struct UtilitiesMenuTest : testing::Test {
    test::QtTemporaryFolder folder;
    test::RecordingPrompts prompts;
    test::RecordingStarter starter;
    UtilitiesMenu menu{prompts, starter, [] { return QStringList{"a b.png"}; }};
};

TEST_F(UtilitiesMenuTest, ListsTheStoredToolsThatExist) {
    QSettings store(folder / "store.ini", QSettings::IniFormat);
    store.setValue("editor_utilities",
                   QStringList{folder.write("one.exe", ""), folder / "gone.exe", folder.write("pack.tool.py", "")});
    // There are fewer names than tools. The third tool is therefore called after its file, up to
    // the first dot: "pack.tool.py" becomes "pack".
    store.setValue("editor_utilities_names", QStringList{"First"});

    ASSERT_TRUE(menu.createMenu(readUtilities(store)));
    ASSERT_EQ(menu.actions().size(), 2);
    EXPECT_EQ(menu.actions()[0]->text(), "First");
    EXPECT_EQ(menu.actions()[1]->text(), "pack");
    EXPECT_FALSE(menu.createMenu({{"", folder / "gone.exe"}}));
}

TEST_F(UtilitiesMenuTest, StartsProgramsAndScriptsOnly) {
    const QString program = folder.write(QString("tool") + kProgramSuffix, "");
    QFile::setPermissions(program, QFile::ReadOwner | QFile::ExeOwner);
    const QString script = folder.write("tool.py", "");
    // The first two are neither programs nor scripts and have to be passed over without a message,
    // as the final list of prompts shows.
    for (const QString& path : {folder.write("tool.vbs", ""), folder.write("notes", ""), program, script})
        menu.launchUtility(path);

    EXPECT_THAT(starter.calls,
                testing::ElementsAre(ProcessCall{program, {"a b.png"}, {}},
                                     ProcessCall{pythonInterpreter(), {script, "a b.png"}, folder.path()}));

    starter.failing = true;
    menu.launchUtility(program);
    menu.launchUtility(script);
    EXPECT_EQ(prompts.texts(),
              QStringList({"Asset Composer cannot be running!", "Viewer params editor is unable to launch!"}));
}

} // namespace
} // namespace tessarine
