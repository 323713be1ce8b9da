/*
 * Mirrors the project's layouts in a combo box. A change to the list, to the current layout or to
 * a layout's name rebuilds all entries from the document, and a choice made by the user goes to
 * the project first, after which the box shows whatever the document then holds.
 */
#include "levelcomposer/mainwindow/LayoutComboBox.h"

#include "common/ui/Icons.h"
#include "common/ui/PlainTexts.h"

#include <QSignalBlocker>

namespace tessarine::level {

LayoutComboBox::LayoutComboBox(Project& project) : m_project(project) {
    setObjectName("layoutComboBox");
    // After a look into the list, the arrow keys go on where they were.
    setFocusPolicy(Qt::TabFocus);
    setSizeAdjustPolicy(AdjustToMinimumContentsLengthWithIcon);
    ProjectDocument& document = project.document();
    connect(&document, &ProjectDocument::layoutsChanged, this, &LayoutComboBox::refill);
    connect(&document, &ProjectDocument::currentLayoutChanged, this, &LayoutComboBox::refill);
    connect(&document.context(), &ModelContext::nameChanged, this, [this](const PropertyOwner* item) {
        if (item->kind() == ItemKind::Layout)
            refill();
    });
    connect(this, qOverload<int>(&QComboBox::currentIndexChanged), this, [this](int index) {
        m_project.changeLayout(m_project.document().layoutAt(index));
        // It may have been refused.
        refill();
    });
    refill();
}

void LayoutComboBox::refill() {
    // Clearing and filling change the current index. Unblocked, that would run the constructor's
    // handler, which calls changeLayout with rows nobody chose and then refill again.
    const QSignalBlocker quiet(this);
    clear();
    for (const auto& layout : m_project.document().layouts())
        addItem(icon("layout"), layout->getName());
    setCurrentIndex(m_project.document().currentLayoutIndex());
    setToolTip(plainToolTip(tr("Layout: %1").arg(currentText())));
}

} // namespace tessarine::level
