#pragma once

#include <QString>

namespace tessarine::exporting {

/// The Subversion revision in which a file was last changed; empty for a file outside a working copy. It is read from
/// the working copy's own records: "svn" would also carry out what these ask for.
[[nodiscard]] QString svnRevisionOf(const QString& file);

} // namespace tessarine::exporting
