/*
 * Edits which screens are loaded ahead with which: every screen of the layout is a group, keyed by
 * its id, and the group lists the ids of other screens. A screen may lie in several groups, so it
 * stays on offer after it has been moved into one.
 */
#include "levelcomposer/dialogs/options/profiles/PreloadProfilesWidget.h"

#include "common/ui/Icons.h"

#include <QTreeWidget>

namespace tessarine::level {

namespace {

QList<ProfileWidget::Profile> profilesOf(Layout& layout) {
    QList<ProfileWidget::Profile> profiles;
    for (const PreloadProfile& stored : layout.getPreloadProfilesWithCurrent())
        profiles.append({stored.name, stored.preloadIds, profiles.size()});
    return profiles;
}

} // namespace

PreloadProfilesWidget::PreloadProfilesWidget(Layout& layout) : ProfileWidget(layout, profilesOf, tr("Preload")) {}

void PreloadProfilesWidget::describeGroup(QTreeWidgetItem& item, int group) const {
    const Screen& screen = *editedLayout().getScreenById(group);
    item.setText(0, screen.getName());
    item.setIcon(0, icon(screen.iconName()));
}

void PreloadProfilesWidget::store(const QList<Profile>& profiles) {
    QList<PreloadProfile> stored;
    for (const Profile& profile : profiles) {
        stored.append({profile.name});
        // Going by the layout's screens drops groups whose screen is gone, and writes an empty
        // list for a screen that has none.
        for (const int screenId : groupsOf(profile))
            stored.last().preloadIds.insert(screenId, profile.groups.value(screenId));
    }
    editedLayout().setPreloadProfiles(stored);
}

} // namespace tessarine::level
