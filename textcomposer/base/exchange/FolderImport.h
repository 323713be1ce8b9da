#pragma once

#include "textcomposer/base/TTextsFile.h"

namespace tessarine::texts {

/// Mirrors a tree of folders on disk: each that holds images, or has no sub-folders, becomes a text record.
class FolderImport {
public:
    explicit FolderImport(TTextsFile& base) : m_base(base) {}

    void createRecordsFromFolder(const QString& path);

    /// A line for each record made, and for each folder that was left out.
    [[nodiscard]] const QString& report() const { return m_report; }
    /// Whether records were made or tied to other images.
    [[nodiscard]] bool changedBase() const;

private:
    void visit(const QString& path, TTextDirectory& folder);
    TTextRecord& recordFor(const QString& baseName, TTextDirectory& folder);
    void linkFolderImages(TTextRecord& record, const QStringList& files);
    void setLink(TTextRecord& record, const QString& oid);

    TTextsFile& m_base;
    QString m_report;
    bool m_hasNewRecords = false;
    /// What the records were tied to before. One folder may untie what another has just tied.
    QHash<const TTextRecord*, QString> m_formerLinks;
    QHash<QPair<const TTextDirectory*, QString>, TTextRecord*> m_records;
    /// The disk folders being visited, against links that lead back to one of them.
    QStringList m_open;
};

} // namespace tessarine::texts
