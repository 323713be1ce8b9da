#pragma once

// The programs of the toolkit: their names, their files and their settings.

#include <QSettings>
#include <QString>

#include <memory>

namespace tessarine {

enum class Program { LevelComposer, AssetComposer, TextComposer, EditorHub, Export, Viewer };

inline constexpr char kOrganisationName[] = "Tarvelmont";
inline constexpr char kOrganisationDomain[] = "tessarine.invalid";

/// The toolkit's version, four numbers with dots between them.
[[nodiscard]] QString toolkitVersion();

[[nodiscard]] QString programName(Program program);
/// The name of the program's file on this platform, for a build with this suffix.
[[nodiscard]] QString programFileName(Program program, const QString& buildSuffix = {});
/// The folder of the running program, without a trailing "/".
[[nodiscard]] QString programFolder();

/// "_beta" for a program file "LevelComposer_beta"; empty for a name without "_".
[[nodiscard]] QString buildSuffixOf(const QString& programPath);
/// The build suffix of the running program. Builds with different suffixes keep separate settings.
[[nodiscard]] QString getAppNameSuffix();

/// The user's settings store of a program.
[[nodiscard]] std::unique_ptr<QSettings> openSettings(Program program, const QString& buildSuffix = {});

/// Gives the application object its names and version, and makes local 8-bit text UTF-8. Called first in `main`.
void introduceProgram(Program program);

} // namespace tessarine
