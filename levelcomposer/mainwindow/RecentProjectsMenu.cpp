/*
 * Keeps the paths of recent projects in the settings store and shows them in a fixed set of menu
 * entries, which are relabelled and never recreated.
 */
#include "levelcomposer/mainwindow/RecentProjectsMenu.h"

#include "common/files/qt/QtFiles.h"
#include "common/ui/Icons.h"

#include <QDir>

namespace tessarine::level {

namespace {

constexpr char kKey[] = "recent_projects";
constexpr int kMostProjects = 9;

} // namespace

RecentProjectsMenu::RecentProjectsMenu(QSettings& store) : m_store(store) {
    setObjectName("recentProjectsMenu");
    setIcon(tessarine::icon("folder"));
    for (int i = 0; i < kMostProjects; ++i) {
        QAction* entry = addAction(QString());
        // The path is read when the entry is triggered, since updates put other paths into the
        // same entry.
        connect(entry, &QAction::triggered, this, [this, entry] { emit projectChosen(entry->data().toString()); });
    }
    updateRecentProjectsActions(store.value(kKey).toStringList());
}

void RecentProjectsMenu::setRecentProject(const QString& path) {
    updateRecentProjectsActions(QStringList(QDir::toNativeSeparators(path)) + m_store.value(kKey).toStringList());
}

void RecentProjectsMenu::updateRecentProjectsActions(QStringList paths) {
    // The first of equal paths stays, so a reopened project moves up: C before A, B, C gives C, A,
    // B. Filtering comes before the cut, so dropped paths take no places.
    paths.removeDuplicates();
    paths.erase(std::remove_if(paths.begin(), paths.end(), [](const QString& path) { return !isStored(path); }),
                paths.end());
    paths = paths.mid(0, kMostProjects);
    m_store.setValue(kKey, paths);

    for (int i = 0; i < kMostProjects; ++i) {
        QAction* entry = actions()[i];
        entry->setVisible(i < paths.size());
        entry->setData(paths.value(i));
        // A single '&' would mark a mnemonic, so those in the path are doubled.
        entry->setText(QString("&%1 %2").arg(i + 1).arg(paths.value(i).replace('&', "&&")));
    }
    setEnabled(!paths.isEmpty());
}

} // namespace tessarine::level
