#pragma once

#include "levelcomposer/dialogs/options/ProjectOptionsWidget.h"
#include "project/model/ProjectDocument.h"

namespace tessarine::level {

class ProfileWidget;

/// The page with the current layout's named alternatives for packing and for preloading.
class ProfilesDialog : public ProjectOptionsWidget {
    Q_OBJECT

public:
    explicit ProfilesDialog(ProjectDocument& document);

    void saveOptions() override;

private:
    /// The editor with the list of its profiles beside it.
    QWidget* createSection(ProfileWidget* editor, const char* name);

    ProjectDocument& m_document;
    std::vector<ProfileWidget*> m_editors;
};

} // namespace tessarine::level
