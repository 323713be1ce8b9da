#include "common/environment/LockedSaves.h"

#include "common/environment/HeldPrompts.h"
#include "common/files/OpenFile.h"

#include <QFileInfo>
#include <QObject>

#include <algorithm>

namespace tessarine {

namespace {

/// Of a file that can no longer be read, as when a colleague's account has another group, nobody knows the content. In
/// a folder that is closed it cannot be replaced either, and the save tells why.
bool isOutdated(const KnownFile& file) {
    std::error_code error;
    return file.isOutdated() ||
           (file.version.exists() && QFileInfo::exists(file.path) &&
            !openFile(toPath(file.path), OpenFor::Reading, error) && error == std::errc::permission_denied);
}

} // namespace

std::unique_ptr<SaveLock> lockForSaving(std::span<KnownFile> files, const std::function<bool()>& mayReplace) {
    while (true) {
        auto lock = std::make_unique<SaveLock>(toPath(files.front().path));
        if (std::ranges::none_of(files, isOutdated))
            return lock;
        lock.reset();
        // The answer speaks of what is there now, not of what comes while the user thinks.
        const std::vector<KnownFile> former(files.begin(), files.end());
        for (KnownFile& file : files)
            file = KnownFile::of(file.path);
        if (!mayReplace()) {
            std::ranges::copy(former, files.begin());
            return nullptr;
        }
    }
}

Status checkNotOvertaken(SaveLock& lock, std::span<const KnownFile> files) {
    if (!lock.isBroken())
        return {};
    lock.takeAnew();
    const auto changed = std::ranges::find_if(files, isOutdated);
    if (changed == files.end())
        return {};
    return failure(QObject::tr("Another program has changed %1 meanwhile.").arg(QFileInfo(changed->path).fileName()));
}

bool saveLocked(const QString& path, Prompts& prompts, const std::function<bool(Prompts&)>& save) {
    HeldPrompts messages;
    auto lock = std::make_unique<SaveLock>(toPath(path));
    const bool saved = save(messages);
    lock.reset();
    messages.passTo(prompts);
    return saved;
}

} // namespace tessarine
