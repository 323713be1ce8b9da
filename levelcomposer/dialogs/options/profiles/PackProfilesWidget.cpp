/*
 * Turns a layout's stored screen-to-pack maps into lists of screens for each pack, and turns them
 * back when the profiles are stored. The base class reads the profiles through `profilesOf` and
 * builds its view from `groupsOf`, `describeGroup` and `isOffered`. `byScreen` gives it a form in
 * which changes can be merged screen by screen.
 */
#include "levelcomposer/dialogs/options/profiles/PackProfilesWidget.h"

#include "common/ui/Controls.h"
#include "common/ui/Icons.h"

#include <QTreeWidget>

namespace tessarine::level {

namespace {

/// Unused numbers between packs are shown as empty packs, but a stray huge number must not ask for millions of rows.
constexpr int kMostEmptyPacks = 1000;

QList<ProfileWidget::Profile> profilesOf(Layout& layout) {
    QList<ProfileWidget::Profile> profiles;
    for (const PackProfile& stored : layout.getPackProfilesWithCurrent()) {
        ProfileWidget::Profile profile{stored.name, {}, profiles.size()};
        for (auto screen = stored.packIds.cbegin(); screen != stored.packIds.cend(); ++screen) {
            // A screen with a negative pack number enters no group, so `isOffered` keeps it in the
            // list to choose from.
            if (screen.value() >= 0)
                profile.groups[screen.value()] << screen.key();
        }
        profiles << profile;
    }
    return profiles;
}

} // namespace

PackProfilesWidget::PackProfilesWidget(Layout& layout) : ProfileWidget(layout, profilesOf, tr("Packs")) {
    addGroupButton(actionButton("addPack", "add", tr("Add pack"), [this] {
        const int pack = groupsOf(shownProfile()).last() + 1;
        shownProfile().groups.insert(pack, {});
        refresh(pack);
    }));
}

QList<int> PackProfilesWidget::groupsOf(const Profile& profile) const {
    QMap<int, QList<int>> packs = profile.groups;
    // Pack 0 is shown even for an empty profile, so `last()` on the result has a value. Packs 0
    // and 3 give rows 0 to 3; packs 2 and 5000 give 0 to 1000, then 5000.
    const int last = packs.isEmpty() ? 0 : std::min(packs.lastKey(), kMostEmptyPacks);
    for (int pack = 0; pack <= last; ++pack)
        packs.insert(pack, {});
    return packs.keys();
}

void PackProfilesWidget::describeGroup(QTreeWidgetItem& item, int group) const {
    item.setText(0, QString::number(group));
    item.setIcon(0, icon("package"));
}

bool PackProfilesWidget::isOffered(const Profile& profile, int screenId) const {
    return std::none_of(profile.groups.cbegin(), profile.groups.cend(),
                        [screenId](const QList<int>& pack) { return pack.contains(screenId); });
}

ProfileWidget::Groups PackProfilesWidget::byScreen(const Groups& groups) const {
    // Packs {0: [4, 7], 1: [9]} become {4: [0], 7: [0], 9: [1]}, and a second call turns them
    // back. An empty pack has no screen to carry it and is dropped.
    Groups swapped;
    for (auto group = groups.cbegin(); group != groups.cend(); ++group) {
        for (const int member : *group)
            swapped[member] << group.key();
    }
    return swapped;
}

void PackProfilesWidget::store(const QList<Profile>& profiles) {
    QList<PackProfile> stored;
    for (const Profile& profile : profiles) {
        stored.append({profile.name});
        for (auto pack = profile.groups.cbegin(); pack != profile.groups.cend(); ++pack) {
            for (const int screenId : *pack)
                stored.last().packIds.insert(screenId, pack.key());
        }
    }
    editedLayout().setPackProfiles(stored);
}

} // namespace tessarine::level
