#pragma once

#include "assetcomposer/app/commands/CommandGroup.h"
#include "common/files/qt/FileStamp.h"

#include <QHash>

namespace tessarine::assets {

/// Creating, opening, saving and closing projects, with the list of recent ones, the platform and the exports.
class ProjectCommands : public CommandGroup {
    Q_OBJECT

public:
    explicit ProjectCommands(const Workbench& bench);

    /// Without a path, and when the user wants that: the project of the last run, or one that the user chooses.
    void openAtStart(const QString& path);
    /// For a user who comes back from another program. False while that is still writing a picture, or the user is
    /// moving the pivot of one that it has written.
    [[nodiscard]] bool readOutsideChanges();

private:
    void NewProject();
    void OpenProject();
    void OpenExportedProject();
    void editProjectOptions(TProject& project);
    void fillPlatforms();
    void choosePlatform(int entry);
    /// Selects the same item again when `change` has had the project read anew.
    void keepSelection(const std::function<void()>& change);
    void alertAboutFonts();
    /// Puts the file, if any, first and drops the files that are gone.
    void updateRecentProjects(const QString& newest = {});
    [[nodiscard]] bool noteRepaintedPictures();

    /// When the pictures of the open project were last compared with its base; null before the first time.
    QDateTime m_picturesSeen;
    /// Those of which the user knows that no game can use them.
    QHash<QString, FileStamp> m_damagedPictures;
};

} // namespace tessarine::assets
