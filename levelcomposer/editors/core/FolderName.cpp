#include "levelcomposer/editors/core/FolderName.h"

#include "common/files/qt/Entries.h"

namespace tessarine::level {

QString plainFolderName(const QString& text) {
    // Leaves room for a time stamp within the 255 bytes of a name, whatever the script.
    constexpr int kLongestName = 64;
    QString name = text.left(kLongestName);
    if (!name.isEmpty() && name.at(name.size() - 1).isHighSurrogate())
        name.chop(1);
    return portableName(name);
}

} // namespace tessarine::level
