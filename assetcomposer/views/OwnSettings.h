#pragma once

#include "common/environment/Programs.h"

#include <QSettings>
#include <QWidget>

namespace tessarine::assets {

/// AssetComposer's own settings store.
class OwnSettings : public QSettings {
public:
    static constexpr char kApplicationName[] = "Asset composer";

    OwnSettings() : QSettings(kOrganisationName, kApplicationName) {}
};

/// Keeps a window's size and position under the keys `prefix` + "size" and `prefix` + "pos".
inline void storePlace(const QWidget& window, QSettings& store, const QString& prefix) {
    store.setValue(prefix + "size", window.size());
    store.setValue(prefix + "pos", window.pos());
}

/// What is not stored stays as it is.
inline void restorePlace(QWidget& window, const QSettings& store, const QString& prefix) {
    if (store.contains(prefix + "size"))
        window.resize(store.value(prefix + "size").toSize());
    if (store.contains(prefix + "pos"))
        window.move(store.value(prefix + "pos").toPoint());
}

} // namespace tessarine::assets
