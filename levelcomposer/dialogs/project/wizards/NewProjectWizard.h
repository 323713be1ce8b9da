#pragma once

#include "common/environment/FileChooser.h"
#include "levelcomposer/dialogs/project/wizards/LayoutPages.h"
#include "levelcomposer/dialogs/project/wizards/Wizard.h"
#include "project/settings/EditorSettings.h"
#include "project/storage/project/ProjectCreator.h"

#include <functional>

class QLineEdit;

namespace tessarine::level {

/// Asks for a new project's name, resource base, folder and layouts, and has it created.
class NewProjectWizard : public Wizard {
    Q_OBJECT

public:
    /// Gives false, having told the user why, when the project could not be made.
    using Create = std::function<bool(const NewProject&)>;

    NewProjectWizard(const EditorSettings& settings, Prompts& prompts, FileChooser& files, QWidget* parent);

    /// Prepares a run. The name and the base stay as they were typed last.
    void reset(Create create);

protected:
    bool finishPage(int index) override;

private:
    QWidget* createFirstPage();
    [[nodiscard]] NewProject wish() const;
    [[nodiscard]] bool require(bool condition, const QString& complaint);
    [[nodiscard]] bool checkNames();
    [[nodiscard]] bool makeProject();

    const EditorSettings& m_settings;
    Prompts& m_prompts;
    FileChooser& m_files;
    Create m_create;
    QLineEdit* m_name;
    QLineEdit* m_base;
    QLineEdit* m_parentFolder;
    LayoutPages m_layouts;
    QString m_resourceProjectFile;
};

} // namespace tessarine::level
