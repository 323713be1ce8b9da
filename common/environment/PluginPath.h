#pragma once

#include "common/environment/Prompts.h"
#include "common/environment/Translation.h"

namespace tessarine {

/// Warns at start when the environment would have Qt load another installation's plug-ins.
inline void warnAboutPluginPath(Prompts& prompts) {
    if (!qEnvironmentVariableIsSet("QT_PLUGIN_PATH"))
        return;
    const QString text =
        "У вас определена переменная окружения\n QT_PLUGIN_PATH = %1.\n Для корректной работы пожалуйста удалите её.";
    prompts.warn("Warning!", localised(text).arg(qEnvironmentVariable("QT_PLUGIN_PATH")));
}

} // namespace tessarine
