#include "common/ui/HelpBrowser.h"

#include "common/environment/Programs.h"
#include "common/ui/Icons.h"
#include "common/ui/Windows.h"

#include <QCoreApplication>
#include <QTextBlock>
#include <QTextCursor>
#include <QTextTable>

namespace tessarine {

namespace {

constexpr QSize kWindowSize(1040, 720);
constexpr int kPageMargin = 20;
constexpr int kTableMargin = 8;
constexpr int kCellPadding = 4;

QString markdownToHtml(const QString& markdown) {
    QTextDocument page;
    page.setMarkdown(markdown);
    for (QTextFrame* frame : page.rootFrame()->childFrames()) {
        if (auto* table = qobject_cast<QTextTable*>(frame)) {
            QTextTableFormat format = table->format();
            format.setBorderCollapse(true);
            format.setBorderBrush(Qt::lightGray);
            format.setCellPadding(kCellPadding);
            format.setTopMargin(kTableMargin);
            format.setBottomMargin(kTableMargin);
            table->setFormat(format);
        }
    }
    // A list item that begins in bold would be written as one that is bold throughout.
    for (QTextBlock block = page.begin(); block.isValid(); block = block.next()) {
        if (block.textList())
            QTextCursor(block).setBlockCharFormat({});
    }
    return page.toHtml();
}

} // namespace

HelpBrowser::HelpBrowser(QWidget* parent) : QTextBrowser(parent) {
    setWindowFlag(Qt::Window);
    setWindowTitle(QCoreApplication::translate("Help", "Tessarine Help"));
    setWindowIcon(icon("help"));
    setOpenExternalLinks(true);
    document()->setDocumentMargin(kPageMargin);
    resize(withinScreen(*this, {{}, kWindowSize}).size());
}

void HelpBrowser::showPage(const QString& page) {
    setSource(QUrl::fromLocalFile(programFolder() + "/docs/" + page));
}

void HelpBrowser::setSource(const QUrl& url) {
    // Given Markdown, the browser lays the page out anew for every table cell, and the list of object types would
    // hold the editor up for many seconds. So pages are converted aside, where nothing is laid out.
    doSetSource(url, QTextDocument::HtmlResource);
}

QVariant HelpBrowser::loadResource(int type, const QUrl& url) {
    const QVariant content = QTextBrowser::loadResource(type, url);
    if (type != QTextDocument::HtmlResource || content.isNull())
        return content;
    return markdownToHtml(QString::fromUtf8(content.toByteArray()));
}

} // namespace tessarine
