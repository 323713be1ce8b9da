#pragma once

// The operations of common/files for callers that hold their paths and texts as QString.

#include "common/files/Files.h"
#include "common/files/Paths.h"

#include <QByteArray>
#include <QStringList>

#include <optional>

namespace tessarine {

[[nodiscard]] std::filesystem::path toPath(const QString& path);
[[nodiscard]] QString fromPath(const std::filesystem::path& path);

[[nodiscard]] inline Failure failure(const QString& reason) {
    return {reason.toStdString()};
}

/// The reason of a failed `Status` or `Result`.
template <typename Outcome>
[[nodiscard]] QString reasonOf(const Outcome& outcome) {
    return QString::fromStdString(outcome.reason());
}

[[nodiscard]] bool isStored(const QString& path);
/// The names of the files in a folder that match, with those that `isStored` would put back.
[[nodiscard]] QStringList storedNames(const QString& folder, const QString& pattern);
Result<QByteArray> readFile(const QString& path);
Status writeFile(const QString& path, const QByteArray& bytes, Durability durability = Durability::Precious,
                 const BeforeReplacing& mayReplace = {});
Status copyFile(const QString& source, const QString& target, IfExists ifExists = IfExists::Fail,
                Durability durability = Durability::Precious);
Status makeFolder(const QString& folder);
Status copyFolder(const QString& source, const QString& target, IfExists ifExists = IfExists::Fail);
Status removeFolder(const QString& folder);
Status removeEmptyFolders(const QString& folder);

[[nodiscard]] std::optional<QString> containedPath(const QString& folder, const QString& name);
[[nodiscard]] bool isPlainName(const QString& name);
[[nodiscard]] bool isWithinFolder(const QString& folder, const QString& path);

/// `fileName` with its last suffix replaced; `suffix` may come with or without its dot.
[[nodiscard]] QString replaceSuffix(const QString& fileName, const QString& suffix);

} // namespace tessarine
