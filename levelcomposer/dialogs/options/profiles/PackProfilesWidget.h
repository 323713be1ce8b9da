#pragma once

#include "levelcomposer/dialogs/options/profiles/ProfileWidget.h"

namespace tessarine::level {

/// Sorts screens into numbered packs; a screen lies in one pack at most.
class PackProfilesWidget : public ProfileWidget {
    Q_OBJECT

public:
    explicit PackProfilesWidget(Layout& layout);

private:
    [[nodiscard]] QList<int> groupsOf(const Profile& profile) const override;
    void describeGroup(QTreeWidgetItem& item, int group) const override;
    [[nodiscard]] bool isOffered(const Profile& profile, int screenId) const override;
    [[nodiscard]] bool mayJoin(int, int) const override { return true; }
    [[nodiscard]] Groups byScreen(const Groups& groups) const override;
    void store(const QList<Profile>& profiles) override;
};

} // namespace tessarine::level
