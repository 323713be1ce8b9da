/*
 * Walks a disk tree depth first, turns its folders into text records and ties images to records by
 * file name. visit() puts the record of a disk folder beside the text folder of the same name, and
 * sends the sub-folders into that text folder. m_records is filled from the base before the walk,
 * so that records already there are found instead of made again.
 */
#include "textcomposer/base/exchange/FolderImport.h"

#include "common/files/Entries.h"
#include "common/files/LinkGuard.h"
#include "common/files/qt/QtFiles.h"
#include "textcomposer/base/exchange/RecordCopy.h"

#include <QDir>

#include <algorithm>

namespace tessarine::texts {

namespace {

/// Begins the name of an image that is tied to a record.
constexpr char kLinkMark[] = "_#_";

bool marksRecordFolder(const QString& file) {
    return QStringList{"png", "jpg", "svg"}.contains(QFileInfo(file).completeSuffix());
}

bool isLinkedImage(const QString& file) {
    return file.startsWith(kLinkMark) && (marksRecordFolder(file) || QFileInfo(file).completeSuffix() == "jpeg");
}

} // namespace

void FolderImport::createRecordsFromFolder(const QString& path) {
    for (TRecord* record : m_base.records()) {
        if (auto* text = dynamic_cast<TTextRecord*>(record)) {
            TTextRecord*& first = m_records[{text->parentItem(), text->name()}];
            first = first ? first : text;
        }
    }
    const TTreeModel::Batch batch(m_base.model());
    // It may be a stranger's, and hold links to anybody's folders.
    confineNamedFolder(toPath(path));
    // Without cleanPath a slash at the end would leave the base name empty.
    visit(QDir::cleanPath(path), m_base.rootFolder());
}

void FolderImport::visit(const QString& path, TTextDirectory& folder) {
    if (isLedOutside(toPath(path))) {
        m_report += QString("left out, since a link leads there: %1\n").arg(path);
        return;
    }
    const QDir dir(path);
    const QString real = fromPath(resolvedPath(toPath(path)));
    if (m_open.contains(real))
        return;
    const QString baseName = QFileInfo(path).completeBaseName();
    const QStringList files = dir.entryList(QDir::Files);
    const QStringList subfolders = dir.entryList(QDir::Dirs | QDir::NoDotAndDotDot);
    // A disk folder Shop with a.png and a sub-folder Fruit gives a record Shop, and a text folder
    // Shop with the record Fruit.
    if (subfolders.isEmpty() || std::ranges::any_of(files, marksRecordFolder))
        linkFolderImages(recordFor(baseName, folder), files);
    if (subfolders.isEmpty())
        return;

    TTextDirectory& inner = findOrCreateFolder(m_base, folder, baseName);
    // Holds just the folders above the current one, so a folder reached by two separate ways is
    // visited twice.
    m_open << real;
    for (const QString& name : subfolders)
        visit(dir.filePath(name), inner);
    m_open.removeLast();
}

TTextRecord& FolderImport::recordFor(const QString& baseName, TTextDirectory& folder) {
    // "red_apple pie" gets the name "red_apple_pie" and the text "red apple pie".
    const QString name = QString(baseName).replace(' ', '_');
    TTextRecord*& record = m_records[{&folder, name}];
    if (!record) {
        record = &m_base.addTextRecord(name, folder);
        m_hasNewRecords = true;
        record->setText(kRussian, Word, QString(baseName).replace('_', ' '), m_base.now());
        m_report += QString("name: %1, path: %2\n").arg(name, record->path());
    }
    return *record;
}

void FolderImport::linkFolderImages(TTextRecord& record, const QStringList& files) {
    bool matched = false;
    for (const QString& file : files) {
        // "_#_red apple.png" gives the key "red_apple". It is looked up among the records beside
        // this one, so a file may tie a record other than that of its own folder.
        const QString key = QFileInfo(file).completeBaseName().replace(' ', '_').remove(kLinkMark);
        TTextRecord* target = isLinkedImage(file) ? m_records.value({record.parentItem(), key}) : nullptr;
        // A record that is already tied keeps its image, but still counts as matched below.
        if (target && target->oid.isEmpty())
            setLink(*target, target->path().remove("text.xml/") + file);
        matched = matched || target == &record;
    }
    // When no image here names the folder's own record, its earlier link is dropped.
    if (!matched)
        setLink(record, {});
}

void FolderImport::setLink(TTextRecord& record, const QString& oid) {
    // Only the value before the first change is kept, so a link that is set and then emptied again
    // is no change for a record that had none.
    if (!m_formerLinks.contains(&record))
        m_formerLinks[&record] = record.oid;
    record.oid = oid;
}

bool FolderImport::changedBase() const {
    for (auto link = m_formerLinks.cbegin(); link != m_formerLinks.cend(); ++link) {
        if (link.key()->oid != *link)
            return true;
    }
    return m_hasNewRecords;
}

} // namespace tessarine::texts
