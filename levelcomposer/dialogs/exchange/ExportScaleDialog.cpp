/*
 * Lets the user choose the settings of an export, keeps them per platform and hands them out as an
 * ExportChoice. The constructor fills an ExportForm, connects it and calls showPlatform, which
 * loads the stored settings whenever the platform changes. Ok and the express button both end in
 * checkAndAccept, which checks the input, asks what has to be asked, stores the settings and
 * closes the dialog. choice() reads the form afresh at each call, and platformSettings() turns its
 * result into the stored form. m_tickedLayouts keeps the user's layouts while a default build
 * shows just the current one.
 */
#include "levelcomposer/dialogs/exchange/ExportScaleDialog.h"

#include "common/files/qt/QtFiles.h"
#include "export/assets/state/ExportPaths.h"
#include "levelcomposer/dialogs/exchange/ExportForm.h"
#include "project/model/Messages.h"

#include <QDir>

namespace tessarine::level {

namespace {

// The stored and exported value for the second row of the export mode, whose row number is 1.
constexpr int kSplitMode = 2;
// This and the next are ids of the export type's radio buttons, which ExportForm numbers from 1 in
// the order it adds them.
constexpr int kFirstTypeWithPacks = 2;
constexpr int kPacksOnly = 3;
/// Leaves the quality of JPEG files to their encoder.
constexpr int kDefaultJpegQuality = -1;

/// A stored index that the box no longer has selects its first entry.
void selectRow(QComboBox& box, int row) {
    // In a box of three entries, 2 selects the last one, while 3 or -1 selects the first.
    box.setCurrentIndex(row >= 0 && row < box.count() ? row : 0);
}

// An id without a button changes nothing, so the button that ExportForm checked stays checked.
void checkButton(QButtonGroup& buttons, int id) {
    if (QAbstractButton* button = buttons.button(id))
        button->setChecked(true);
}

/// Earlier versions noted them among the unfinished exports, though their folder also holds finished ones.
void forgetDefaultBuilds(EditorProjectOptions& options) {
    // Runs from the end, so that removing an entry does not shift those still to be looked at.
    for (int run = options.unfinishedExportPaths.size() - 1; run >= 0; --run) {
        if (!options.unfinishedExportPaths[run].endsWith(kDefaultExportFolder))
            continue;
        // Entries with the same index in the two lists belong to one export and have to go
        // together.
        options.unfinishedExportPaths.removeAt(run);
        options.unfinishedExportPVRPaths.removeAt(run);
    }
}

/// Else a folder called "~" would be made, and `rm -r ~` is no way to be rid of it.
QString withHome(QString path) {
    // Replaces just the first character: with the home folder "/home/me", "~/out" becomes
    // "/home/me/out". A name such as "~other" is left as it is.
    return path == "~" || path.startsWith("~/") ? path.replace(0, 1, QDir::homePath()) : path;
}

} // namespace

// Fills the form before connecting it, so that adding the platforms does not load settings for
// each change of the current row. showPlatform then runs once for the platform that ended up
// selected.
ExportScaleDialog::ExportScaleDialog(EditorSettings& settings, const ExportOffer& offer, const ExportChoice& previous,
                                     Prompts& prompts, FileChooser& files, QWidget* parent)
    : QDialog(parent), m_settings(settings), m_prompts(prompts), m_form(std::make_unique<ExportForm>(*this)),
      m_neededTextureSide(offer.neededTextureSide), m_currentLayout(offer.currentLayoutName) {
    setWindowTitle(tr("Project Export / Deployment"));
    setSizeGripEnabled(true);

    ExportForm& form = *m_form;
    form.layouts->setNames(offer.layoutNames);
    form.layouts->check({offer.currentLayoutName});
    form.packs->setNames(offer.additionalPackNames);
    form.packsGroup->setHidden(offer.additionalPackNames.isEmpty());
    form.packingProfile->addItems(offer.packProfileNames);
    form.preloadProfile->addItems(offer.preloadProfileNames);
    // The export type comes from the previous choice, while the type of the texts comes from the
    // project's settings.
    checkButton(*form.exportType, previous.params.settings.exportType);
    checkButton(*form.textsType, settings.project.textsExportType);
    for (const PlatformTypeDef& platform : settings.platforms.platforms())
        form.platform->addItem(platform.nm, platform.id);
    // If no platform has the stored name, the box keeps its current row, which is the first.
    form.platform->setCurrentText(settings.project.platformTypeName);

    connectForm(files);
    showPlatform();
}

// Deleting the form through std::unique_ptr needs the full type of ExportForm, which is included
// here.
ExportScaleDialog::~ExportScaleDialog() = default;

// The handlers hold references to the form and to the file chooser, so the chooser must live as
// long as the dialog can be clicked.
void ExportScaleDialog::connectForm(FileChooser& files) {
    ExportForm& form = *m_form;
    // Connected before showWhoPlays on the same signal. Qt calls slots in the order of connection,
    // so the note about the player is worked out after the new platform's settings have been
    // loaded.
    connect(form.platform, qOverload<int>(&QComboBox::currentIndexChanged), this, &ExportScaleDialog::showPlatform);
    const auto showWhoPlays = [this, &form] {
        form.otherPlayer->setVisible(exporting::needsOtherPlayer(choice().params.settings));
    };
    for (QComboBox* box : {form.platform, form.quality, form.optimization})
        connect(box, qOverload<int>(&QComboBox::currentIndexChanged), this, showWhoPlays);
    connect(form.convertToPvr, &QCheckBox::toggled, this, showWhoPlays);
    // Sets the first state of the label, as none of the signals above has come yet.
    showWhoPlays();
    // A change of packResources also overwrites the choice of packDynamic: both go on or off
    // together, and the user can then change packDynamic while a container is made.
    connect(form.packResources, &QCheckBox::toggled, this, [&form](bool checked) {
        form.packDynamic->setChecked(checked);
        form.packDynamic->setEnabled(checked);
    });
    connect(form.incremental, &QCheckBox::toggled, this, [&form](bool checked) {
        QFont font = form.incremental->font();
        font.setBold(checked);
        form.incremental->setFont(font);
    });
    connect(form.launchDefaultBuild, &QCheckBox::toggled, this, &ExportScaleDialog::showDefaultBuild);
    connect(form.excludePackResources, &QCheckBox::toggled, this, [&form](bool checked) {
        QPalette palette;
        if (checked)
            palette.setColor(QPalette::Active, QPalette::WindowText, Qt::red);
        form.excludePackResources->setPalette(palette);
    });
    // An empty answer from the chooser leaves the folder as it was.
    connect(form.chooseFolder, &QPushButton::clicked, this, [&form, &files] {
        if (const QString chosen = files.folder(message(Message::SelectExportFolder), form.folder->text());
            !chosen.isEmpty())
            form.folder->setText(chosen);
    });
    connect(form.expressExport, &QPushButton::clicked, this, &ExportScaleDialog::expressExport);
    connect(form.buttons, &QDialogButtonBox::accepted, this, [this] { checkAndAccept(false); });
    connect(form.buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);
}

// Overwrites most of the form with what is stored for the chosen platform; edits made for the
// platform shown before are not stored first.
void ExportScaleDialog::showPlatform() {
    ExportForm& form = *m_form;
    const PlatformTypeDef* platform = m_settings.platforms.platformAt(form.platform->currentIndex());
    if (!platform)
        return;
    const PlatformExportSettings stored = m_settings.project.getPlatformSettings(platform->nm);
    form.folder->setText(stored.path);
    form.folder->setPlaceholderText(m_settings.editor.defaultExportDir);
    // During a default build, the list shows the current layout alone and is disabled. The stored
    // layouts therefore join the remembered ones and appear once the box is unchecked. Otherwise
    // they are ticked in addition to those already ticked.
    if (form.launchDefaultBuild->isChecked())
        m_tickedLayouts += stored.checkedLayouts;
    else
        form.layouts->check(stored.checkedLayouts);
    form.stores->setNames(platform->stores.isEmpty() ? QStringList() : platform->stores.split(','));
    form.storesGroup->setHidden(platform->stores.isEmpty());

    // The reverse of choice(): the stored 0 is row 0, and another mode is row 1.
    selectRow(*form.exportMode, stored.mode != 0 ? 1 : 0);
    selectRow(*form.quality, stored.qualityIndex);
    selectRow(*form.optimization, stored.optimizationIndex);
    // Raises the stored size to what the art needs. With row 0 stored and a needed side of 3000,
    // row 2 with 4096 is selected.
    selectRow(*form.textureSize, std::max(stored.textureSizeIndex, neededTextureSize()));
    // Row 0 is "Default" and is stored as -1, so profile 0 is in row 1. The same holds for the
    // preloading profile.
    selectRow(*form.packingProfile, stored.packProfileIndex + 1);
    selectRow(*form.preloadProfile, stored.preloadProfileIndex + 1);
    form.convertToPvr->setChecked(stored.convertToPVRFormat);
    // Toggling this box also sets packDynamic, so the line below that sets packDynamic for the
    // platform has to come later.
    form.packResources->setChecked(stored.packResources);
    form.incremental->setChecked(stored.incrementalExport);
    form.launchScript->setChecked(stored.launchScriptAfterwards);
    form.forceContainerSettings->setChecked(stored.forceContainerSettings);
    form.imgColorCorrosion->setChecked(stored.imgColorCorrosion);
    form.datMaxSize->setValue(stored.datMaxSize);
    // Not part of the settings stored per platform, so each change of platform clears it.
    form.excludePackResources->setChecked(false);

    // A browser loads its container in slices, and dynamic resources one by one.
    const bool forBrowser = exporting::ExportSettings{.platformTypeId = platform->id}.isForBrowser();
    form.packDynamic->setChecked(!forBrowser);
    form.datMaxSizeLabel->setEnabled(forBrowser);
    form.datMaxSize->setEnabled(forBrowser);
    // Checked for the other platforms too, where the box is hidden, so their export gets true as
    // well.
    form.dontPackExternal->setChecked(true);
    form.dontPackExternal->setVisible(platform->id == exporting::platform::kWeb);
}

// Swaps the ticks of the list. With "A" and "B" ticked and "C" current, choosing a default build
// remembers A and B and shows just C; unchecking it brings A and B back.
void ExportScaleDialog::showDefaultBuild(bool chosen) {
    CheckList& layouts = *m_form->layouts;
    if (chosen)
        m_tickedLayouts = layouts.checkedNames();
    // CheckList::check only adds ticks, so the old ones have to go first.
    layouts.setAllChecked(false);
    layouts.check(chosen ? QStringList(m_currentLayout) : m_tickedLayouts);
    layouts.setDisabled(chosen);
}

// The user's own ticks, even while the list shows a default build. platformSettings stores these,
// so a default build does not overwrite the stored selection.
QStringList ExportScaleDialog::tickedLayouts() const {
    return m_form->launchDefaultBuild->isChecked() ? m_tickedLayouts : m_form->layouts->checkedNames();
}

// Finds the first row whose size is at least the needed side. For 3000 it passes 1024 and 2048 and
// stops at row 2 with 4096. A side above all sizes gives the last row, because the loop does not
// step past it.
int ExportScaleDialog::neededTextureSize() const {
    const QComboBox& sizes = *m_form->textureSize;
    int row = 0;
    while (row + 1 < sizes.count() && sizes.itemText(row).toInt() < m_neededTextureSide)
        ++row;
    return row;
}

// Also runs while the user is still editing, to decide on the note about the player, so it must
// work with unchecked input and change nothing. The express flag is set by checkAndAccept, so the
// final choice is to be read after the dialog was accepted.
ExportChoice ExportScaleDialog::choice() const {
    const ExportForm& form = *m_form;
    // The size is taken from the text of the row, and the texture is square: "2048" gives 2048 by
    // 2048.
    const int side = form.textureSize->currentText().toInt();
    // Row 1 of the mode becomes 2, and row 0 of a profile becomes -1. The checked layouts are
    // those shown in the list, so a default build exports the current layout alone. Designated
    // initializers must follow the order in which the struct declares its members.
    const exporting::ExportSettings settings{
        .exportRoot = withHome(form.folder->text()),
        .mode = form.exportMode->currentIndex() == 0 ? 0 : kSplitMode,
        .releaseMode = true,
        .platformTypeId = form.platform->currentData().toInt(),
        .packResources = form.packResources->isChecked(),
        .textureSize = {side, side},
        .textureQuality = form.quality->currentIndex(),
        .textureOptimization = form.optimization->currentIndex(),
        .convertToPvr = form.convertToPvr->isChecked(),
        .jpegQuality = kDefaultJpegQuality,
        .checkedLayoutNames = form.layouts->checkedNames(),
        .packProfileIndex = form.packingProfile->currentIndex() - 1,
        .forceContainerSettings = form.forceContainerSettings->isChecked(),
        .preloadProfileIndex = form.preloadProfile->currentIndex() - 1,
        .packDynamicResources = form.packDynamic->isChecked(),
        .incrementalExport = form.incremental->isChecked(),
        .expressExport = m_express,
        .imgColorCorrosion = form.imgColorCorrosion->isChecked(),
        .assetComposerReadMode = form.assetComposerReadMode->isChecked(),
        .exportCurrentLayoutOnly = form.launchDefaultBuild->isChecked(),
        .updateImgMasks = form.updateImgMasks->isChecked(),
        .exportType = form.exportType->checkedId(),
        .checkedPackNames = form.packs->checkedNames(),
        .dontUseForIncrementalExport = form.dontUseForIncremental->isChecked(),
        .datMaxSize = form.datMaxSize->value(),
        .addPacksResourcesExclude = form.excludePackResources->isChecked(),
        .textsExportType = form.textsType->checkedId(),
        .dontPackExternalResources = form.dontPackExternal->isChecked(),
    };
    return {{.settings = settings, .launchScriptAfterwards = form.launchScript->isChecked()},
            form.stores->checkedNames()};
}

// Goes through choice(), so the stored values match the exported ones, with "~" in the path
// already replaced. The ticked layouts differ from it during a default build, and the texture size
// is stored as a row instead of a side.
PlatformExportSettings ExportScaleDialog::platformSettings() const {
    const exporting::ExportParams params = choice().params;
    const exporting::ExportSettings& chosen = params.settings;
    return {.mode = chosen.mode,
            .qualityIndex = chosen.textureQuality,
            .optimizationIndex = chosen.textureOptimization,
            .convertToPVRFormat = chosen.convertToPvr,
            .packResources = chosen.packResources,
            .packDynResources = chosen.packDynamicResources,
            .releaseMode = chosen.releaseMode,
            .incrementalExport = chosen.incrementalExport,
            .platformTypeID = chosen.platformTypeId,
            .forceContainerSettings = chosen.forceContainerSettings,
            .launchScriptAfterwards = params.launchScriptAfterwards,
            .packProfileIndex = chosen.packProfileIndex,
            .preloadProfileIndex = chosen.preloadProfileIndex,
            .path = chosen.exportRoot,
            .checkedLayouts = tickedLayouts(),
            .textureSizeIndex = m_form->textureSize->currentIndex(),
            .imgColorCorrosion = chosen.imgColorCorrosion,
            .datMaxSize = chosen.datMaxSize};
}

// Nothing of the form is stored until all checks and questions are passed; each return before that
// leaves the dialog open. Deleting unfinished exports is done by then and is not undone if the
// user declines the default folder.
void ExportScaleDialog::checkAndAccept(bool express) {
    if (!checkInput())
        return;
    offerToDeleteUnfinishedExports();
    if (m_form->folder->text().isEmpty() &&
        !mayContinue(tr("You'll be exporting to the default folder: \n ") + m_settings.editor.defaultExportDir))
        return;

    // Set after the last question, so a declined express export does not mark a later normal one
    // as express.
    m_express = express;
    m_settings.project.platformTypeName = m_form->platform->currentText();
    m_settings.project.textsExportType = m_form->textsType->checkedId();
    m_settings.project.setPlatformSettings(platformSettings());
    writeProjectOptions();
    accept();
}

// Tells the user about the first problem found and returns false, so one message appears at a
// time.
bool ExportScaleDialog::checkInput() {
    const QString folder = m_form->folder->text();
    // The root folder "/" has no name of its own and is refused. An empty folder passes, as it
    // stands for the default folder.
    if (!folder.isEmpty() && QDir(folder).dirName().isEmpty()) {
        showError(m_prompts, message(Message::NotAFolder).arg(folder));
        return false;
    }
    // Layouts are not needed when packs alone are exported, and a default build brings its own.
    if (m_form->exportType->checkedId() != kPacksOnly && !m_form->launchDefaultBuild->isChecked() &&
        m_form->layouts->checkedNames().isEmpty()) {
        m_prompts.inform({}, tr("No layout was chosen for the export."));
        return false;
    }
    // Else the export would say so once all art has been converted.
    if (m_form->exportMode->currentIndex() != 0) {
        m_prompts.inform({}, QObject::tr("Export mode %1 is not supported.").arg(kSplitMode));
        return false;
    }
    // Types 2 and 3 include packs and need at least one that is ticked.
    if (m_form->exportType->checkedId() >= kFirstTypeWithPacks && m_form->packs->checkedNames().isEmpty()) {
        m_prompts.inform({}, tr("You are doing export with additional packs, but no additional packs are selected! \n "
                                "Select some packs or choose export without them."));
        return false;
    }
    return true;
}

// The default builds are taken out of the lists first, so that their folder is neither named in
// the question nor deleted.
void ExportScaleDialog::offerToDeleteUnfinishedExports() {
    EditorProjectOptions& options = m_settings.project;
    forgetDefaultBuilds(options);
    const QStringList folders = options.unfinishedExportPaths + options.unfinishedExportPVRPaths;
    const Prompt question{.text = tr("There are exports that are not finished: \n ") + folders.join('\n'),
                          .answers = Answer::Yes | Answer::No,
                          .preferred = Answer::Yes,
                          .informativeText = tr("Do you want to delete them?")};
    if (folders.isEmpty() || m_prompts.ask(question) != Answer::Yes)
        return;
    // Uses the joined copy of both lists, so clearing them below does not affect the loop.
    for (const QString& folder : folders)
        static_cast<void>(removeFolder(folder));
    options.unfinishedExportPaths.clear();
    options.unfinishedExportPVRPaths.clear();
    writeProjectOptions();
}

// A failed write is shown to the user but does not stop the caller, so the dialog is still
// accepted.
void ExportScaleDialog::writeProjectOptions() {
    if (const Status written = m_settings.project.writeEditorOptions(); !written)
        showError(m_prompts, reasonOf(written));
}

// An express export copies the resources of the last one, so both of its paths for this platform
// must be known. The user is warned that changes are not looked for, and the usual checks then
// follow in checkAndAccept.
void ExportScaleDialog::expressExport() {
    const PlatformExportPaths last = m_settings.project.getExportPath(m_form->platform->currentText());
    if (last.lastProjectPath.isEmpty() || last.lastProjectPathPVR.isEmpty())
        return showError(m_prompts, tr("Previous export is non existent"));
    const QString warning =
        tr("We didn't check if there are changes in resources ,\nbecause it would take as much time as "
           "\"incremental export\",\nthus press \"OK\" button only if you shure that resources\nare the "
           "same as in previous export, if you are not shure\nyou should just do incremental export\n"
           "Resources for export would be copied from previous export: \n ");
    if (mayContinue(warning + last.lastProjectPath + " \n " + last.lastProjectPathPVR))
        checkAndAccept(true);
}

// Only Ok counts as consent; any other answer stops the caller.
bool ExportScaleDialog::mayContinue(const QString& text) {
    return m_prompts.ask({.text = text,
                          .answers = Answer::Ok | Answer::Cancel,
                          .informativeText = tr("Do you want to continue?")}) == Answer::Ok;
}

} // namespace tessarine::level
