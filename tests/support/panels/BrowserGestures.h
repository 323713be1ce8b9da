#pragma once

// What a user does in a property browser.

#include "levelcomposer/properties/browser/CommonPropertyBrowser.h"

namespace tessarine::test {

/// Scrolls to the row, and gives a point of its value.
QPoint valuePoint(level::CommonPropertyBrowser& browser, const level::PropertyRow* row);
/// Clicks the value of a row, and gives the editor that opens.
QWidget* click(level::CommonPropertyBrowser& browser, const level::PropertyRow* row);
/// Replaces the value and presses Return.
void type(level::CommonPropertyBrowser& browser, const level::PropertyRow* row, const QString& text);
void choose(level::CommonPropertyBrowser& browser, const level::PropertyRow* row, const QString& text);

} // namespace tessarine::test
