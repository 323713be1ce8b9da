#pragma once

#include "common/environment/Clock.h"
#include "common/environment/Prompts.h"
#include "common/files/qt/BackupNotices.h"

#include <QString>

#include <functional>
#include <vector>

namespace tessarine::assets {

/// What a resource project needs of the program around it. It outlives the projects that use it.
struct BaseContext {
    Prompts& prompts;
    Clock& clock;
    /// The element name of the chosen platform; empty while the values for all platforms are edited.
    QString platformTag;
    /// `asset_composer_log_mode`: deletions are logged when it is above 0.
    int logMode = 0;
    /// Called with the project folder before each base is read, for the per-project settings and the log file.
    std::function<void(const QString&)> openingBase = [](const QString&) {};
    /// Tells LevelComposer that a base file is being written (true) and that it is whole again (false).
    std::function<void(bool)> sendSavingState = [](bool) {};
    std::function<BackupPolicy()> backupPolicy = [] { return BackupPolicy{}; };
    BackupNotices backupNotices = {};
    /// What to tell once all files have been added, while many are: nobody could cancel a row of message boxes.
    std::vector<Prompt>* refusals = nullptr;

    /// For a file that is refused.
    void tellRefusal(const Prompt& refusal) {
        if (refusals)
            refusals->push_back(refusal);
        else
            prompts.ask(refusal);
    }
};

} // namespace tessarine::assets
