#pragma once

#include "common/environment/Programs.h"
#include "common/environment/SettingsKeys.h"
#include "common/files/qt/Backups.h"

namespace tessarine {

/// Where the user has told LevelComposer to keep backups. The other editors put theirs into a sub-folder there.
[[nodiscard]] inline BackupPolicy sharedBackupPolicy(const QString& subFolder = {}) {
    const std::unique_ptr<QSettings> store = openSettings(Program::LevelComposer);
    const ReadSetting read{*store};
    BackupPolicy policy{.subFolder = subFolder};
    read("editor_bak_save_mode", policy.mode);
    read("editor_bak_save_dir", policy.chosenFolder);
    return policy;
}

} // namespace tessarine
