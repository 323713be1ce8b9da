/*
 * Declares a dialog that edits a copy of the user's options against an unchanging snapshot of the
 * stored ones.
 */
#pragma once

#include "assetcomposer/app/UserOptions.h"

#include <QDialog>

class QCheckBox;
class QComboBox;

namespace tessarine {
class UtilitiesTable;
}

namespace tessarine::assets {

/// AssetComposer's options. The theme is previewed at once; only "OK" stores anything.
class TOptionsDialog : public QDialog {
    Q_OBJECT

public:
    TOptionsDialog(EditorOptions& editorOptions, QWidget* parent);

    void accept() override;
    void reject() override;

private:
    void showStored();
    // Reads the widgets as they stand and stores nothing, so the preview can call it on every
    // change.
    [[nodiscard]] UserOptions chosen() const;

    EditorOptions& m_editorOptions;
    // Read before the widgets are made and const, so cancelling can return to it.
    const UserOptions m_stored = UserOptions::read();
    QComboBox* m_dirViewMode;
    QComboBox* m_frameViewMode;
    QCheckBox* m_openOnStart;
    QCheckBox* m_scaleShapes;
    QCheckBox* m_levelComposerTheme;
    QCheckBox* m_shapeEditorOnTop;
    QCheckBox* m_showItemOnDrag;
    QComboBox* m_styleSheet;
    QComboBox* m_background;
    UtilitiesTable* m_utilities;
};

} // namespace tessarine::assets
