#pragma once

#include "levelcomposer/editors/LevelDialog.h"

namespace tessarine::level {

class ObjectEffectImportWizard;

/// The editor of an effect, which also imports effects from an archive.
class ObjectEffectDialog : public LevelDialog {
    Q_OBJECT

public:
    using LevelDialog::LevelDialog;

private:
    void addControls(QLayout& buttonRow, QBoxLayout& rows) override;
    void runImport(ObjectEffectImportWizard& wizard);
    /// Appends those of the blocks that belong on the current tab. False when there is none.
    bool takeImportedProperties(SpecialData::Blocks imported);
};

} // namespace tessarine::level
