/*
 * Shows the stored options in widgets, previews theme changes while the dialog is open, and either
 * stores the result or puts the old theme back. The snapshot taken at construction fills the
 * widgets and serves as the way back; chosen() reads the widgets into a fresh set of options for
 * both the preview and the storing. The drag option and the utilities travel outside that set and
 * are handled separately.
 */
#include "assetcomposer/app/dialogs/TOptionsDialog.h"

#include "assetcomposer/views/OwnSettings.h"
#include "common/ui/Controls.h"
#include "common/ui/Icons.h"
#include "common/ui/UtilitiesTable.h"

namespace tessarine::assets {

namespace {

constexpr QSize kFirstSize(526, 352);
// The file name is both the icon and the item's data, and it is the data that is stored, so a
// caption can change without touching saved settings.
constexpr std::pair<const char*, const char*> kBackgrounds[] = {
    {"White", "bg_pattern.png"},     {"Green", "bg_pattern_green.png"}, {"Red", "bg_pattern_red.png"},
    {"Blue", "bg_pattern_blue.png"}, {"Black", "bg_pattern_black.png"},
};

} // namespace

TOptionsDialog::TOptionsDialog(EditorOptions& editorOptions, QWidget* parent)
    : QDialog(parent, Qt::WindowStaysOnTopHint), m_editorOptions(editorOptions),
      m_dirViewMode(comboBox("uiDirectoryViewMode", {tr("Full Source Images"), tr("Cropped Images")})),
      m_frameViewMode(comboBox("uiFrameViewMode", {tr("Image Center to Center"), tr("Image Pivot to Center")})),
      m_openOnStart(named<QCheckBox>("openProjectOnStartCB", tr("Open project dialog on start"))),
      m_scaleShapes(named<QCheckBox>("scaleShapesOnStartCB", tr("Scale shapes on start"))),
      m_levelComposerTheme(named<QCheckBox>("loadLevelComposerThemeCB", tr("Load LevelComposer Theme"))),
      m_shapeEditorOnTop(named<QCheckBox>("shapeEditorOnTop", tr("Shape Editor always on top"))),
      m_showItemOnDrag(named<QCheckBox>("showItemOnDrag", tr("Show item in tree on drag"))),
      m_styleSheet(comboBox("stylesheetsCB", styleSheetNames())), m_background(comboBox("alphaBGColorCB", {})),
      m_utilities(new UtilitiesTable) {
    setWindowTitle(tr("Options"));
    for (const auto& [text, file] : kBackgrounds)
        m_background->addItem(icon(file), text, file);
    QLayout* editor = form({{tr("Directory View Mode:"), m_dirViewMode},
                            {tr("Frame View Mode:"), m_frameViewMode},
                            {{}, m_openOnStart},
                            {{}, m_scaleShapes},
                            {{}, m_levelComposerTheme},
                            {{}, m_shapeEditorOnTop},
                            {{}, m_showItemOnDrag},
                            {tr("Style sheet:"), m_styleSheet},
                            {tr("Alpha BG color :"), m_background}});
    setLayout(column(
        {tabs({{tr("Editor Settings"), editor}, {tr("Scripts"), column({m_utilities})}}), okCancelButtons(*this)}));
    resize(kFirstSize);
    // Must come before the connections below. Setting the widgets emits their change signals, and
    // a preview started halfway would apply a theme from partly filled widgets.
    showStored();

    const auto preview = [this] { chosen().applyTheme(m_editorOptions); };
    connect(m_styleSheet, kComboBoxChanged, this, preview);
    connect(m_levelComposerTheme, &QCheckBox::toggled, this, preview);
    connect(m_levelComposerTheme, &QCheckBox::toggled, m_styleSheet, &QWidget::setDisabled);
}

void TOptionsDialog::accept() {
    chosen().write();
    OwnSettings store;
    store.setValue("editor_showItemOnDrag", m_showItemOnDrag->isChecked());
    writeUtilities(store, m_utilities->utilities());
    // The running editor's copy is updated along with the stored value, so the choice takes effect
    // without a restart.
    m_editorOptions.showItemOnDrag = m_showItemOnDrag->isChecked();
    m_editorOptions.writeEditorOptions();
    QDialog::accept();
}

// Escape and the window's close button also end here, so each way of leaving without OK undoes the
// preview.
void TOptionsDialog::reject() {
    m_stored.applyTheme(m_editorOptions);
    QDialog::reject();
}

void TOptionsDialog::showStored() {
    // The index has to agree with the order of the captions in the constructor and with the casts
    // in chosen().
    m_dirViewMode->setCurrentIndex(m_stored.dirViewMode == ThumbnailMode::FullSource ? 0 : 1);
    m_frameViewMode->setCurrentIndex(m_stored.frameViewMode == ImageCentring::Centre ? 0 : 1);
    m_openOnStart->setChecked(m_stored.openProjectOnStart);
    m_scaleShapes->setChecked(m_stored.scaleShapesOnStart);
    m_levelComposerTheme->setChecked(m_stored.loadLevelComposerTheme);
    m_shapeEditorOnTop->setChecked(m_stored.shapeEditorOnTop);
    m_showItemOnDrag->setChecked(m_editorOptions.showItemOnDrag);
    m_styleSheet->setCurrentIndex(m_styleSheet->findText(m_stored.styleSheet));
    // The connection that does this on a toggle is made only after this method has run.
    m_styleSheet->setDisabled(m_stored.loadLevelComposerTheme);
    m_background->setCurrentIndex(m_background->findData(m_stored.background));
    m_utilities->setUtilities(readUtilities(OwnSettings()));
}

UserOptions TOptionsDialog::chosen() const {
    return {.dirViewMode = static_cast<ThumbnailMode>(m_dirViewMode->currentIndex()),
            .frameViewMode = static_cast<ImageCentring>(m_frameViewMode->currentIndex()),
            .toolbarIconSize = m_stored.toolbarIconSize,
            .openProjectOnStart = m_openOnStart->isChecked(),
            .loadLevelComposerTheme = m_levelComposerTheme->isChecked(),
            .styleSheet = m_styleSheet->currentText(),
            .scaleShapesOnStart = m_scaleShapes->isChecked(),
            .background = m_background->currentData().toString(),
            .shapeEditorOnTop = m_shapeEditorOnTop->isChecked()};
}

} // namespace tessarine::assets
