/*
 * Builds the strip of background list, undo, redo and mode buttons, and turns their use into
 * signals. It holds no current mode: a click on a mode button only emits modeClicked, and the
 * highlight follows when showMode is called. That call also decides whether undo and redo can be
 * used.
 */
#include "assetcomposer/views/editor/TImageEditorToolsPanel.h"

#include "common/ui/Controls.h"
#include "common/ui/Icons.h"

namespace tessarine::assets {

namespace {

constexpr int kButtonSize = 35;
constexpr int kIconSize = 25;
constexpr int kGap = 40;

struct Tile {
    const char* text;
    const char* file;
};

// The position here is also the entry's index in the list, so choosing entry 2, "Black", loads
// "bg_pattern_total_black.png". The first one is what defaultTile returns and has to stay in
// front.
constexpr Tile kTiles[] = {
    {"(Default)", "bg_pattern_transparent.png"}, {"White", "bg_pattern_total_white.png"},
    {"Black", "bg_pattern_total_black.png"},     {"TWhite", "bg_pattern.png"},
    {"TBlack", "bg_pattern_black.png"},          {"TRed", "bg_pattern_red.png"},
    {"TGreen", "bg_pattern_green.png"},          {"TBlue", "bg_pattern_blue.png"},
};

QPushButton* stripButton(const QString& name, const QString& iconName, const QString& toolTip, const QString& keys) {
    auto* button = named<QPushButton>("button_mode_" + name);
    button->setFixedSize(kButtonSize, kButtonSize);
    if (!iconName.isEmpty())
        button->setIcon(icon(iconName));
    button->setIconSize({kIconSize, kIconSize});
    button->setToolTip(toolTip);
    // An empty string sets no shortcut.
    button->setShortcut(keys);
    return button;
}

} // namespace

TImageEditorToolsPanel::TImageEditorToolsPanel(QWidget* parent)
    : QWidget(parent), m_undo(stripButton("undo", "undo", tr("Undo (Ctrl+Z)"), "Ctrl+Z")),
      m_redo(stripButton("redo", "redo", tr("Redo (Ctrl+Y)"), "Ctrl+Y")) {
    QComboBox* tiles = comboBox("comboBox_bg_tile", {});
    tiles->setToolTip(tr("Background"));
    tiles->setMinimumHeight(kButtonSize);
    for (const Tile& tile : kTiles)
        tiles->addItem(icon(tile.file), tr(tile.text));
    QBoxLayout* layout = row({tiles, kStretch, m_undo, m_redo});
    layout->setContentsMargins({});
    layout->addSpacing(kGap);
    // Makes the panel the parent of the widgets already in the row, which were created without
    // one. The mode buttons added to the layout later get it at once.
    setLayout(layout);

    // This order is the order on the strip; the map filled from it serves only for lookup by mode.
    const std::pair<ImageEditMode, QPushButton*> buttons[] = {
        {ImageEditMode::HitMask, stripButton("hitmask", {}, {}, {})},
        {ImageEditMode::Pivot, stripButton("pivot", "pivot", tr("PIVOT EDIT"), "Ctrl+1")},
        {ImageEditMode::Shape, stripButton("shape", "hit-shapes", tr("SHAPE EDIT"), "Ctrl+2")},
        {ImageEditMode::Transform, stripButton("scale", "image-scale", tr("SCALE"), "Ctrl+3")},
        {ImageEditMode::Rotate, stripButton("rotate", "image-rotate", tr("ROTATE"), "Ctrl+4")},
        {ImageEditMode::Crop, stripButton("crop", "crop", tr("CROP"), "Ctrl+5")},
        {ImageEditMode::Erase, stripButton("erase", "eraser", tr("ERASE"), "Ctrl+6")},
    };
    for (const auto& [mode, button] : buttons) {
        m_modeButtons[mode] = button;
        layout->addWidget(button);
        // The mode is copied under a new name, because C++ before C++20 does not let a lambda
        // capture a structured binding.
        connect(button, &QPushButton::clicked, this, [this, chosen = mode] { emit modeClicked(chosen); });
    }
    // This button was made without an icon, so it gets a letter.
    m_modeButtons[ImageEditMode::HitMask]->setText("A");
    // Stays off until enableHitMask, as there is no mask to look at before one is set.
    m_modeButtons[ImageEditMode::HitMask]->setEnabled(false);

    // Connected after the list has been filled, so that adding the entries emits no tileChosen.
    connect(tiles, kComboBoxChanged, this, [this](int entry) { emit tileChosen(iconPath(kTiles[entry].file)); });
    connect(m_undo, &QPushButton::clicked, this, &TImageEditorToolsPanel::undoClicked);
    connect(m_redo, &QPushButton::clicked, this, &TImageEditorToolsPanel::redoClicked);
}

QPixmap TImageEditorToolsPanel::defaultTile() {
    return iconPath(kTiles[0].file);
}

void TImageEditorToolsPanel::showMode(ImageEditMode mode, bool undoAllowed) {
    // ImageEditMode::None has no button, so passing it clears every highlight.
    for (const auto& [buttonMode, button] : m_modeButtons)
        setButtonActive(*button, buttonMode == mode);
    // A disabled button does not react to its shortcut either, so this also turns off Ctrl+Z and
    // Ctrl+Y here.
    m_undo->setEnabled(undoAllowed);
    m_redo->setEnabled(undoAllowed);
}

void TImageEditorToolsPanel::enableHitMask() {
    m_modeButtons[ImageEditMode::HitMask]->setEnabled(true);
}

} // namespace tessarine::assets
