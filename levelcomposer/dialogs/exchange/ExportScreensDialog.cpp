#include "levelcomposer/dialogs/exchange/ExportScreensDialog.h"

#include "common/environment/Programs.h"
#include "common/ui/Controls.h"
#include "common/ui/Windows.h"

#include <QListWidget>
#include <QSettings>

namespace tessarine::level {

namespace {

constexpr char kPlaceKeys[] = "export_screens_";
constexpr QSize kFirstSize{400, 300};

std::unique_ptr<QSettings> editorSettings() {
    return openSettings(Program::LevelComposer, getAppNameSuffix());
}

} // namespace

ExportScreensDialog::ExportScreensDialog(const QList<Screen*>& screens, QWidget* parent)
    : QDialog(parent), m_screens(screens), m_list(named<QListWidget>("screensListWidget")) {
    m_list->setSelectionMode(QAbstractItemView::ExtendedSelection);
    for (const Screen* screen : screens)
        m_list->addItem(screen->getName());
    connect(&fillDialog(*this, tr("Export screens"), {m_list}), &QDialogButtonBox::clicked, this,
            [this] { storePlace(*this, *editorSettings(), kPlaceKeys); });

    resize(kFirstSize);
    restorePlace(*this, *editorSettings(), kPlaceKeys);
}

QList<Screen*> ExportScreensDialog::selectedScreens() const {
    QList<Screen*> selected;
    for (int row = 0; row < m_list->count(); ++row) {
        if (m_list->item(row)->isSelected())
            selected << m_screens[row];
    }
    return selected;
}

} // namespace tessarine::level
