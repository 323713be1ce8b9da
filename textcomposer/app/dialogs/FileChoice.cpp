/*
 * Checks a chosen path, warns about the first test that fails, and tests for existence only when
 * the caller needs a stored file.
 */
#include "textcomposer/app/dialogs/FileChoice.h"

#include "common/files/qt/QtFiles.h"
#include "textcomposer/base/Errors.h"

#include <QObject>

namespace tessarine::texts {

bool checkFileChosen(const QString& path, bool mustExist, Prompts& prompts) {
    if (path.isEmpty())
        warnError(prompts, QObject::tr("Text file not chosen."));
    else if (mustExist && !isStored(path))
        warnError(prompts, QObject::tr("Text file not found."));
    else
        return true;
    return false;
}

} // namespace tessarine::texts
