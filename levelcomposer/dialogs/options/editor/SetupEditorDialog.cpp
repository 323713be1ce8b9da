/*
 * Builds one tab per group of preferences, each field starting with the value its option has at
 * that moment. Most fields are tied to their option through m_fields, which copies nothing back
 * until accept() calls store(). Then accept() adjusts the stored values, puts the folders into
 * effect and writes the options. The style sheet is the exception: it is applied as soon as it is
 * picked, and reject() takes that back.
 */
#include "levelcomposer/dialogs/options/editor/SetupEditorDialog.h"

#include "common/environment/Folders.h"
#include "common/environment/Scripts.h"
#include "common/ui/Controls.h"
#include "common/ui/StyleSheets.h"
#include "common/ui/UtilitiesTable.h"
#include "project/model/Messages.h"

#include <QButtonGroup>
#include <QColorDialog>
#include <QDir>
#include <QLabel>
#include <QPushButton>
#include <QRadioButton>
#include <QTabWidget>

namespace tessarine::level {

namespace {

constexpr QSize kFirstSize(700, 540);
constexpr QSize kColorButtonSize(35, 25);
// Names the dynamic property that keeps a button's colour, from which colorRow() reads it back.
constexpr char kColorProperty[] = "color";

// The icon is only the picture; the property carries the exact colour with its alpha. The swatch
// takes the button's icon size, which therefore has to be set before.
void showColor(QPushButton& button, const QColor& color) {
    QPixmap swatch(button.iconSize());
    swatch.fill(color);
    button.setIcon(swatch);
    button.setProperty(kColorProperty, color);
}

// The order is red, green, blue, alpha, as colorRow() reads it. Half-transparent red becomes
// "255", "0", "0", "128".
GuideColor colorToList(const QColor& color) {
    return {QString::number(color.red()), QString::number(color.green()), QString::number(color.blue()),
            QString::number(color.alpha())};
}

/// The entries of "plugins/config.ini" whose files exist.
QList<Utility> installedPlugins() {
    const QSettings list(systemDir() + "plugins/config.ini", QSettings::IniFormat);
    QList<Utility> plugins;
    for (const QString& entry : list.childGroups()) {
        // A relative path is taken from the program folder, not from the current directory; an
        // absolute one stays as it is.
        const QString path = QDir(programFolder()).absoluteFilePath(list.value(entry + "/path").toString());
        if (QFileInfo::exists(path))
            plugins.append({list.value(entry + "/name").toString(), path});
    }
    return plugins;
}

} // namespace

// Keeps references to the options and to their single members, so `options` has to outlive the
// dialog.
SetupEditorDialog::SetupEditorDialog(EditorOptions& options, const WorkModeGuard& guard, Prompts& prompts,
                                     QWidget* parent)
    : QDialog(parent), m_options(options), m_workMode(new WorkModeChooser(options.workMode, guard, prompts)) {
    m_tabs = new QTabWidget;
    // The order of these calls gives the numbers that page() and setPage() work with, from 0 for
    // General to 6 for Scripts.
    m_tabs->addTab(createGeneralPage(), tr("General"));
    m_tabs->addTab(createInterfacePage(), tr("Interface"));
    m_tabs->addTab(createScenePage(), tr("Scene"));
    m_tabs->addTab(createExportPage(), tr("Export"));
    m_tabs->addTab(createDeployPage(), tr("Deploy"));
    m_tabs->addTab(createBackupPage(), tr("Backup"));
    m_tabs->addTab(createScriptsPage(), tr("Scripts"));

    fillDialog(*this, tr("Setup Editor"), {m_tabs});
    resize(kFirstSize);
}

QWidget* SetupEditorDialog::createGeneralPage() {
    const QString folderCaption = message(Message::SelectExportFolder);
    const QStringList renderModes{tr("Default render"), tr("Viewer render"), tr("Qt render")};
    // The work mode is the one choice here that is not bound to m_fields, because reading it may
    // ask a question. accept() fetches it by itself.
    return columnWidget(
        {m_workMode,
         m_fields.check("findDialogCheckBox", tr("Auto switch to next item mode in \"Find\" dialog"),
                        m_options.findDialogAutoSwitch),
         group(tr("Render mode"),
               {formWidget({{tr("Select render mode"),
                             m_fields.choice("renderModeComboBox", renderModes, m_options.renderMode)}})}),
         formWidget(
             {{tr("Default export path"),
               m_fields.path("defaultExportPath", folderCaption, m_options.defaultExportDir)},
              {tr("Default project path"),
               m_fields.path("defaultProjectPath", folderCaption, m_options.defaultProjectDir)},
              {tr("Project options path"),
               m_fields.path("projectOptionsPath", folderCaption, m_options.projectOptionsDir)},
              {tr("Hidden config db path"), m_fields.path("hiddenConfig", tr("Config file"),
                                                          m_options.defaultHiddenConfigDir, tr("Config (*.ini)"))},
              {tr("Custom System Path"),
               customFolder("customSysPath", tr("Custom System path"), systemDir(), m_options.customSysPath)},
              {tr("Custom Tools Path"),
               customFolder("customToolsPath", tr("Custom Tools path"), toolsDir(), m_options.customToolsPath)},
              {tr("Custom Viewer Path"),
               customFolder("customViewerPath", tr("Custom Viewer path"), viewerDir(), m_options.customViewerPath)}}),
         kStretch});
}

// Bound by hand because the field shows `inEffect`, which may differ from the stored `value`.
PathField* SetupEditorDialog::customFolder(const char* name, const QString& caption, const QString& inEffect,
                                           QString& value) {
    auto* field = named<PathField>(name, caption);
    field->setPath(inEffect);
    // cleanPath() makes different spellings of one folder equal: "tools//bin/" is read as
    // "tools/bin".
    m_fields.bind(value, [field] { return QDir::cleanPath(field->path()); });
    return field;
}

QWidget* SetupEditorDialog::createInterfacePage() {
    QComboBox* style = m_fields.choice("stylesheetComboBox", styleSheetNames(), m_options.styleSheet);
    // Shows the style at once on the running program, while m_options.styleSheet keeps the former
    // name until store(). reject() relies on that.
    connect(style, &QComboBox::currentTextChanged, this, &applyStyleSheet);
    return columnWidget(
        {group(tr("Languages"), {m_fields.choice("langCB", m_options.getTranslationsList(), m_options.currentLang)}),
         group(tr("Sets"), {m_fields.choice("setsCB", m_options.getSetsList(), m_options.currentSets)}),
         group(tr("Style"), {style}),
         formWidget(
             {{tr("Toolbar Icons Size:"), m_fields.number("toolbarIconsSizeSB", 16, 64, m_options.toolbarIconSize)}}),
         kStretch});
}

QWidget* SetupEditorDialog::createScenePage() {
    QWidget* colors = rowWidget(
        {columnWidget({colorRow(tr("Pivot-guide"), m_options.guidePivotColor),
                       colorRow(tr("Active pivot-guide"), m_options.guidePivotActiveColor),
                       colorRow(tr("Маркер выбранного объекта"), m_options.guideSelectedObjectColor)}),
         columnWidget({colorRow(tr("Geometry-guide"), m_options.guideGeometryColor),
                       colorRow(tr("Active geometry-guide"), m_options.guideGeometryActiveColor), kStretch})});
    QWidget* guides =
        formWidget({{tr("Толщина направляющих:"), m_fields.number("guidesWidthSB", 0, 99, m_options.guidesWidth)},
                    {tr("Радиус захвата при выравнивании:"),
                     m_fields.number("guidesSnapRadiusSB", 0, 99, m_options.guidesSnapRadius)},
                    {{},
                     m_fields.check("guidesAskToSaveCheckBox", tr("Спрашивать о сохранении при выравнивании"),
                                    m_options.guidesAskToSave)},
                    {{},
                     m_fields.check("guidesAutosaveCheckBox", tr("Автоматически сохранять перед  выравниванием"),
                                    m_options.guidesAutosave)}});
    return columnWidget(
        {m_fields.check("moveSceneCheckBox", tr("move a scene with mouse or with keyboard"), m_options.moveScene),
         group(tr("Grid"),
               {m_fields.check("drawGridCheckBox", tr("draw a grid on the screen"), m_options.drawGrid),
                formWidget({{tr("Grid size:"), m_fields.number("gridSizeSB", 10, 500, m_options.gridSize)}})}),
         group(tr("Линейки и направляющие"), {colors, guides}), kStretch});
}

// The button itself holds the colour being edited, and `value` is not touched before store().
QWidget* SetupEditorDialog::colorRow(const QString& caption, GuideColor& value) {
    auto* button = new QPushButton;
    button->setFlat(true);
    button->setFixedSize(kColorButtonSize);
    button->setIconSize(button->size());
    // Entries absent from the list count as 0, but an absent alpha as 255, so "10", "20", "30"
    // gives an opaque colour and not an invisible one.
    showColor(*button, QColor(value.value(0).toInt(), value.value(1).toInt(), value.value(2).toInt(),
                              value.value(3, "255").toInt()));
    const auto shown = [button] { return button->property(kColorProperty).value<QColor>(); };
    connect(button, &QPushButton::clicked, this, [this, button, shown] {
        const QColor chosen = QColorDialog::getColor(shown(), this, tr("Secelt color"), QColorDialog::ShowAlphaChannel);
        // A cancelled colour dialog returns an invalid colour, and the former one stays.
        if (chosen.isValid())
            showColor(*button, chosen);
    });
    m_fields.bind(value, [shown] { return colorToList(shown()); });
    return rowWidget({button, new QLabel(caption), kStretch});
}

QWidget* SetupEditorDialog::createExportPage() {
    return columnWidget(
        {group(tr("Update project timer"),
               {formWidget(
                   {{tr("interval (s)"), m_fields.number("mainIntervalSpinBox", 1, 300, m_options.updateTimerInterval)},
                    {tr("min interval (s)"),
                     m_fields.number("minIntervalSpinBox", 1, 300, m_options.updateTimerMinInterval)}})}),
         group(tr("Update Texture Export Time"),
               {formWidget({{tr("max time (minutes)"),
                             m_fields.number("updateTextureSpinBox", 1, 1440, m_options.updateTextureExportTime)}})}),
         group(tr("Export helper path"),
               {m_fields.path("exportHelperPath", message(Message::SelectExportFolder), m_options.exportHelperPath)}),
         kStretch});
}

QWidget* SetupEditorDialog::createDeployPage() {
    // Where programs carry no suffix there is nothing to filter by, so all files are offered.
    const QString programs = *kProgramSuffix == '\0' ? tr("Deploy (*)") : tr("Deploy (*.exe)");
    return columnWidget(
        {group(tr("Deploy tool path"),
               {m_fields.path("deployToolPath", tr("Deploy tool"), m_options.deployToolPath, programs)}),
         group(tr("Deploy config dir"),
               {m_fields.path("deployConfigDir", tr("Deploy config folder"), m_options.deployConfigDir)}),
         kStretch});
}

QWidget* SetupEditorDialog::createBackupPage() {
    QCheckBox* autosave = m_fields.check("projectAutoSave", tr("autosave enabled"), m_options.autosaveEnabled);
    QWidget* interval = formWidget(
        {{tr("time between saves(min)"), m_fields.number("projectAutoSaveTime", 5, 99, m_options.autosaveTime)}});
    // toggled comes only with a change, so the first state has to be set here.
    interval->setEnabled(autosave->isChecked());
    connect(autosave, &QCheckBox::toggled, interval, &QWidget::setEnabled);

    // The ids in the group are the BackupMode values, which lets checkedId() be cast straight back
    // to a mode at store(). The dialog owns the group, so the pointer held by the bound function
    // stays valid as long as m_fields can use it.
    auto* modes = new QButtonGroup(this);
    const auto modeButton = [&](BackupMode mode, const char* name, const QString& text) {
        auto* button = named<QRadioButton>(name, text);
        button->setChecked(m_options.bakSaveMode == mode);
        modes->addButton(button, static_cast<int>(mode));
        return button;
    };
    // Only tells the user where the temporary folder is; it is bound to no option.
    QLineEdit* temporaryFolder = readOnlyLine(QDir::tempPath());
    temporaryFolder->setEnabled(false);
    QWidget* page = columnWidget(
        {autosave, interval, modeButton(BackupMode::BesideFile, "saveAsBefore", tr("Save as before")),
         modeButton(BackupMode::TemporaryFolder, "saveInTMP", tr("Save in tmp directory")), temporaryFolder,
         modeButton(BackupMode::ChosenFolder, "saveInUser", tr("Save in custom directory")),
         m_fields.path("userDir", message(Message::SelectExportFolder), m_options.bakSaveDir), kStretch});
    m_fields.bind(m_options.bakSaveMode, [modes] { return static_cast<BackupMode>(modes->checkedId()); });
    return page;
}

// The table works with Utility and the options with EditorUtility, so the entries are converted on
// the way in and again on the way out.
QWidget* SetupEditorDialog::createScriptsPage() {
    QList<Utility> shown;
    for (const auto& [name, path] : m_options.utilities)
        shown.append({name, path});
    auto* table = new UtilitiesTable;
    table->setUtilities(shown);
    table->offerPlugins(installedPlugins());
    // Store replaces the whole list: removed rows vanish, and the order is that of the table.
    m_fields.bind(m_options.utilities, [table] {
        std::vector<EditorUtility> edited;
        for (const auto& [name, path] : table->utilities())
            edited.push_back({name, path});
        return edited;
    });
    return columnWidget({table});
}

int SetupEditorDialog::page() const {
    return m_tabs->currentIndex();
}

// An index without a tab leaves the current one in place.
void SetupEditorDialog::setPage(int index) {
    m_tabs->setCurrentIndex(index);
}

// The work mode comes first, so a question about unsaved changes is answered while the other
// options still have their former values. Cancelling that question only keeps single-user mode;
// the dialog goes on to store the rest and closes.
void SetupEditorDialog::accept() {
    m_options.workMode = m_workMode->confirmedMode();
    // Everything below reads m_options and needs the edited values in it.
    m_fields.store();
    // The two spin boxes allow 1 to 300 independently of each other. An interval of 10 with a
    // minimum of 60 is stored with a minimum of 10. Has to happen before the options are written.
    m_options.updateTimerMinInterval = std::min(m_options.updateTimerMinInterval, m_options.updateTimerInterval);
    setSystemDir(m_options.customSysPath);
    setToolsDir(m_options.customToolsPath);
    findViewerDir(m_options.customViewerPath, m_options.buildSuffix());
    m_options.writeEditorOptions();
    QDialog::accept();
}

// Also reached by Escape and by closing the window. As store() has not run, m_options still names
// the style that was in use when the dialog opened.
void SetupEditorDialog::reject() {
    applyStyleSheet(m_options.styleSheet);
    QDialog::reject();
}

} // namespace tessarine::level
