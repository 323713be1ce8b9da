/*
 * Gathers four search pages in the tabs of one dialog and passes their found rows on through a
 * single signal. A caller opens it with showTab(), which hands the id to the page it belongs to,
 * selects that tab and brings the dialog to the front.
 */
#include "levelcomposer/analysis/ui/find/FindAllDialog.h"

#include "common/ui/Controls.h"
#include "common/ui/Windows.h"

#include <QDialogButtonBox>

namespace tessarine::level {
namespace {

constexpr QSize kInitialSize(432, 355);

} // namespace

FindAllDialog::FindAllDialog(Project& project, QWidget* parent)
    : QDialog(parent), m_tabs(named<QTabWidget>("tabWidget")), m_item(new FindItemDialog(project)),
      m_resource(new FindItemResDialog(project, UsageKind::Resource)),
      m_text(new FindItemResDialog(project, UsageKind::Text)), m_edit(new FindAndReplaceItemDialog(project)) {
    m_texts.set(this, "windowTitle", QT_TR_NOOP("Find"));
    m_texts.addTab(*m_tabs, m_item, QT_TR_NOOP("Find Item"));
    m_texts.addTab(*m_tabs, m_resource, QT_TR_NOOP("Find Res"));
    m_texts.addTab(*m_tabs, m_text, QT_TR_NOOP("Find Text"));
    m_texts.addTab(*m_tabs, m_edit, QT_TR_NOOP("Find and Edit"));
    auto* buttons = named<QDialogButtonBox>("buttonBoxClose", QDialogButtonBox::Cancel);
    // Otherwise Enter in a field could press this button and close the dialog.
    buttons->button(QDialogButtonBox::Cancel)->setAutoDefault(false);
    setLayout(column({m_tabs, buttons}));
    resize(kInitialSize);

    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);
    // Finds the pages through the widget tree, so the tabs must be filled and in the layout by
    // now.
    for (const SearchPage* page : findChildren<SearchPage*>())
        connect(page, &SearchPage::rowFound, this, &FindAllDialog::rowFound);
}

void FindAllDialog::showTab(Tab tab, int id) {
    // Pages other than the chosen one get kNoId, so no earlier id stays in them. The edit tab
    // takes no id.
    m_item->setObjectId(tab == Tab::Item ? id : kNoId);
    m_resource->setId(tab == Tab::Resource ? id : kNoId);
    m_text->setId(tab == Tab::Text ? id : kNoId);
    m_edit->fillLists();
    // The values of Tab must follow the order in which the constructor adds the tabs.
    m_tabs->setCurrentIndex(static_cast<int>(tab));
    m_tabs->currentWidget()->setFocus();
    bringToFront(*this);
}

} // namespace tessarine::level
