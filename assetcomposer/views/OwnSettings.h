/*
 * Opens QSettings under a fixed organisation and application name, so that the store does not
 * depend on what QApplication is called.
 */
#pragma once

#include "common/environment/Programs.h"

#include <QSettings>

namespace tessarine::assets {

/// AssetComposer's own settings store.
class OwnSettings : public QSettings {
public:
    static constexpr char kApplicationName[] = "Asset composer";

    OwnSettings() : QSettings(kOrganisationName, kApplicationName) {}
};

} // namespace tessarine::assets
