#pragma once

#include "levelcomposer/dialogs/forms/FormFields.h"
#include "levelcomposer/dialogs/options/ProjectOptionsContext.h"
#include "levelcomposer/dialogs/options/ProjectOptionsWidget.h"

namespace tessarine::level {

/// The page with a project's work mode, its texts base and the folders that it uses.
class GeneralProjectOptions : public ProjectOptionsWidget {
    Q_OBJECT

public:
    explicit GeneralProjectOptions(const ProjectOptionsContext& context);

    void saveOptions() override;

private:
    const ProjectOptionsContext& m_context;
    FormFields m_fields;
    WorkModeChooser* m_workMode;
    /// Null when the project has a texts base, which cannot be exchanged.
    PathField* m_newTextBase = nullptr;
};

} // namespace tessarine::level
