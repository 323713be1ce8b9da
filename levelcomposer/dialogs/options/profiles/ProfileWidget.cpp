/*
 * Shows one profile at a time as a list of screens beside a tree of groups, and lets the user move
 * screens between the two. The move methods change the shown entry of `m_profiles` and then call
 * `refresh`, which rebuilds both views from it. `m_original` keeps the state read at opening;
 * `applyChanges` compares against it and merges the edits into what the layout holds by then. The
 * views stay empty until `showProfile` is called for the first time.
 */
#include "levelcomposer/dialogs/options/profiles/ProfileWidget.h"

#include "common/ui/Controls.h"
#include "common/ui/TextRoom.h"
#include "levelcomposer/dialogs/forms/Changes.h"
#include "levelcomposer/dialogs/options/profiles/ScreenItems.h"

#include <QTreeWidget>

namespace tessarine::level {

namespace {

/// The group's number on a top-level row, the screen's id on the rows below it.
int numberOf(const QTreeWidgetItem& item) {
    return item.data(0, kScreenIdRole).toInt();
}

} // namespace

// A virtual call in this constructor would not reach the derived class, so the reader comes in as
// a plain function and the views are not filled yet.
ProfileWidget::ProfileWidget(Layout& layout, ReadProfiles readProfiles, const QString& groupsTitle)
    : m_layout(layout), m_readProfiles(readProfiles), m_original(readProfiles(layout)), m_profiles(m_original),
      m_screens(named<QListWidget>("screensList")), m_groups(named<QTreeWidget>("groupsTree")),
      m_groupButtons(rowWidget({})) {
    m_screens->setSelectionMode(QAbstractItemView::ExtendedSelection);
    m_groups->setSelectionMode(QAbstractItemView::ExtendedSelection);
    m_groups->setHeaderHidden(true);
    scrollToLongNames(*m_groups);
    m_groupButtons->layout()->setAlignment(Qt::AlignLeft);
    const auto moveAllRight = [this] {
        // With everything selected, `moveRight` does the rest, and `mayJoin` still keeps out what
        // does not belong.
        m_screens->selectAll();
        moveRight();
    };
    m_moveButtons = columnWidget({kStretch, actionButton("moveRight", {}, ">", [this] { moveRight(); }),
                                  actionButton("moveLeft", {}, "<", [this] { moveLeft(); }),
                                  actionButton("moveAllRight", {}, ">>", moveAllRight),
                                  actionButton("moveAllLeft", {}, "<<", [this] { moveAllLeft(); }), kStretch});
    for (QToolButton* button : m_moveButtons->findChildren<QToolButton*>())
        button->setSizePolicy(QSizePolicy::Minimum, QSizePolicy::Fixed);
    QBoxLayout* lists =
        row({group(tr("Screens"), {m_screens}), m_moveButtons, group(groupsTitle, {m_groups, m_groupButtons})});
    lists->setStretch(0, 1);
    lists->setStretch(2, 1);
    lists->setContentsMargins({});
    setLayout(lists);
}

void ProfileWidget::addGroupButton(QWidget* button) {
    m_groupButtons->layout()->addWidget(button);
}

QStringList ProfileWidget::profileNames() const {
    QStringList names;
    for (const Profile& profile : m_profiles)
        names << profile.name;
    return names;
}

void ProfileWidget::addProfile(const QString& name) {
    m_profiles.append({name});
}

void ProfileWidget::removeProfile(int index) {
    // Entry 0, "Current", cannot be removed. Showing the one before keeps `m_shown` inside the
    // shortened list.
    if (index > 0 && index < m_profiles.size()) {
        m_profiles.removeAt(index);
        showProfile(index - 1);
    }
}

void ProfileWidget::renameProfile(int index, const QString& name) {
    m_profiles[index].name = name;
}

void ProfileWidget::showProfile(int index) {
    m_shown = index;
    // "Current" can be looked at but not edited.
    m_moveButtons->setEnabled(index > 0);
    m_groupButtons->setEnabled(index > 0);
    refresh(groupsOf(shownProfile()).value(0));
}

bool ProfileWidget::applyChanges() {
    if (m_profiles == m_original)
        return false;
    // Read afresh, since others may have changed the layout while the dialog was open.
    QList<Profile> present = m_readProfiles(m_layout);
    // From behind, since a deletion moves those that follow.
    for (int place = m_original.size() - 1; place > 0; --place) {
        const Profile& original = m_original[place];
        const auto edited = std::ranges::find(m_profiles, place, &Profile::place);
        // Others have moved it forward if they have deleted one before it.
        int found = std::min(place, present.size() - 1);
        // Take profiles A, B and C at places 1 to 3, with A deleted by a colleague: C is sought
        // from min(3, 2) = 2 and found there. Ending at 0 means that the profile is gone, as 0 is
        // "Current".
        while (found > 0 && present[found].name != original.name)
            --found;
        if (edited == m_profiles.end()) {
            // What a colleague has put into it since stays.
            if (found > 0 && present[found].groups == original.groups)
                present.removeAt(found);
        } else if (found > 0) {
            // The three states are what the layout holds now, what it held at opening and what the
            // user made of it. They are merged in the form that `byScreen` gives, and its second
            // call turns the result back into groups.
            const Groups groups =
                withChanges(byScreen(present[found].groups), byScreen(original.groups), byScreen(edited->groups));
            present[found] = {edited->name, byScreen(groups)};
        } else if (*edited != original) {
            // Deleted by others but changed here: it comes back at the end, so that the user's
            // work is kept. An unchanged one stays deleted.
            present << *edited;
        }
    }
    std::ranges::copy_if(
        m_profiles, std::back_inserter(present), [](int place) { return place < 0; }, &Profile::place);
    store(present.mid(1));
    return true;
}

void ProfileWidget::refresh(int groupToSelect) {
    const Profile& profile = shownProfile();
    m_screens->clear();
    for (const Screen* screen : m_layout.getScreens()) {
        if (isOffered(profile, screen->id()))
            addScreenItem(*m_screens, *screen);
    }

    m_groups->clear();
    for (const int number : groupsOf(profile)) {
        auto* groupItem = new QTreeWidgetItem(m_groups);
        groupItem->setData(0, kScreenIdRole, number);
        describeGroup(*groupItem, number);
        for (const int id : profile.groups.value(number)) {
            // An id whose screen is no longer in the layout gets no row but stays in the profile.
            if (const Screen* screen = m_layout.getScreenById(id)) {
                auto* item = new QTreeWidgetItem(groupItem, {screen->getName()});
                item->setIcon(0, icon(screen->iconName()));
                item->setData(0, kScreenIdRole, id);
            }
        }
        if (number == groupToSelect)
            m_groups->setCurrentItem(groupItem);
    }
    m_groups->expandAll();
}

int ProfileWidget::currentGroup() const {
    const QTreeWidgetItem* item = m_groups->currentItem();
    if (!item)
        return -1;
    return numberOf(item->parent() ? *item->parent() : *item);
}

void ProfileWidget::moveRight() {
    const int target = currentGroup();
    if (target < 0)
        return;
    for (int i = 0; i < m_screens->count(); ++i) {
        const int id = screenIdOf(*m_screens->item(i));
        if (m_screens->item(i)->isSelected() && mayJoin(target, id) &&
            !shownProfile().groups.value(target).contains(id))
            shownProfile().groups[target] << id;
    }
    refresh(target);
}

void ProfileWidget::moveLeft() {
    // The loop changes the profile and not the tree, so the selected items stay valid until
    // `refresh` rebuilds them.
    for (const QTreeWidgetItem* item : m_groups->selectedItems()) {
        if (item->parent())
            shownProfile().groups[numberOf(*item->parent())].removeAll(numberOf(*item));
    }
    refresh(currentGroup());
}

void ProfileWidget::moveAllLeft() {
    const int source = currentGroup();
    // Without this test `operator[]` would add an empty group, and `applyChanges` would take the
    // profile for changed.
    if (shownProfile().groups.contains(source))
        shownProfile().groups[source].clear();
    refresh(source);
}

} // namespace tessarine::level
