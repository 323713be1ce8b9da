#pragma once

#include "levelcomposer/editors/SpecialEditorDialog.h"

namespace tessarine::level {

/// The editor of an animation: one `CurveEditor` below the other, for each curve that the catalogue defines.
class ObjectAnimationsDialog : public SpecialEditorDialog {
    Q_OBJECT

public:
    ObjectAnimationsDialog(const EditorServices& services, QWidget* parent);

private:
    [[nodiscard]] QWidget* createContent(const EditorPage::Binding& binding) override;
};

} // namespace tessarine::level
