#pragma once

#include "levelcomposer/dialogs/forms/FormFields.h"
#include "levelcomposer/dialogs/options/ProjectOptionsWidget.h"
#include "project/settings/EditorSettings.h"

namespace tessarine::level {

/// The page with the game's debug mode and the editors' log levels.
class AppIcfDebugOptions : public ProjectOptionsWidget {
    Q_OBJECT

public:
    explicit AppIcfDebugOptions(EditorSettings& settings);

    void saveOptions() override { m_fields.store(); }

private:
    FormFields m_fields;
};

} // namespace tessarine::level
