#pragma once

namespace tessarine {

/// The value of "debug" in "app.icf" that switches the Viewer's debug mode on.
/// A studio sets its own with the build setting TESSARINE_DEBUG_ACCESS_CODE.
inline constexpr char kDebugAccessCode[] = TESSARINE_DEBUG_ACCESS_CODE;

} // namespace tessarine
