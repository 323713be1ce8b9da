/*
 * Follows the links of the help from page to page as a reader would, and checks how the browser
 * renders Markdown. The pages come from the program's folder and are compared with those in the
 * sources.
 */
#include "common/ui/HelpBrowser.h"

#include "tests/support/files/TestFolders.h"
#include "tests/support/qt/QtTesting.h"

#include <QDir>
#include <QRegularExpression>

namespace tessarine {
namespace {

TEST(HelpBrowser, EveryPageIsReachedByLinksFromTheTutorialAndNoLinkIsBroken) {
    const QDir docs(fromPath(test::binFolder() / "docs"));
    HelpBrowser browser;
    browser.setSource(QUrl::fromLocalFile(docs.filePath("first-game.md")));
    QStringList pages{"first-game.md"};
    const auto folderOf = [&docs](const QString& page) { return QFileInfo(docs.filePath(page)).dir(); };
    // The list grows while it is walked, until no page names a new one. The first page has no
    // predecessor and is opened from its own folder.
    for (int next = 0; next < pages.size(); ++next) {
        // As a link on the page before would name it.
        browser.setSource(folderOf(pages.value(next - 1, pages[0])).relativeFilePath(docs.filePath(pages[next])));
        EXPECT_THAT(browser.toHtml().toStdString(), testing::HasSubstr("<h1")) << pages[next];
        auto links = QRegularExpression(R"re((href|src)="([^"]+)")re").globalMatch(browser.toHtml());
        while (links.hasNext()) {
            const QString target = docs.relativeFilePath(folderOf(pages[next]).filePath(links.next().captured(2)));
            EXPECT_TRUE(docs.exists(target)) << target << " in " << pages[next];
            // Pages link back to each other, so without the second check the walk would not end.
            if (target.endsWith(".md") && !pages.contains(target))
                pages << target;
        }
    }
    EXPECT_THAT(pages, testing::IsSupersetOf(QDir(fromPath(test::sourceFolder() / "docs")).entryList({"*.md"})));
}

TEST(HelpBrowser, ListItemsThatBeginInBoldGoOnInPlainText) {
    const test::QtTemporaryFolder folder;
    ASSERT_TRUE(writeFile(folder / "page.md", "# Menus\n\n1. **File**: what it does.\n"));
    HelpBrowser browser;
    browser.setSource(QUrl::fromLocalFile(folder / "page.md"));
    // The cursor stands behind the found word, and its format is that of the word's last letter.
    QTextCursor cursor = browser.document()->find("File");
    EXPECT_TRUE(cursor.charFormat().font().bold());
    cursor = browser.document()->find("does");
    EXPECT_FALSE(cursor.charFormat().font().bold());
}

} // namespace
} // namespace tessarine
