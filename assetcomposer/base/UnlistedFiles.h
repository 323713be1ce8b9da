#pragma once

#include <QStringList>

namespace tessarine::assets {

class TRootBase;

enum class Unlisted { List, Remove };

/// Goes through the files in the base's directory that no resource uses, and gives their paths below it.
QStringList visitUnlistedFiles(const TRootBase& base, Unlisted action);

} // namespace tessarine::assets
