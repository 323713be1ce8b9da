#pragma once

#include <string>

namespace tessarine {

/// Lets a program with windows write to the console or the script that started it, which Windows gives it no console
/// for. Before anything is written.
void useStartersConsole();

/// For a program that is about to open its window: on Windows, whoever closes that console or presses Ctrl+C there
/// would end it, with all that is not saved.
void leaveStartersConsole();

/// Shows a line of the log to a debugger, where the system has a way for that.
void tellDebugger(const std::string& text);

} // namespace tessarine
