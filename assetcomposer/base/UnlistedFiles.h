#pragma once

#include <QStringList>

namespace tessarine::assets {

class TRootBase;

/// Gives the files in the base's directory that no resource uses, as paths below it. Those that are among `removed` go,
/// with the folders that this leaves empty.
QStringList visitUnlistedFiles(const TRootBase& base, const QStringList& removed = {});

} // namespace tessarine::assets
