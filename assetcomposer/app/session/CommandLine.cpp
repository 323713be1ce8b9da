/*
 * Turns the positional start arguments into typed fields; one that is absent or is no number reads
 * as empty or 0.
 */
#include "assetcomposer/app/session/CommandLine.h"

namespace tessarine::assets {

CommandLine::CommandLine(const QStringList& arguments)
    : projectFile(arguments.value(1)), port(arguments.value(2).toInt()),
      saveMode(static_cast<SaveMode>(arguments.value(3).toInt())), exported(arguments.value(5).toInt() == 1) {
    bool isNumber = false;
    // "id=7" becomes 7; no number, or -1, leaves itemId without a value.
    const int id = arguments.value(4).mid(QLatin1String("id=").size()).toInt(&isNumber);
    if (isNumber && id != -1)
        itemId = id;
}

} // namespace tessarine::assets
