#pragma once

#include "common/environment/Programs.h"
#include "common/environment/Prompts.h"

#include <vector>

namespace tessarine {

/// A platform that a game can be exported for.
struct PlatformTypeDef {
    int id = 0;
    /// Shown to the user, and the key of the platform's export settings.
    QString nm;
    /// Blank-separated words for the build script.
    QString os;
    /// The platform's folder in a build.
    QString pv;
    /// The comma-separated names of its application stores.
    QString stores;

    /// The words of `os` joined with "_": the platform's name in resource bases and export folders.
    [[nodiscard]] QString tag() const;
};

/// The target platforms, from "Platform.sets" in the system folder.
class PlatformSets {
public:
    /// The editors word the warning for a missing file differently.
    enum class Reader { LevelComposer, AssetComposer };

    /// Tells the user what is wrong with the file, and keeps what was read up to there.
    [[nodiscard]] static PlatformSets load(const QString& systemFolder, Prompts& prompts,
                                           Reader reader = Reader::LevelComposer,
                                           const QString& buildSuffix = getAppNameSuffix());

    /// Whether the whole file was read and held a platform.
    [[nodiscard]] bool isValid() const { return m_valid; }

    /// In the order of the file.
    [[nodiscard]] const std::vector<PlatformTypeDef>& platforms() const { return m_platforms; }
    [[nodiscard]] int platformCount() const { return static_cast<int>(m_platforms.size()); }
    /// Null when there is none.
    [[nodiscard]] const PlatformTypeDef* platformAt(int index) const;
    [[nodiscard]] const PlatformTypeDef* platformById(int id) const;

private:
    std::vector<PlatformTypeDef> m_platforms;
    bool m_valid = false;
};

} // namespace tessarine
