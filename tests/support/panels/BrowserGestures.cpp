/*
 * Turns a user's gestures into Qt mouse and key events on a property browser. `type` and `choose`
 * both begin with `click`, which scrolls to the row, hits its value and returns the editor found
 * there.
 */
#include "tests/support/panels/BrowserGestures.h"

#include "tests/support/qt/QtTesting.h"

#include <QComboBox>
#include <QTest>

namespace tessarine::test {

using namespace level;

QPoint valuePoint(CommonPropertyBrowser& browser, const PropertyRow* row) {
    browser.scrollToItem(row);
    return {browser.viewport()->width() - 30, browser.visualItemRect(row).center().y()};
}

QWidget* click(CommonPropertyBrowser& browser, const PropertyRow* row) {
    QCoreApplication::processEvents();
    QTest::mouseClick(browser.viewport(), Qt::LeftButton, {}, valuePoint(browser, row));
    return browser.indexWidget(browser.currentIndex());
}

void type(CommonPropertyBrowser& browser, const PropertyRow* row, const QString& text) {
    QWidget* editor = click(browser, row);
    ASSERT_TRUE(editor);
    // Clears the field first, so that the old value does not mix with the typed one.
    QTest::keyClick(editor, Qt::Key_A, Qt::ControlModifier);
    QTest::keyClick(editor, Qt::Key_Backspace);
    QTest::keyClicks(editor, text);
    QTest::keyClick(editor, Qt::Key_Return);
    QCoreApplication::processEvents();
}

void choose(CommonPropertyBrowser& browser, const PropertyRow* row, const QString& text) {
    auto* box = qobject_cast<QComboBox*>(click(browser, row));
    ASSERT_TRUE(box);
    ASSERT_GE(box->findText(text), 0) << text;
    box->hidePopup();
    box->setCurrentText(text);
    // `setCurrentText` does not emit `activated`, which Qt keeps for a choice by the user, so it
    // is sent by hand.
    emit box->activated(box->currentIndex());
    QCoreApplication::processEvents();
}

} // namespace tessarine::test
