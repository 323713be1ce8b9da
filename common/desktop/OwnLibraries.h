#pragma once

namespace tessarine {

/// From now on no library comes from the working folder: that is a stranger's project when somebody opens its file from
/// the desktop. First in every `main`, since much that a toolkit and the desktop's dialogs load is named without a
/// path.
void useOwnLibrariesOnly();

} // namespace tessarine
