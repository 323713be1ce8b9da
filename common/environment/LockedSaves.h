#pragma once

// How to replace a file that other programs may save as well. Others wait for a `SaveLock`, but break one that is held
// for long. So the user is asked before it is taken, and told afterwards.

#include "common/environment/Prompts.h"
#include "common/files/SaveLock.h"
#include "common/files/qt/KnownFile.h"

#include <functional>
#include <memory>
#include <span>

namespace tessarine {

/// For files that are written together: to be held until they are. When another program has written one of them since
/// it was read or saved here, `mayReplace` asks whether that version may go. Null when it may not.
[[nodiscard]] std::unique_ptr<SaveLock> lockForSaving(std::span<KnownFile> files,
                                                      const std::function<bool()>& mayReplace);

/// For the moment before a locked file is replaced. A disk can hang for so long that others break the lock and save.
/// Then this takes the lock anew, and fails when one of the files is no longer as it was read or saved here.
Status checkNotOvertaken(SaveLock& lock, std::span<const KnownFile> files);

/// Calls `save` with the file locked, then shows what it has to say.
bool saveLocked(const QString& path, Prompts& prompts, const std::function<bool(Prompts&)>& save);

} // namespace tessarine
