#pragma once

namespace tessarine {

/// Lets a program with windows write to the console or the script that started it, which Windows gives it no console
/// for. Before anything is written.
void useStartersConsole();

} // namespace tessarine
