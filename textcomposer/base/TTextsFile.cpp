/*
 * Holds a texts base in memory and moves it between the disk and the tree. `newFile` and `load`
 * both construct a bare object and then hand a root element to `adopt`, which completes the
 * header, builds the folders, files the records into them and settles the top folder. From then on
 * the folders and records live in the tree while the header keeps the other settings, and `save`
 * passes both to the writer. Additions go through `m_model`, and ids and file positions come from
 * two running counters.
 */
#include "textcomposer/base/TTextsFile.h"

#include "common/files/LinkGuard.h"
#include "common/files/OtherComputers.h"
#include "common/files/qt/OpenToRead.h"
#include "common/files/qt/Places.h"
#include "common/files/qt/QtFiles.h"
#include "common/files/qt/Stamps.h"
#include "textcomposer/base/Errors.h"
#include "textcomposer/base/storage/TextsReader.h"
#include "textcomposer/base/storage/TextsWriter.h"

#include <QDir>
#include <QFile>
#include <QFileInfo>

#include <algorithm>
#include <limits>

namespace tessarine::texts {

namespace {

// The mark that equals `Folder` is read as untranslatable too, so a plain folder is recognised by
// a mark that is none of the three kinds.
ItemKind folderKindOf(const XmlElement& element) {
    // Older files mark the untranslatable folder with 1.
    const auto mark = static_cast<ItemKind>(element.intAttribute("t"));
    if (mark == ItemKind::Folder || mark == ItemKind::UntranslatableFolder)
        return ItemKind::UntranslatableFolder;
    return mark == ItemKind::SystemFolder ? mark : ItemKind::Folder;
}

// Stays at the largest int, where adding one would overflow.
int idAfter(int id) {
    return id < std::numeric_limits<int>::max() ? id + 1 : id;
}

} // namespace

// Leaves the header and the top folder null, so nothing that reads them may be called before
// `adopt`.
TTextsFile::TTextsFile(Prompts& prompts, const Clock& clock)
    : TTextDirectory({}), m_clock(clock), m_model(*this, prompts) {}

std::unique_ptr<TTextsFile> TTextsFile::newFile(Prompts& prompts, const Clock& clock) {
    std::unique_ptr<TTextsFile> base(new TTextsFile(prompts, clock));
    base->adopt({std::make_unique<XmlElement>("p")}, "Untitled");
    return base;
}

Result<std::unique_ptr<TTextsFile>> TTextsFile::load(const QString& path, Prompts& prompts, const Clock& clock) {
    std::unique_ptr<TTextsFile> base(new TTextsFile(prompts, clock));
    // The version is noted before the text is read, so a write that lands in between still counts
    // as a change on disk.
    base->m_file = KnownFile::of(path);
    confineLinks(toPath(QFileInfo(path).path()));
    QFile text;
    if (const Status opened = openToRead(text, path); !opened)
        return opened.failure();
    XmlError error;
    TextsSource source = parseTexts(text, base->now(), prompts, &error);
    if (!source.root)
        return failure(QString("%1, line %2, column %3: %4")
                           .arg(path, QString::number(error.line), QString::number(error.column), error.message));
    if (source.root->name() != "p")
        return failure(QObject::tr("%1 is no texts base.").arg(path));

    // A link that `checkComputer` refuses does not stop the loading. The user is warned, the link
    // is blanked in the header so that nothing here follows it, and its text is kept for `save` to
    // put back.
    const QFileInfo file(path);
    for (const char* named : {"rfile", "cfile"}) {
        const QString link = source.root->attribute(named);
        const Status allowed =
            checkComputer(toPath(file.absolutePath()), toPath(file.absoluteDir().absoluteFilePath(link)));
        if (allowed)
            continue;
        warnError(prompts, reasonOf(allowed));
        base->m_linksElsewhere.insert(named, link);
        source.root->setAttribute(named, QString());
    }
    // Read after the check above, so a refused link leaves the base without a resource file.
    if (const QString resources = source.root->attribute("rfile"); !resources.isEmpty())
        base->m_resourceFile = fileAt(file.absolutePath(), resources);
    base->adopt(std::move(source), file.fileName());
    return base;
}

void TTextsFile::adopt(TextsSource source, const QString& fallbackName) {
    const TTreeModel::Batch batch(m_model);
    m_header = std::move(source.root);
    // Has to come before the lines below, which use the children of the header without testing for
    // null.
    completeHeader();
    m_nextId = std::max(0, m_header->intAttribute("iid"));

    readFolders(*m_header->child("ds"), *this);
    // The tree owns the folders now, and a copy left in the header would go stale.
    m_header->child("ds")->removeChildren();
    const bool hadFolders = !folders().empty();
    if (hadFolders)
        m_rootFolder = folders().back();

    // Remembers the folder of each path, so that many records with the same path walk the tree
    // only once.
    QHash<QString, TTextDirectory*> foldersByPath;
    for (auto& [record, path] : source.records) {
        TTextDirectory*& folder = foldersByPath[path];
        if (!folder)
            folder = &folderByPath(*this, path);
        // Lifts the counter above every id in use, whatever the header claims: with "iid" 5 and a
        // record 9, the next new record gets 10.
        m_nextId = std::max(m_nextId, idAfter(record->id));
        putLastInFile(*record);
        // Taken before the move below empties `record`; the record itself stays where it is in
        // memory.
        auto* text = dynamic_cast<TTextRecord*>(record.get());
        m_model.insertItem(*folder, std::move(record), true);
        if (text)
            text->enforceUntranslatable();
    }

    // Without listed folders, the paths of the records have made the top folders, and the first of
    // them serves as root. The fallback name is used only if there were no such paths either, as
    // in a new base.
    if (!hadFolders)
        m_rootFolder = folders().empty() ? &addDirectory(fallbackName, *this) : folders().front();
    ensureUntranslatableFolder();
}

// Adds the children that other methods dereference unchecked. "ls" has to exist before
// `setLanguages`, which fills an empty list with all known codes and enables English alone.
void TTextsFile::completeHeader() {
    if (!m_header->child("ls"))
        m_header->insert(0, std::make_unique<XmlElement>("ls"));
    if (m_header->child("ls")->children().empty())
        setLanguages({});
    if (!m_header->child("ds"))
        m_header->append("ds").setAttribute("rfile", QString());
    m_header->ensureChild("ts");
    if (!m_header->child("cts"))
        m_header->append("cts").setAttribute("ntId", 0);
}

void TTextsFile::readFolders(const XmlElement& element, TTextDirectory& parent) {
    for (const auto& child : element.children()) {
        // Marks count only below the top level; a folder directly under the base is plain whatever
        // its mark says.
        const ItemKind kind = &parent == this ? ItemKind::Folder : folderKindOf(*child);
        readFolders(*child, folderByPath(parent, child->attribute("n"), kind));
    }
}

// Looks only at direct children of the top folder, so an untranslatable folder deeper down does
// not count.
void TTextsFile::ensureUntranslatableFolder() {
    if (std::ranges::count(m_rootFolder->folders(), ItemKind::UntranslatableFolder, &TTreeItem::kind) == 0)
        addDirectory("Untranslatable", *m_rootFolder, ItemKind::UntranslatableFolder);
}

Status TTextsFile::save(const QString& path, SaveLock* lock) {
    const QFileInfo file(path);
    const QString oldName = m_rootFolder->name();
    // Renamed before the writing, because the writer takes the folder names from the tree. A
    // failure below restores the old name.
    if (path != fileName())
        m_model.renameItem(*m_rootFolder, file.fileName());

    // The changes go into a copy, which replaces `m_header` only once the file is written, so a
    // failed save leaves the header as it was.
    std::unique_ptr<XmlElement> header = m_header->clone();
    header->setAttribute("rfile",
                         m_resourceFile.isEmpty() ? QString() : storedPath(file.absolutePath(), m_resourceFile));
    header->setAttribute("timeStamp", stampOf(m_clock.now(), kBaseStampFormat));
    // A second copy is for the file alone: it gets the refused links back, while the header in
    // memory keeps them blank. A link that has been set anew since loading is not empty and wins
    // over the old one.
    const std::unique_ptr<XmlElement> stored = header->clone();
    for (auto link = m_linksElsewhere.cbegin(); link != m_linksElsewhere.cend(); ++link) {
        if (stored->attribute(link.key()).isEmpty())
            stored->setAttribute(link.key(), *link);
    }
    // Handed to the writer, so that the lock is checked from within the writing; without a lock
    // the answer is always success.
    const auto mayReplace = [&] { return lock ? checkLock(*lock) : Status(); };
    if (Status written = writeTexts(path, *this, *stored, kAllLanguages, mayReplace); !written) {
        m_model.renameItem(*m_rootFolder, oldName);
        return written;
    }
    m_header = std::move(header);
    m_file = KnownFile::of(path);
    // What has just been read may be somebody else's.
    if (lock && lock->isBroken())
        m_file.version = FileVersion::unknown();
    return {};
}

TTextDirectory& TTextsFile::addDirectory(const QString& name, TTextDirectory& parent, ItemKind kind) {
    // Settled before the name is chosen, since `distinctFolderName` depends on the kind that the
    // folder will really have.
    const ItemKind ownKind = parent.kind() == ItemKind::Folder ? kind : parent.kind();
    auto folder = std::make_unique<TTextDirectory>(parent.distinctFolderName(name, ownKind), ownKind);
    TTextDirectory& added = *folder;
    m_model.insertItem(parent, std::move(folder), true);
    return added;
}

template <typename Record>
Record& TTextsFile::addRecord(const QString& name, TTextDirectory& folder, bool sort) {
    auto record = std::make_unique<Record>(name);
    Record& added = *record;
    // Takes the current id and moves the counter on in one step. The id and the file position are
    // set before the record enters the tree.
    added.id = std::exchange(m_nextId, idAfter(m_nextId));
    putLastInFile(added);
    m_model.insertItem(folder, std::move(record), sort);
    return added;
}

TTextRecord& TTextsFile::addTextRecord(const QString& name, TTextDirectory& folder, bool sort) {
    return addRecord<TTextRecord>(name, folder, sort);
}

TUrlRecord& TTextsFile::addUrlRecord(const QString& name, TTextDirectory& folder, bool sort) {
    return addRecord<TUrlRecord>(name, folder, sort);
}

TTextDirectory& TTextsFile::folderByPath(TTextDirectory& start, const QString& path, ItemKind kind) {
    TTextDirectory* folder = &start;
    // Empty parts are skipped, so "a//b/" leads to b inside a, and an empty path gives `start`
    // itself. Parts beyond `kDeepestPath` are dropped, which puts the records of a deeper path
    // into the last folder allowed.
    for (const QString& name : path.split('/', Qt::SkipEmptyParts).mid(0, kDeepestPath)) {
        // A folder that is already there keeps its kind, even if it differs from `kind`.
        if (!folder->folder(name))
            m_model.insertItem(*folder, std::make_unique<TTextDirectory>(name, kind), true);
        folder = folder->folder(name);
    }
    return *folder;
}

std::vector<TRecord*> TTextsFile::recordsInFileOrder() const {
    std::vector<TRecord*> all = records();
    std::ranges::sort(all, {}, &TRecord::sequence);
    return all;
}

QHash<int, TRecord*> TTextsFile::recordsById() const {
    QHash<int, TRecord*> byId;
    // `value` returns the record already stored under the id, or this one if there is none, so a
    // later duplicate never displaces the first.
    for (TRecord* record : recordsInFileOrder())
        byId.insert(record->id, byId.value(record->id, record));
    return byId;
}

QStringList TTextsFile::enabledLanguages() const {
    QStringList codes;
    for (const auto& entry : m_header->child("ls")->children()) {
        // Codes that the vocabulary lacks are passed over, so callers can look up each code they
        // get.
        if (entry->intAttribute("e") != 0 && languageOf(entry->attribute("n")))
            codes << entry->attribute("n");
    }
    codes.removeDuplicates();
    return codes;
}

void TTextsFile::setLanguages(const QStringList& codes) {
    XmlElement& list = *m_header->child("ls");
    list.removeChildren();
    // Writes an entry for every known language in the order of the vocabulary, enabled or not.
    // Codes in `codes` that are not known there are lost.
    for (const QString& code : languageCodes()) {
        XmlElement& entry = list.append("l");
        entry.setAttribute("n", code);
        entry.setAttribute("e", code == languageCodes()[kEnglish] || codes.contains(code) ? 1 : 0);
    }
}

void TTextsFile::convertArabic() {
    for (TRecord* record : records()) {
        if (auto* text = dynamic_cast<TTextRecord*>(record))
            text->convertArabic();
    }
}

TextCategoryList TTextsFile::categories() const {
    const XmlElement& element = *m_header->child("cts");
    TextCategoryList list{element.intAttribute("ntId")};
    for (const XmlElement* entry : element.children("ct"))
        list.entries.push_back({entry->attribute("tId"), entry->intAttribute("n")});
    return list;
}

void TTextsFile::setUpdateStamp(const QString& stamp) {
    if (!stamp.isEmpty())
        m_header->setAttribute("updateStamp", stamp);
}

} // namespace tessarine::texts
