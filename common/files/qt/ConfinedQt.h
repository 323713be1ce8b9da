#pragma once

namespace tessarine {

/// From now on Qt, too, looks at nothing that a stranger's link leads to on another computer (see OtherComputers.h).
/// On Windows it would also follow each shortcut, a ".lnk" file, that it comes across in a folder.
void confineQt();

} // namespace tessarine
