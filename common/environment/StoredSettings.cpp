/*
 * Forces pending settings out to their store and reports a failure.
 */
#include "common/environment/StoredSettings.h"

#include <QObject>

namespace tessarine {

void checkStored(QSettings& store, Prompts& prompts) {
    // `QSettings` writes with a delay, so before this `status` could not tell of a failed write.
    store.sync();
    if (store.status() != QSettings::NoError)
        prompts.warn(QObject::tr("Warning"),
                     QObject::tr("The settings could not be saved. They hold until the program ends.\n%1")
                         .arg(store.fileName()));
}

} // namespace tessarine
