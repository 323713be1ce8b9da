#include "tests/support/qt/QtTesting.h"

#include "common/environment/Folders.h"
#include "common/ui/Icons.h"
#include "common/ui/ScreenFit.h"
#include "common/ui/SingleInstanceProcess.h"
#include "common/ui/StyleSheets.h"
#include "common/ui/Windows.h"

#include <QApplication>
#include <QDialogButtonBox>
#include <QDir>
#include <QLabel>
#include <QScreen>
#include <QSettings>
#include <QVBoxLayout>

namespace tessarine {
namespace {

TEST(Icons, EveryOneDrawsSomething) {
    const QFileInfoList files = QFileInfo(iconPath("save")).dir().entryInfoList({"*.svg"});
    ASSERT_FALSE(files.isEmpty());
    for (const QFileInfo& file : files) {
        const QImage picture = icon(file.completeBaseName()).pixmap(24).toImage();
        QImage blank = picture;
        blank.fill(Qt::transparent);
        EXPECT_NE(picture, blank) << file.fileName();
    }
}

TEST(StyleSheets, AreListedAndAppliedWithTheirPicturesResolved) {
    const QString shipped = systemDir();
    const test::QtTemporaryFolder folder;
    folder.write("qss/Dark.qss", QByteArrayLiteral("A{image:url(system/a.png)} B{image:url(b.png)}\0junk"));
    folder.write("qss/blue.qss", "");
    setSystemDir(folder.path());

    EXPECT_THAT(styleSheetNames(), testing::ElementsAre("none", "blue", "Dark"));
    applyStyleSheet("Dark");
    EXPECT_EQ(qApp->styleSheet(),
              "A{image:url(" + systemDir() + "/a.png)} B{image:url(" + programFolder() + "/b.png)}");
    applyStyleSheet("missing");
    EXPECT_EQ(qApp->styleSheet(), "");
    setSystemDir(shipped.chopped(1));
}

TEST(WindowPlace, IsRestoredOnlyWhereThereIsAScreen) {
    const test::QtTemporaryFolder folder;
    QSettings store(folder / "places.ini", QSettings::IniFormat);
    QWidget window;
    for (const auto& [stored, expected] : {std::pair(QPoint(30, 40), QPoint(30, 40)), {{90'000, 40}, {30, 40}}}) {
        store.setValue("pos", stored);
        restorePlace(window, store, {});
        EXPECT_EQ(window.pos(), expected);
    }
}

TEST(ScreenFit, ADialogLargerThanItsScreenKeepsItsButtonsThere) {
    keepDialogsOnScreen();
    QDialog dialog;
    auto* content = new QLabel("tall");
    auto* buttons = new QDialogButtonBox(QDialogButtonBox::Ok);
    auto* column = new QVBoxLayout(&dialog);
    column->addWidget(content);
    column->addWidget(buttons);
    content->setMinimumSize(200, 300);
    dialog.show();
    EXPECT_EQ(content->parentWidget(), &dialog);

    // It may also grow while it is open.
    content->setMinimumSize(3000, 3000);
    const QRect screen = dialog.screen()->availableGeometry();
    EXPECT_TRUE(test::waitUntil([&] { return content->parentWidget() != &dialog; }));
    EXPECT_TRUE(screen.contains(dialog.geometry()));
    EXPECT_TRUE(test::waitUntil([&] { return buttons->isVisible() && dialog.rect().contains(buttons->geometry()); }));
    EXPECT_TRUE(content->isVisible());
}

TEST(SingleInstanceProcess, RunsOneCopyAtATime) {
    SingleInstanceProcess launcher;
    EXPECT_FALSE(launcher.startOrActivate({"/no/such/program"}));
    ASSERT_TRUE(launcher.startOrActivate({"sleep", {"600"}}));
    const qint64 first = launcher.processId();
    ASSERT_TRUE(launcher.startOrActivate({"sleep", {"601"}}));
    EXPECT_EQ(launcher.processId(), first);

    launcher.stop();
    ASSERT_TRUE(test::waitUntil([&] { return !launcher.isRunning(); }));
    ASSERT_TRUE(launcher.startOrActivate({"sleep", {"602"}}));
    EXPECT_THAT(launcher.arguments(), testing::ElementsAre("602"));
}

} // namespace
} // namespace tessarine
