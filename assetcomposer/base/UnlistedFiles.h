#pragma once

namespace tessarine::assets {

class TRootBase;

enum class Unlisted { Count, Remove };

/// Goes through the files in the base's directory that no resource uses, and gives their number.
int visitUnlistedFiles(const TRootBase& base, Unlisted action);

} // namespace tessarine::assets
