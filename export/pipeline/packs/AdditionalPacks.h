#pragma once

#include "export/assets/state/ExportContext.h"
#include "export/pipeline/packs/DownloadableConfig.h"

namespace tessarine::exporting {

/// "pack_3" for pack 3.
[[nodiscard]] QString packName(int number);
/// The packs that the project's level configuration files speak of, in the order of their first mention.
[[nodiscard]] QStringList collectPackNames(const level::ProjectDocument& document, const QString& projectFolder);
/// False, with a report, when the project has no such pack as was chosen. Warns of files that should list its levels.
[[nodiscard]] bool hasChosenPacks(ExportContext& context);

/// The last part of an export: sets of levels that a game downloads with their resources when it needs them.
class AdditionalPacks {
public:
    /// Sets the context up for packs; it serves no main part afterwards.
    AdditionalPacks(ExportContext& context, QString pvrFolder);

    /// A pack that fails does not keep the others from being exported.
    [[nodiscard]] bool exportPacks();

private:
    [[nodiscard]] bool inEditor() const { return m_context.kind == RunKind::Editor; }
    [[nodiscard]] QString exportSide() const;
    [[nodiscard]] QString convertedSide() const;
    /// Where games find the pack. The files of pack 0 lie elsewhere until then, as those of no pack do.
    [[nodiscard]] QString archiveFolder() const;

    bool exportPack(int number);
    void selectResources();
    bool exportResources();
    bool saveVova();
    bool saveTexts();
    bool copyLevels();
    bool finishDownloadable();
    bool zipDownloadable();
    bool finishArchive();
    bool zipArchive();
    bool movePacksIntoCommon();

    ExportContext& m_context;
    QString m_pvrFolder;
    /// What the export's resource folder is in the converted copy.
    QString m_packingFolder;
    QList<level::LevelEntry> m_levels;
    DownloadableConfig m_config{m_levels};
    /// Of the pack that is being exported.
    QStringList m_levelFiles;
    bool m_abandoned = false;
};

} // namespace tessarine::exporting
