/*
 * Makes a real Windows shortcut and shows that Qt looks through it until confineQt() runs, and
 * from then on neither finds its target nor lists it.
 */
#include "common/files/qt/ConfinedQt.h"
#include "common/files/qt/QtFiles.h"
#include "tests/support/qt/QtTesting.h"

#include <QDir>

#include <objbase.h>
#include <shlobj.h>

namespace tessarine {
namespace {

void makeShortcut(const QString& target, const QString& path) {
    IShellLinkW* link = nullptr;
    IPersistFile* file = nullptr;
    CoInitialize(nullptr);
    ASSERT_EQ(CoCreateInstance(CLSID_ShellLink, nullptr, CLSCTX_INPROC_SERVER, IID_IShellLinkW,
                               reinterpret_cast<void**>(&link)),
              S_OK);
    // The shell expects backslashes, hence make_preferred().
    EXPECT_EQ(link->SetPath(toPath(target).make_preferred().c_str()), S_OK);
    ASSERT_EQ(link->QueryInterface(IID_IPersistFile, reinterpret_cast<void**>(&file)), S_OK);
    // Nothing is on the disk until this Save().
    EXPECT_EQ(file->Save(toPath(path).make_preferred().c_str(), TRUE), S_OK);
    file->Release();
    link->Release();
}

TEST(ConfineQt, HasQtFollowNoShortcut) {
    const test::QtTemporaryFolder folder;
    folder.write("target", "bytes");
    folder.write("art/b.png", "");
    makeShortcut(folder / "target", folder / "art/a.lnk");
    // 5 is the length of "bytes", the target's content, so Qt does follow the shortcut at this
    // point. Without that the checks below would prove nothing, and the line must stay ahead of
    // confineQt().
    ASSERT_EQ(QFileInfo(folder / "art/a.lnk").size(), 5);
    confineQt();
    EXPECT_FALSE(QFileInfo::exists(folder / "art/a.lnk"));
    EXPECT_EQ(QFileInfo(folder / "art/a.lnk").absoluteFilePath(), QDir(folder.path()).absoluteFilePath("art/a.lnk"));
    EXPECT_THAT(QDir(folder / "art").entryList(QDir::Files), testing::ElementsAre("b.png"));
}

} // namespace
} // namespace tessarine
