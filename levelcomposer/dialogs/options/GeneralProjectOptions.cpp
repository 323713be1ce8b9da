/*
 * Shows the project's work mode, databases and folders, and hands changes back on OK. Paths that
 * can't be changed here are plain read-only lines outside m_fields. The hidden config path is
 * bound and stored with m_fields, while a new text base and the work mode go through calls on the
 * context. The page keeps a reference to that context, which must outlive it.
 */
#include "levelcomposer/dialogs/options/GeneralProjectOptions.h"

#include "common/ui/Controls.h"
#include "project/model/Messages.h"

#include <QLabel>

namespace tessarine::level {

GeneralProjectOptions::GeneralProjectOptions(const ProjectOptionsContext& context)
    : m_context(context),
      m_workMode(new WorkModeChooser(context.settings.editor.workMode, context.guard, context.prompts)) {
    EditorProjectOptions& project = context.settings.project;
    // Only a project without a text base gets a field for one; otherwise m_newTextBase stays null
    // and the known path is shown read-only.
    if (context.textBaseFile.isEmpty()) {
        const QString filter = tr("Text Composer Files (*.%1)").arg("xml");
        m_newTextBase = named<PathField>("textDatabase", message(Message::TextResourceFile), filter);
    }
    QWidget* textBase = m_newTextBase ? static_cast<QWidget*>(m_newTextBase) : readOnlyLine(context.textBaseFile);
    PathField* hiddenConfig =
        m_fields.path("hiddenConfig", tr("Config file"), project.hiddenConfigFile, "Config (*.ini)");
    const PlatformExportPaths exports = project.getExportPath(project.platformTypeName);

    setLayout(column({m_workMode,
                      formWidget({{tr("Path to the text database"), textBase},
                                  {tr("Path to the resource database"), readOnlyLine(context.resourceBaseFile)},
                                  {tr("Path to the project"), readOnlyLine(context.projectFolder)},
                                  {tr("Hidden config db path"), hiddenConfig},
                                  {tr("Path to express export"), readOnlyLine(exports.lastProjectPath)},
                                  {tr("Path to express export PVR"), readOnlyLine(exports.lastProjectPathPVR)}}),
                      kStretch}));
}

void GeneralProjectOptions::saveOptions() {
    m_fields.store();
    // A field left empty sets nothing, so the project can stay without a text base.
    // setTextBaseFile has no default and must have been filled in before a path is passed to it.
    if (m_newTextBase && !m_newTextBase->path().isEmpty())
        m_context.setTextBaseFile(m_newTextBase->path());
    m_context.settings.setWorkMode(m_workMode->confirmedMode());
}

} // namespace tessarine::level
