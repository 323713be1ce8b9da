#pragma once

#include "levelcomposer/dialogs/options/profiles/ProfileWidget.h"

namespace tessarine::level {

/// Lists, under each screen, the screens that are loaded ahead together with it.
class PreloadProfilesWidget : public ProfileWidget {
    Q_OBJECT

public:
    explicit PreloadProfilesWidget(Layout& layout);

private:
    [[nodiscard]] QList<int> groupsOf(const Profile&) const override { return editedLayout().getScreenIds(); }
    void describeGroup(QTreeWidgetItem& item, int group) const override;
    [[nodiscard]] bool isOffered(const Profile&, int) const override { return true; }
    [[nodiscard]] bool mayJoin(int group, int screenId) const override { return group != screenId; }
    void store(const QList<Profile>& profiles) override;
};

} // namespace tessarine::level
