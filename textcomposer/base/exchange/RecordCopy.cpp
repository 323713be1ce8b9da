/*
 * Merges records of another texts file into the base in three ways: by identity for an item's
 * texts, all of them into one folder, or by system id for system texts. Each way makes a
 * RecordCopier, which rebuilds the folders of a source entry below a start folder and adds or
 * updates the record there. Image and sound numbers belong to a resource base, so they are either
 * renumbered or checked before they stay. Whatever may call the import off comes before the copier
 * is made, so a false result leaves the base as it was.
 */
#include "textcomposer/base/exchange/RecordCopy.h"

#include "common/environment/Questions.h"
#include "common/files/qt/Places.h"
#include "textcomposer/base/exchange/ResourceBase.h"

#include <algorithm>

namespace tessarine::texts {

namespace {

// Counts any language that is sorted after English, even if its texts are empty. Url records have
// no languages and give false.
bool hasTranslations(const TRecord& record) {
    const auto* text = dynamic_cast<const TTextRecord*>(&record);
    return text && text->languages.upper_bound(kEnglish) != text->languages.end();
}

/// Makes copies, all with one date.
class RecordCopier {
public:
    // The batch lasts as long as the copier, so the copier's lifetime decides when the model's
    // batch ends.
    explicit RecordCopier(TTextsFile& base) : m_base(base), m_batch(base.model()), m_date(base.now()) {}

    /// An untranslatable folder on the way is entered only by a record that loses nothing there.
    TTextDirectory& folderBelow(TTextDirectory& start, const TextsSource::Entry& entry) {
        TTextDirectory* folder = &start;
        // The cut at kDeepestPath bounds how deep a source file can nest folders. What lies deeper
        // lands in the last folder that is allowed.
        for (const QString& name : cutPath(entry.path).split('/', Qt::SkipEmptyParts).mid(0, kDeepestPath)) {
            // A record with translations skips this look and goes to findOrCreateFolder, which
            // passes over untranslatable folders.
            TTextDirectory* namesake = hasTranslations(*entry.record) ? nullptr : folder->folder(name);
            folder = namesake ? namesake : &findOrCreateFolder(m_base, *folder, name);
        }
        return *folder;
    }

    // Adds a record without looking for an equal one, so callers that want no doubles must look
    // first. Voice ids are not taken along: importItemTexts adds them with copyVoices.
    TRecord& copy(const TextsSource::Entry& entry, TTextDirectory& start) {
        TTextDirectory& folder = folderBelow(start, entry);
        if (const auto* link = dynamic_cast<const TUrlRecord*>(entry.record.get())) {
            TUrlRecord& record = m_base.addUrlRecord(link->name(), folder);
            record.urls = link->urls;
            return record;
        }
        TTextRecord& record = m_base.addTextRecord(entry.record->name(), folder);
        update(record, static_cast<const TTextRecord&>(*entry.record));
        return record;
    }

    /// Images that the record already has only change their slot.
    void update(TTextRecord& record, const TTextRecord& source) {
        // Only texts with content are written, so an empty field in the source never clears one
        // that the record has.
        for (const auto& [language, texts] : source.languages) {
            for (const int field : kWrittenFields) {
                if (const QString& text = texts.fields[field].text(); !text.isEmpty())
                    record.setText(language, field, text, m_date);
            }
        }
        // The images from before the loop decide, not those that it adds. If the record has image
        // 5 in slot 0 and the source has 5 in slot 2 and 7 in slot 1, then 5 moves, 7 is added,
        // and sorting gives 7, 5.
        const std::vector<AttachedImage> before = record.resources;
        for (const auto& [id, slot] : source.resources) {
            if (std::ranges::count(before, id, &AttachedImage::resourceId) > 0)
                record.setResourceType(id, slot);
            else
                record.resources.push_back({id, slot});
        }
        // A stable sort keeps images that share a slot in the order in which they came.
        std::ranges::stable_sort(record.resources, {}, &AttachedImage::slot);
    }

    // Expects ids that renumberResources has already turned into those of this base. Languages
    // without voice ids are left as they are.
    void copyVoices(TTextRecord& record, const TTextRecord& source) const {
        for (const auto& [language, texts] : source.languages) {
            if (texts.voiceIds.isEmpty())
                continue;
            record.setText(language, Voice, texts.fields[Voice].text(), m_date);
            record.languages[language].voiceIds = texts.voiceIds;
        }
    }

private:
    TTextsFile& m_base;
    TTreeModel::Batch m_batch;
    QString m_date;
};

/// Has a text name its images and sounds by their new ids.
void renumberResources(TTextRecord& text, const QMap<int, int>& newIds) {
    for (AttachedImage& image : text.resources)
        image.resourceId = newIds.value(image.resourceId, image.resourceId);
    for (auto& [language, texts] : text.languages) {
        QStringList ids = texts.voiceIds.split(',', Qt::SkipEmptyParts);
        // Each id is looked up once by its old number, so numbers that swap places do not get
        // mixed up. With 3 becoming 12, "3,8" turns into "12,8", since an id that is not in the
        // map stays.
        for (QString& id : ids)
            id = QString::number(newIds.value(id.toInt(), id.toInt()));
        texts.voiceIds = ids.join(',');
    }
}

/// What makes two records the same: their place and what they hold. For a text, that is its images and what it says in
/// English, or else in the first language that it has.
QStringList identityOf(const TRecord& record, const QString& path) {
    QStringList identity{QString::number(static_cast<int>(record.kind())), record.name(), cutPath(path)};
    if (const auto* link = dynamic_cast<const TUrlRecord*>(&record)) {
        std::ranges::copy(link->urls, std::back_inserter(identity));
        return identity;
    }
    const auto& text = static_cast<const TTextRecord&>(record);
    for (const auto& [language, texts] : text.languages) {
        if (!texts.hasWrittenText() && texts.voiceIds.isEmpty())
            continue;
        // The language code is part of the identity, so the same words in two languages do not
        // count as one text. Later languages are not compared: texts that differ only there are
        // the same.
        identity << languageCodes()[language] << texts.voiceIds;
        for (const int field : kWrittenFields)
            identity << texts.fields[field].text();
        break;
    }
    QStringList images;
    for (const auto& [id, slot] : text.resources)
        images << QString("%1 %2").arg(id).arg(slot);
    // Sorted, so that the order in which the images are attached makes no difference.
    images.sort();
    return identity + images;
}

// An ordinary folder may already have the name. Then "Name_1", "Name_2" and so on are tried, until
// one is a system folder or is free for a new one.
TTextDirectory& systemFolder(TTextsFile& base, const QString& folderName) {
    QString name = folderName;
    for (int number = 1; TTextDirectory* folder = childFolder(base.rootFolder(), name); ++number) {
        if (folder->kind() == ItemKind::SystemFolder)
            return *folder;
        name = folderName + '_' + QString::number(number);
    }
    return base.addDirectory(name, base.rootFolder(), ItemKind::SystemFolder);
}

} // namespace

QString cutPath(const QString& path) {
    // "Base/Menu/" becomes "/Menu/". Without a slash, indexOf gives -1, which is raised to 0 and
    // keeps the whole path.
    return path.mid(std::max(0, path.indexOf('/')));
}

TTextDirectory* childFolder(const TTextDirectory& parent, const QString& name) {
    const auto found = std::ranges::find_if(parent.folders(), [&](const TTextDirectory* folder) {
        return folder->name() == name && folder->kind() != ItemKind::UntranslatableFolder;
    });
    return found == parent.folders().end() ? nullptr : *found;
}

TTextDirectory& findOrCreateFolder(TTextsFile& base, TTextDirectory& parent, const QString& name) {
    // A name that cannot be a folder's adds no level, and what was meant for it goes into the
    // parent.
    if (!isFolderName(name))
        return parent;
    TTextDirectory* folder = childFolder(parent, name);
    // The plain name was not found, so a folder that already has the distinct name is used again
    // rather than added once more.
    if (!folder)
        folder = childFolder(parent, parent.distinctFolderName(name, parent.kind()));
    return folder ? *folder : base.addDirectory(name, parent);
}

// The source is taken by value because its texts are renumbered in place.
QMap<int, int> importItemTexts(TTextsFile& base, TextsSource source, const QMap<int, int>& resourceIds) {
    QHash<QStringList, int> known;
    const auto remember = [&](const TRecord& record) {
        const QStringList identity = identityOf(record, record.path());
        // The first record with an identity keeps its place, so later doubles lead to the same id.
        known.insert(identity, known.value(identity, record.id));
    };
    for (const TRecord* record : base.records())
        remember(*record);

    RecordCopier copier(base);
    QMap<int, int> newIds;
    for (const TextsSource::Entry& entry : source.records) {
        const TRecord& record = *entry.record;
        auto* text = dynamic_cast<TTextRecord*>(entry.record.get());
        // This comes before identityOf, which compares image and voice ids: they must be in this
        // base's numbers to match its records.
        if (text)
            renumberResources(*text, resourceIds);
        const auto match = known.constFind(identityOf(record, entry.path));
        if (match == known.cend()) {
            TRecord& copy = copier.copy(entry, base.rootFolder());
            // The voices must be there before the copy is remembered, since their ids are part of
            // its identity. A double later in the source then finds this copy.
            if (text)
                copier.copyVoices(static_cast<TTextRecord&>(copy), *text);
            newIds[record.id] = copy.id;
            remember(copy);
        } else if (*match != record.id) {
            // A match with the same id is left out of the result, so an id that is missing there
            // has not changed.
            newIds[record.id] = *match;
        }
    }
    return newIds;
}

bool importBaseIntoFolder(TTextsFile& base, const TextsSource& source, const QString& folderName, Prompts& prompts) {
    if (childFolder(base.rootFolder(), folderName) &&
        !askToContinue(prompts, QObject::tr("The directory with name %1 is already exist.").arg(folderName)))
        return false;
    const QString art = source.root->attribute("rfile");
    const bool isSameArt = !art.isEmpty() && isSamePlace(art, base.resourceFile());
    // For the same resource base the set stays empty, and meansAnother does not look at it.
    const QSet<int> common = isSameArt ? QSet<int>() : commonImages(base.resourceFile(), art, prompts);
    const auto meansAnother = [&](const AttachedImage& image) {
        return !isSameArt && !common.contains(image.resourceId);
    };
    QStringList withoutImages;
    {
        // The block ends the copier, and its batch with it, before the notice is shown.
        RecordCopier copier(base);
        TTextDirectory& target = findOrCreateFolder(base, base.rootFolder(), folderName);
        for (const TextsSource::Entry& entry : source.records) {
            auto* text = dynamic_cast<TTextRecord*>(&copier.copy(entry, target));
            // Removes images from the copy only, as the source is const. Links fail the cast and
            // are never listed.
            if (text && std::erase_if(text->resources, meansAnother) > 0)
                withoutImages << text->name();
        }
    }
    if (!withoutImages.isEmpty()) {
        Prompt notice{.severity = Severity::Information,
                      .text =
                          QObject::tr("These texts come without their images, whose numbers may mean others here:")};
        listNames(notice, withoutImages);
        prompts.ask(notice);
    }
    return true;
}

bool updateSystemTexts(TTextsFile& base, const TextsSource& source, const QString& folderName) {
    const QString stamp = source.root->attribute("timeStamp");
    // An empty stamp is never stored, so a missing file would be merged again at every open.
    if (stamp == base.updateStamp() || (stamp.isEmpty() && source.records.empty()))
        return false;

    QHash<int, TTextRecord*> bySystemId;
    for (TRecord* record : base.records()) {
        // If several texts share a system id, the first one is the one that gets updated.
        if (auto* text = dynamic_cast<TTextRecord*>(record); text && text->isSystemText())
            bySystemId.insert(text->systemId, bySystemId.value(text->systemId, text));
    }
    RecordCopier copier(base);
    TTextDirectory& folder = systemFolder(base, folderName);
    for (const TextsSource::Entry& entry : source.records) {
        const auto* text = dynamic_cast<const TTextRecord*>(entry.record.get());
        if (!text) {
            // A link from the source is not copied, but its folders are still made.
            copier.folderBelow(folder, entry);
        } else if (TTextRecord*& record = bySystemId[text->id]) {
            // Looking up a new id puts in a null, which the other branch fills through this
            // reference. An id that comes twice in the source therefore updates the first copy. A
            // known text is updated where it is now, even outside the system folder.
            copier.update(*record, *text);
        } else {
            record = &static_cast<TTextRecord&>(copier.copy(entry, folder));
            record->systemId = text->id;
        }
    }
    // Stored after the merge, so that the next call with the same stamp returns at once.
    base.setUpdateStamp(stamp);
    return true;
}

} // namespace tessarine::texts
