/*
 * Holds pointers to the widgets of the export dialog, so that the dialog can fill, connect and
 * read them directly. The constructor sets each of them and adds the widgets to the given dialog.
 * That dialog must outlive any use of the pointers.
 */
#pragma once

#include "levelcomposer/dialogs/forms/CheckList.h"

#include <QButtonGroup>
#include <QCheckBox>
#include <QComboBox>
#include <QCoreApplication>
#include <QDialogButtonBox>
#include <QGroupBox>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QSpinBox>

namespace tessarine::level {

/// The controls of the export dialog, which owns them.
struct ExportForm {
    // Gives this plain struct a tr() with the named translation context. The macro ends in a
    // private section, hence the public: after it.
    Q_DECLARE_TR_FUNCTIONS(ExportScaleDialog)

public:
    explicit ExportForm(QDialog& dialog);

    QComboBox* platform;
    QComboBox* exportMode;
    QComboBox* quality;
    QComboBox* optimization;
    QComboBox* textureSize;
    QComboBox* packingProfile;
    QComboBox* preloadProfile;
    QLabel* datMaxSizeLabel;
    QSpinBox* datMaxSize;

    QCheckBox* convertToPvr;
    QLabel* otherPlayer;
    QCheckBox* packResources;
    QCheckBox* packDynamic;
    QCheckBox* dontPackExternal;
    QCheckBox* incremental;
    QCheckBox* dontUseForIncremental;
    QCheckBox* forceContainerSettings;
    QCheckBox* imgColorCorrosion;
    QCheckBox* updateImgMasks;
    QCheckBox* launchScript;
    QCheckBox* launchDefaultBuild;
    QCheckBox* assetComposerReadMode;
    QCheckBox* excludePackResources;

    /// The id of a button is the value of the setting.
    QButtonGroup* textsType;
    // Type 2 and above include packs, and 3 exports packs alone.
    QButtonGroup* exportType;

    CheckList* layouts;
    CheckList* packs;
    CheckList* stores;
    QGroupBox* packsGroup;
    QGroupBox* storesGroup;

    QLineEdit* folder;
    QPushButton* chooseFolder;
    QPushButton* expressExport;
    QDialogButtonBox* buttons;

private:
    // These run once, from the constructor, and set the fields above.
    QWidget* createSettingsGroup();
    QWidget* createTypeGroups(QDialog& dialog);
    QWidget* createLists();
};

} // namespace tessarine::level
