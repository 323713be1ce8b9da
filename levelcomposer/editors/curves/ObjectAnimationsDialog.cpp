/*
 * Stacks a CurveEditor in one scrolling column for each top-level kind of the special data that
 * has further kinds below it.
 */
#include "levelcomposer/editors/curves/ObjectAnimationsDialog.h"

#include "common/ui/Controls.h"
#include "levelcomposer/editors/curves/CurveEditor.h"

#include <QScrollArea>

namespace tessarine::level {

ObjectAnimationsDialog::ObjectAnimationsDialog(const EditorServices& services, QWidget* parent)
    : SpecialEditorDialog(services, {"ObjectAnimationsDialog", Message::AnimationsSetup, {860, 594}}, parent) {}

QWidget* ObjectAnimationsDialog::createContent(const EditorPage::Binding& binding) {
    QWidget* curves = columnWidget({});
    for (const PropertyDef* curve : specialData()->kindsBelow({})) {
        if (!specialData()->kindsBelow({{curve->id}}).empty())
            curves->layout()->addWidget(new CurveEditor(binding, curve->id));
    }
    auto* area = named<QScrollArea>("scrollArea");
    // Lets the column grow with the dialog; otherwise it would stay at its own preferred size
    // inside the area.
    area->setWidgetResizable(true);
    area->setWidget(curves);
    return columnWidget({area});
}

} // namespace tessarine::level
