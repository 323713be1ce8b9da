#pragma once

#include "project/model/items/Layout.h"

#include <QWidget>

class QListWidget;
class QTreeWidget;
class QTreeWidgetItem;

namespace tessarine::level {

/// Edits a layout's profiles of one kind, each of which sorts screens into groups. The first profile, "Current",
/// shows what the screens say themselves and is never handed back.
class ProfileWidget : public QWidget {
    Q_OBJECT

public:
    using Groups = QMap<int, QList<int>>;
    struct Profile {
        QString name;
        /// The screen ids of each group; what a group's number means is up to the kind.
        Groups groups;
        /// Where it stood when the dialog opened; -1 for a new one.
        int place = -1;
        bool operator==(const Profile&) const = default;
    };

    [[nodiscard]] QStringList profileNames() const;
    void addProfile(const QString& name);
    void removeProfile(int index);
    void renameProfile(int index, const QString& name);
    /// Edits go into the profile that is shown, at once.
    void showProfile(int index);

    /// Hands the changed profiles to the layout. False when they are as they were.
    bool applyChanges();

protected:
    using ReadProfiles = QList<Profile> (*)(Layout& layout);
    ProfileWidget(Layout& layout, ReadProfiles readProfiles, const QString& groupsTitle);

    /// The groups that a profile is shown with, and their captions.
    [[nodiscard]] virtual QList<int> groupsOf(const Profile& profile) const = 0;
    virtual void describeGroup(QTreeWidgetItem& item, int group) const = 0;
    /// Whether a screen is in the list to choose from, and whether it may join a group.
    [[nodiscard]] virtual bool isOffered(const Profile& profile, int screenId) const = 0;
    [[nodiscard]] virtual bool mayJoin(int group, int screenId) const = 0;
    /// What two users can change side by side: a list for each screen. Called with these, gives the groups again.
    [[nodiscard]] virtual Groups byScreen(const Groups& groups) const { return groups; }
    virtual void store(const QList<Profile>& profiles) = 0;

    [[nodiscard]] Layout& editedLayout() const { return m_layout; }
    [[nodiscard]] Profile& shownProfile() { return m_profiles[m_shown]; }
    /// The selected group, or that of the selected screen; -1 when there is none.
    [[nodiscard]] int currentGroup() const;
    void refresh(int groupToSelect);
    /// Adds a button below the groups, which is enabled only while a profile can be edited.
    void addGroupButton(QWidget* button);

private:
    void moveRight();
    void moveLeft();
    void moveAllLeft();

    Layout& m_layout;
    const ReadProfiles m_readProfiles;
    const QList<Profile> m_original;
    QList<Profile> m_profiles;
    int m_shown = 0;
    QListWidget* m_screens;
    QTreeWidget* m_groups;
    QWidget* m_moveButtons;
    QWidget* m_groupButtons;
};

} // namespace tessarine::level
