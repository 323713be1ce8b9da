#pragma once

class QApplication;

namespace tessarine {

/// What holds for every window of a program: it fits the screen, takes what other programs drag into it and closes
/// whole, its labels show texts as they are, the titles of its groups and the choices of its boxes are whole, and the
/// wheel changes no value in passing. Called before there is any window.
void setWindowRules(QApplication& application);
/// The last of these alone.
void showTextsWhole();

} // namespace tessarine
