#pragma once

namespace tessarine::viewer {

/// By which other copies of the Viewer find its window, whatever title a game gives it.
constexpr const char* kWindowClass = "TvmViewerClass";

} // namespace tessarine::viewer
