/*
 * Collects what a new project needs over three pages and hands it to a callback that creates it.
 * `reset` has to come before each run, as it stores the callback, fills the folder and the lists
 * and shows the first page. `wish` gathers the current input whenever it is asked, so the first
 * page can check the names and the last can pass on everything. Leaving the last page creates the
 * project, and a failure keeps the wizard open there.
 */
#include "levelcomposer/dialogs/project/wizards/NewProjectWizard.h"

#include "common/environment/Folders.h"
#include "common/files/Entries.h"
#include "common/files/qt/QtFiles.h"
#include "common/ui/Controls.h"
#include "common/ui/TextRoom.h"
#include "project/model/Messages.h"

#include <QDir>
#include <QGroupBox>
#include <QLayout>
#include <QLineEdit>
#include <QPushButton>

namespace tessarine::level {

NewProjectWizard::NewProjectWizard(const EditorSettings& settings, Prompts& prompts, FileChooser& files,
                                   QWidget* parent)
    : Wizard(tr("New project"), parent), m_settings(settings), m_prompts(prompts), m_files(files),
      m_name(named<QLineEdit>("projectNameLineEdit")), m_base(named<QLineEdit>("projectBaseLineEdit")),
      m_parentFolder(named<QLineEdit>("projectParentFolderLineEdit")), m_layouts(settings.layouts) {
    addPage(createFirstPage());
    addPage(m_layouts.displayPage);
    addPage(m_layouts.storePage);
}

QWidget* NewProjectWizard::createFirstPage() {
    m_base->setPlaceholderText(tr("A new base; leave empty to copy an existing one"));
    m_base->setMinimumWidth(widthOfLetters(*m_base, 0) +
                            m_base->fontMetrics().horizontalAdvance(m_base->placeholderText()));
    auto* browse = named<QPushButton>("projectParentFolderBrowsePushButton", tr("Browse..."));
    // An auto-default button would take Enter away from Next while it has the focus.
    browse->setAutoDefault(false);
    connect(browse, &QPushButton::clicked, this, [this] {
        // An empty answer keeps the folder that is already in the field.
        if (const QString folder = m_files.folder(message(Message::SelectFolder), m_parentFolder->text());
            !folder.isEmpty())
            m_parentFolder->setText(folder);
    });
    QWidget* fields =
        columnWidget({formWidget({{tr("Project name"), m_name}, {tr("Project base"), m_base}}),
                      group(tr("Project parent folder"), {rowWidget({m_parentFolder, browse})}), kStretch});
    fields->layout()->setContentsMargins({});
    return headedPage(tr("New project will be created with resource database."), fields);
}

void NewProjectWizard::reset(Create create) {
    m_create = std::move(create);
    const QString& usual = m_settings.editor.defaultProjectDir;
    QString folder = folderToWriteIn(programFolder());
    // The other one has scripts and settings that the programs obey, and a stranger's game may bring its own.
    if (!mayAddFiles(toPath(programFolder())))
        folder += "Projects";
    // The folder from the settings is used only if it exists as a directory; otherwise the one
    // worked out above is offered.
    m_parentFolder->setText(QFileInfo(usual).isDir() ? usual : QDir::cleanPath(folder));
    m_layouts.reset();
    showPage(0);
}

// A relative path such as "games" gives an empty parent folder, which `checkNames` reports as
// missing. The layouts and the resource file are those chosen so far, so they are complete only on
// the last page.
NewProject NewProjectWizard::wish() const {
    // A typed path that does not say where it starts would lead to wherever the program was started.
    const QString folder = QDir::cleanPath(QDir::fromNativeSeparators(m_parentFolder->text().trimmed()));
    return {QDir::isAbsolutePath(folder) ? folder : QString(), m_name->text().trimmed(), m_base->text().trimmed(),
            m_resourceProjectFile, m_layouts.choices()};
}

bool NewProjectWizard::finishPage(int index) {
    enum Page { Names, Displays };
    if (index == Names)
        return checkNames();
    if (index == Displays)
        return m_layouts.checkDisplays(m_prompts);
    // The project is made only after both store lists have passed, because `&&` stops at a failed
    // check.
    return m_layouts.checkStores(m_prompts) && makeProject();
}

bool NewProjectWizard::require(bool condition, const QString& complaint) {
    if (!condition)
        showError(m_prompts, complaint);
    return condition;
}

bool NewProjectWizard::checkNames() {
    const NewProject project = wish();
    const QString folder = project.folder();
    // Forgets the file of an earlier pass, which would otherwise go along with a base name typed
    // after Back.
    m_resourceProjectFile.clear();
    // The chain stops at the first failure, so the user gets one complaint at a time. The folder
    // is looked up only once name and parent are known.
    if (!require(!project.name.isEmpty(), message(Message::ProjectNameMissing)) ||
        !require(!project.parentFolder.isEmpty(), message(Message::ProjectParentFolderMissing)) ||
        !require(!QFileInfo::exists(folder), message(Message::ProjectFolderExists).arg(folder)))
        return false;
    // Without a new base an existing one has to be picked, and this is asked each time Next leaves
    // the page. If nothing is picked, the check below complains and the page stays.
    if (project.baseName.isEmpty()) {
        m_resourceProjectFile = m_files.openFile(message(Message::AssetProjectFile), programFolder() + "/..",
                                                 tr("Asset Composer Files (*.%1)").arg("resproj"));
    }
    return require(!project.baseName.isEmpty() || !m_resourceProjectFile.isEmpty(),
                   message(Message::ProjectBaseMissing));
}

bool NewProjectWizard::makeProject() {
    // Gathered anew, since the layouts were ticked after `checkNames` had run.
    const NewProject project = wish();
    if (!m_create(project))
        return false;
    m_prompts.inform(windowTitle(), message(Message::ProjectCreated).arg(project.name));
    return true;
}

} // namespace tessarine::level
