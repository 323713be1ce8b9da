/*
 * Builds the widgets of the export dialog and lays them out, without reading or storing any
 * setting. The constructor puts the settings on the left of a splitter, the export types and the
 * lists on the right, and the folder row with the buttons below. The three create methods make the
 * widgets and set the public fields through which the dialog later fills and reads them. Row
 * numbers of the combo boxes and ids of the radio buttons serve as values, so their order matters
 * as much as their texts.
 */
#include "levelcomposer/dialogs/exchange/ExportForm.h"

#include "common/environment/Scripts.h"
#include "common/ui/Controls.h"

#include <QDialog>
#include <QFormLayout>
#include <QRadioButton>
#include <QScreen>
#include <QSplitter>

namespace tessarine::level {

namespace {

// The least width of a combo box, in letters.
constexpr int kComboBoxLetters = 12;
constexpr int kMargin = 5;
// Bounds of the spin box, in the unit of its suffix. QSpinBox pulls a value outside them to the
// nearer bound, so 2000 becomes 999.
constexpr int kSmallestDatSize = 5;
constexpr int kLargestDatSize = 999;
/// Three lists stand above each other, and the dialog has to fit a small screen.
constexpr QSize kListSize(220, 80);

/// Two columns have to fit the screen. A text that is wider than one goes on in a second line.
QString fittingColumn(const QString& text, const QWidget& widget) {
    // Room in pixels set aside in each column for what stands beside the text. On a screen 1280
    // wide, a text may take 1280 / 2 - 90 = 550.
    constexpr int kBesideText = 90;
    const int room = widget.screen()->availableGeometry().width() / 2 - kBesideText;
    if (widget.fontMetrics().horizontalAdvance(text) <= room)
        return text;
    // Breaks at the first blank from the middle on. "Convert to PVR format" has 21 letters, so the
    // search starts at 10 and gives "Convert to" and "PVR format". Without a blank in the second
    // half, the text stays in one line.
    QString broken = text;
    const int blank = text.indexOf(' ', text.size() / 2);
    return blank < 0 ? text : broken.replace(blank, 1, '\n');
}

QComboBox* comboBox(const char* name, const QStringList& items = {}) {
    auto* box = named<QComboBox>(name);
    box->addItems(items);
    // The dialog has to fit a small screen, and the list opens in its full width.
    box->setSizeAdjustPolicy(QComboBox::AdjustToMinimumContentsLengthWithIcon);
    // The size policy set above goes by this length and not by the items, so a long profile name
    // does not widen the dialog.
    box->setMinimumContentsLength(kComboBoxLetters);
    return box;
}

// The text is set a second time because fittingColumn needs the finished box to measure it with
// the box's font and screen.
QCheckBox* checkBox(const char* name, const QString& text, const QString& tip = {}) {
    auto* box = named<QCheckBox>(name, text);
    box->setText(fittingColumn(text, *box));
    box->setToolTip(tip);
    return box;
}

// Without auto-default, Enter in the folder field is left to the button box instead of reaching
// one of these buttons.
QPushButton* button(const char* name, const QString& text) {
    auto* made = named<QPushButton>(name, text);
    made->setAutoDefault(false);
    return made;
}

/// The buttons of a group count from 1, and the first is checked.
QRadioButton* addRadio(QButtonGroup& buttons, const char* name, const QString& text) {
    // With an empty group, the first button gets id 0 + 1 = 1, the next 2. The check returns to
    // button 1 with each call, so a stored choice must be set after the last one.
    auto* radio = named<QRadioButton>(name, text);
    buttons.addButton(radio, buttons.buttons().size() + 1);
    buttons.button(1)->setChecked(true);
    return radio;
}

// Stacks the cells without an outer margin, so that nested stacks do not indent their contents
// further at each level.
QWidget* stack(std::initializer_list<Cell> cells) {
    QWidget* page = columnWidget(cells);
    page->layout()->setContentsMargins({});
    return page;
}

} // namespace

// The widgets are made without a parent. The layout of the dialog adopts them, and the dialog then
// deletes them; this struct just keeps pointers.
ExportForm::ExportForm(QDialog& dialog) {
    auto* splitter = new QSplitter;
    // Keeps the user from dragging one of the halves down to nothing.
    splitter->setChildrenCollapsible(false);
    splitter->addWidget(createSettingsGroup());
    splitter->addWidget(stack({createTypeGroups(dialog), createLists()}));

    folder = named<QLineEdit>("lineEdit");
    chooseFolder = button("pushButton", "...");
    expressExport = button("expressExportPushButton", tr("Express Export"));
    buttons = named<QDialogButtonBox>("buttonBox", QDialogButtonBox::Ok | QDialogButtonBox::Cancel);

    auto* layout = new QVBoxLayout(&dialog);
    // Two of its longest texts stand side by side.
    layout->setContentsMargins(kMargin, kMargin, kMargin, kMargin);
    // The stretch factor gives all spare height to the splitter, while the rows below keep theirs.
    layout->addWidget(splitter, 1);
    // As one row, both stay where they are when the rest has to scroll.
    layout->addWidget(stack({rowWidget({new QLabel(tr("Export to folder")), folder, chooseFolder}),
                             rowWidget({expressExport, kStretch, buttons})}));
}

// Fields are assigned inside the calls that add them to the layout, so each row and its pointer
// are set in one place.
QWidget* ExportForm::createSettingsGroup() {
    auto* box = new QGroupBox(tr("Factor of packing graphs"));
    auto* rows = new QFormLayout(box);
    rows->setContentsMargins(kMargin, kMargin, kMargin, kMargin);
    rows->addRow(tr("Deployment platform"), platform = comboBox("deploymentPlatformComboBox"));
    rows->addRow(tr("Export mode"),
                 exportMode = comboBox("exportModeComboBox",
                                       {tr("One project file"), tr("Split project on scenes, load partly")}));
    // The row is the value that is stored and exported, here and for the optimization. New entries
    // belong at the end, or stored choices change their meaning.
    rows->addRow(tr("Quality"), quality = comboBox("qualityComboBox", {tr("best"), tr("medium"), tr("low")}));
    rows->addRow(tr("Optimization"), optimization = comboBox("optimizationComboBox", {tr("size"), tr("speed")}));
    // The dialog turns these texts into numbers and searches them from the top for a size that is
    // large enough, so they must be plain digits in rising order.
    rows->addRow(tr("Textures size"), textureSize = comboBox("textureSizeComboBox", {"1024", "2048", "4096", "8192"}));
    textureSize->setToolTip(tr("Texture size"));
    // Undoes the narrow width from comboBox(), so that the long names of the modes can be read
    // whole.
    exportMode->setSizeAdjustPolicy(QComboBox::AdjustToContents);
    exportMode->setMinimumContentsLength(0);
    // "Default" stands for no profile and is stored as -1. The dialog adds the profile names after
    // it, so profile 0 is in row 1.
    rows->addRow(tr("Packing profile"), packingProfile = comboBox("packingProfileComboBox", {tr("Default")}));
    rows->addRow(tr("Preloading profile"), preloadProfile = comboBox("preloadProfileComboBox", {tr("Default")}));

    datMaxSizeLabel = named<QLabel>("maxDatSizelabel", tr("Dat container max size"));
    datMaxSize = named<QSpinBox>("datMaxSizeSB");
    datMaxSize->setRange(kSmallestDatSize, kLargestDatSize);
    datMaxSize->setSuffix(tr(" mb"));
    rows->addRow(datMaxSizeLabel, datMaxSize);

    otherPlayer =
        named<QLabel>("otherPlayerLabel",
                      tr("These textures will be JPEG XR, which the Viewer does not read: the build needs another "
                         "player."));
    // Without wrapping, this long sentence would set the width of the whole column.
    otherPlayer->setWordWrap(true);

    // The elements of a braced list are evaluated from left to right, and the boxes stand in that
    // order from top to bottom. otherPlayer is already made above, as it needs its word wrap set.
    rows->addRow(stack({
        convertToPvr = checkBox("convertToPVRFormatCheckBox", tr("Convert to PVR format"),
                                tr("Compressing atlases in the selected format\n (platform, size and speed specify the "
                                   "compression format)")),
        otherPlayer,
        packResources = checkBox("packResourcesCheckBox", tr("Create dat container"),
                                 tr("Packs resources into a container with the extension .dat")),
        packDynamic = checkBox("dynpackageCheckBox", tr("Include dyn res in the dat container"),
                               tr("Include dynamic resources into .dat container")),
        dontPackExternal = checkBox("dontPatckExtResourcesCB", tr("Don't include external res in the dat container")),
        incremental = checkBox("incrementalExportCheck", tr("Incremental Export"),
                               tr("Compares new export atlases and last export atlases\nand if they are identical copy "
                                  "the compressed textures from last export to new export folder")),
        dontUseForIncremental = checkBox("dontUseExportForIncCB", tr("Don't use this export for incremental export")),
        forceContainerSettings = checkBox("forceContainerSettingsCheckbox", tr("Force container settings")),
        imgColorCorrosion = checkBox("imgColorCorrosionCheckbox", tr("Img color corrosion"),
                                     tr("Make borders with not null alpha for image\n(used when you need to place one "
                                        "image on another without graphic glitches on borders)")),
        updateImgMasks = checkBox("updateImgMaskBeforeExportCB", tr("Check and update img masks befor export")),
        launchScript = checkBox(
            "launchScriptAfterExportCheckBox", tr("Launch script after export"),
            "<p>" + tr("Launches system/scripts/build_layout%1 right after export is finished").arg(kScriptSuffix) +
                "</p>"),
        launchDefaultBuild = checkBox("launchDefBuildAfterExporCB", tr("Launch default build after export"),
                                      tr("This is create export as if the directory for export was left blank") + '\n' +
                                          tr("The build has only the current layout, and starts at once.")),
        assetComposerReadMode = checkBox("cbREReadMode", tr("Run Asset Composer in read mode to check atlasses")),
    }));
    // Matches packResources, which starts unchecked. The dialog changes this state when
    // packResources is toggled, and setting it to the value it already has sends no signal.
    packDynamic->setEnabled(false);
    return box;
}

// The button groups are no widgets, so no layout adopts them; they need the dialog as their parent
// to be deleted with it.
QWidget* ExportForm::createTypeGroups(QDialog& dialog) {
    textsType = new QButtonGroup(&dialog);
    exportType = new QButtonGroup(&dialog);
    excludePackResources = checkBox("addPackResCheckBox", tr("Don't include resources from packs into main export"));
    // The order of the radio buttons gives their ids. For the export type these are 1 for the
    // project, 2 for the project with packs and 3 for packs alone, and ExportScaleDialog compares
    // against these numbers.
    return stack({
        group(tr("Export type"),
              {addRadio(*exportType, "exportProjectRB", tr("Export only project")),
               addRadio(*exportType, "ExportProjectPacksRB", tr("Export project and additional packs")),
               addRadio(*exportType, "exportPacksRB", tr("Export additional packs")), excludePackResources}),
        group(tr("Texts export type"), {addRadio(*textsType, "DBRadioButton", tr("export texts as DB.")),
                                        addRadio(*textsType, "JSONRadioButton", tr("export texts as json."))}),
    });
}

// The lists stay empty here; the dialog gives them their names.
QWidget* ExportForm::createLists() {
    layouts = new CheckList("layoutsListWidget", kListSize);
    packs = new CheckList("addPakcListWidget", kListSize);
    stores = new CheckList("chooseStoreList", kListSize);

    QPushButton* selectAll = button("selectAll", tr("Select All"));
    QPushButton* deselectAll = button("deselectAll", tr("Deselect All"));
    // The handlers copy the pointer to the list instead of reaching it through this struct, and
    // the connection ends with the list.
    QObject::connect(selectAll, &QPushButton::clicked, packs, [list = packs] { list->setAllChecked(true); });
    QObject::connect(deselectAll, &QPushButton::clicked, packs, [list = packs] { list->setAllChecked(false); });

    // This group and the next are kept as fields because the dialog hides them when there is
    // nothing to choose from.
    packsGroup = group(tr("Choose additional packs"), {packs, rowWidget({selectAll, deselectAll})});
    storesGroup = group(tr("Choose store"), {stores});
    return stack({group(tr("Choose layout to export"), {layouts}), packsGroup, storesGroup});
}

} // namespace tessarine::level
