/*
 * Reads the resource base that an earlier export wrote, and works out which of its files the
 * current export can keep. The base becomes a `PreviousExport`, whose records refer to files by
 * number. `Comparison` then sets these records against the project's by change stamp, drops those
 * whose files cannot stay, points the remaining project records at the old files and deletes
 * everything else in the resource folder. The base has to be loaded before
 * `deleteUnneededAtlasses`, which removes it from the disk.
 */
#include "export/assets/reuse/PreviousExport.h"

#include "common/files/qt/Entries.h"
#include "common/files/qt/FilesWithin.h"
#include "common/files/qt/QtFiles.h"
#include "common/formats/xml/XmlText.h"
#include "export/assets/resources/PictureExporter.h"
#include "export/assets/state/ExportPaths.h"
#include "project/model/Messages.h"
#include "project/storage/resources/ChangeStamp.h"

#include <QXmlStreamReader>

namespace tessarine::exporting {

using level::ImageResourceInfo;
using level::Message;
using level::message;

namespace {

// The element's name decides the kind, whatever list it stands in. Unknown names are skipped, and
// of several files with the same number the first one counts.
void readFiles(const XmlElement& files, PreviousExport& previous) {
    static const QHash<QString, FileKind> kinds{
        {"atl", FileKind::Texture},         {"msk", FileKind::Mask},  {"snd", FileKind::Sound},
        {"video", FileKind::Video},         {"fnt", FileKind::Font},  {"mpcfg", FileKind::ParticleConfig},
        {"mpimg", FileKind::ParticleImage}, {"cfg", FileKind::Config}};
    for (const auto& list : files.children()) {
        for (const auto& file : list->children()) {
            if (const int fid = file->intAttribute("fid");
                kinds.contains(file->name()) && !previous.files.contains(fid))
                previous.files.insert(fid, {kinds[file->name()], file->attribute("dir"), file->attribute("nm"),
                                            file->intAttribute("p"), file->intAttribute("dyn") != 0});
        }
    }
}

QString placeText(qint64 line, qint64 column) {
    return QString("\nLine: %1, Column: %2").arg(line).arg(column);
}

/// Of the first entry of a section whose id an earlier one has.
QString placeOfRepeatedId(const QByteArray& index) {
    // Reads the text a second time, since the stream reader can tell the line and column. The set
    // of ids starts afresh with each section, so an image and a sound may share an id. With the
    // ids 4, 7, 4 in one section, the result is the place of the third entry.
    QXmlStreamReader reader(index);
    reader.readNextStartElement();
    while (reader.readNextStartElement()) {
        QSet<int> ids;
        for (; reader.readNextStartElement(); reader.skipCurrentElement()) {
            // Packs are numbered by "p" and not by "id".
            const QString key = reader.name() == QLatin1String("pack") ? "p" : "id";
            const QXmlStreamAttributes attributes = reader.attributes();
            if (!attributes.hasAttribute(key))
                continue;
            if (ids.contains(attributes.value(key).toInt()))
                return placeText(reader.lineNumber(), reader.columnNumber());
            ids << attributes.value(key).toInt();
        }
    }
    return {};
}

/// A resource of the previous export.
struct Candidate {
    int id = 0;
    QList<int> fileIds;
    /// Points the project's record at the old files; empty when the resource has changed or is no longer exported.
    std::function<void()> carryOver;
};

/// Works out which files of the previous export still fit. A file stays only when every resource on it stays, and a
/// resource only when all its files do.
class Comparison {
public:
    Comparison(ExportContext& context, const PreviousExport& previous)
        : m_context(context), m_project(context.resources.base), m_previous(previous) {}

    // All kinds are noted before anything is dropped, because a file of one kind may bear the name
    // of another kind's source. Records are changed and files deleted only after `dropStale` has
    // settled what stays.
    void carryOverAndDelete() {
        const ExportSelection& selection = m_context.state.selection;
        const level::ResourceBase& old = m_previous.records;
        compare(old.images, m_project.images, selection.images);
        compare(old.animations, m_project.animations, selection.images);
        compare(old.models, m_project.models, selection.images);
        compare(old.sounds, m_project.sounds, selection.sounds);
        compare(old.videos, m_project.videos, selection.videos);
        compare(old.fonts, m_project.fonts, selection.fonts);
        // Configs and particles add their source names but no candidates, so none of their old
        // files is kept on their account.
        noteSources(m_project.configs, selection.configs);
        noteSources(m_project.particles, selection.particles);
        dropStale();

        QSet<QString> kept;
        for (const Candidate& candidate : m_candidates) {
            candidate.carryOver();
            for (const int fileId : candidate.fileIds)
                kept << QDir::cleanPath(pathOf(fileId));
        }
        // Not only what the index lists: a run that failed has left files that no index knows.
        for (const QString& path : filesWithin(m_context.exportResourceDir, QDir::Files | QDir::Hidden)) {
            // Both sides go through `cleanPath`, as a mere difference in spelling would otherwise
            // delete a file that is still in use.
            if (!kept.contains(QDir::cleanPath(path)))
                removeFile(path);
        }
    }

private:
    /// Empty for a file that is not listed, or would lie outside the resource folder.
    [[nodiscard]] QString pathOf(int fileId) const {
        const PreviousExport::File file = m_previous.files.value(fileId);
        return containedPath(m_context.exportResourceDir, file.dir + file.name).value_or(QString());
    }

    static QList<int> fileIdsOf(const level::BaseResourceInfo& record) { return {record.fid}; }
    static QList<int> fileIdsOf(const level::ModelResourceInfo& model) { return {model.texture.fid}; }
    // Gives a number per frame, so a page with several frames is listed several times.
    static QList<int> fileIdsOf(const level::AnimationResourceInfo& animation) {
        QList<int> fileIds;
        for (const ImageResourceInfo& frame : animation.frames)
            fileIds << frame.fid;
        return fileIds;
    }

    /// Notes whose files these are, and gives each record the stamp that the next export compares.
    template <typename Record>
    void noteSources(QMap<int, Record>& records, const level::IdList& selected) {
        for (auto record = records.begin(); record != records.end(); ++record) {
            if (!selected.contains(record.key()))
                continue;
            const QStringList names = level::fileNamesOf(*record);
            for (const QString& name : names)
                m_idsOfSource.insert(name, record.key());
            record->timestamp = level::changeStamp(m_context.resources, *record, names);
        }
    }

    /// A resource is first copied into the folder under its own name, over whatever lies there.
    [[nodiscard]] bool isNamedLikeOthersSource(int fileId, int id) const {
        const PreviousExport::File file = m_previous.files.value(fileId);
        // True if some entry under this name has another id. With "a.png" noted for the ids 4, 4
        // and 9, the counts for id 4 are 3 and 2, so resource 4 cannot keep an old file of that
        // name.
        return m_idsOfSource.count(file.dir + file.name) > m_idsOfSource.count(file.dir + file.name, id);
    }

    template <typename Record>
    void compare(const QMap<int, Record>& oldRecords, QMap<int, Record>& records, const level::IdList& selected) {
        // Has to come first: it sets the stamps that the loop below compares.
        noteSources(records, selected);
        for (auto old = oldRecords.cbegin(); old != oldRecords.cend(); ++old) {
            const auto record = records.find(old.key());
            bool same = selected.contains(old.key()) && record != records.end() && record->timestamp == old->timestamp;
            // `carry` pairs shown frames with old ones by position, so their numbers must agree.
            if constexpr (std::same_as<Record, level::AnimationResourceInfo>)
                same = same && shownFrames(*record).size() == old->frames.size();
            // Changed and deselected resources become candidates too, without a `carryOver`.
            // Dropping them is what marks their files as unusable for the others.
            Candidate& candidate = m_candidates.emplace_back(Candidate{old.key(), fileIdsOf(*old)});
            // Keeps iterators into both maps, whose entries must therefore stay in place until
            // `carryOver` has run.
            if (same)
                candidate.carryOver = [this, record, old] { carry(*record, *old); };
        }
    }

    void dropStale() {
        // Starts with the files that are really on the disk and shrinks as candidates are dropped.
        QSet<int> usable;
        for (const int fileId : m_previous.files.keys()) {
            if (QFileInfo(pathOf(fileId)).isFile())
                usable.insert(fileId);
        }
        // Also changes `usable`: a dropped candidate takes all its files with it, which may unseat
        // candidates that passed earlier.
        const auto dropped = [&](const Candidate& candidate) {
            const auto fits = [&](int fileId) {
                return usable.contains(fileId) && !isNamedLikeOthersSource(fileId, candidate.id);
            };
            if (candidate.carryOver && std::ranges::all_of(candidate.fileIds, fits))
                return false;
            for (const int fileId : candidate.fileIds)
                usable.remove(fileId);
            return true;
        };
        // Repeats until a pass drops nothing. Say image 1 on page 10 has changed, image 3 is on
        // page 11 and animation 2 on both. The first pass drops image 1 and then animation 2,
        // which spoils page 11; the second drops image 3, which had passed before; the third finds
        // nothing and ends the loop.
        while (std::erase_if(m_candidates, dropped) > 0) {
        }
    }

    void carry(level::BaseResourceInfo& record, const level::BaseResourceInfo& old) const {
        record.dir = m_previous.files[old.fid].dir;
        record.src = m_previous.files[old.fid].name;
        record.standalone = false;
    }

    // Unlike the overload above, sets the alternate path and leaves the picture's own `dir` and
    // `src` as they are.
    void carry(ImageResourceInfo& picture, const ImageResourceInfo& old) const {
        picture.alternateDir = m_previous.files[old.fid].dir;
        picture.alternateSrc = m_previous.files[old.fid].name;
        picture.standalone = false;
        // One dynamic picture may have made its whole page dynamic.
        picture.dyn = m_previous.files[old.fid].dynamic;
        // The old page is kept as it is, so the values that go with it must come from the old
        // record.
        std::tie(picture.tx, picture.ty, picture.cw, picture.ch, picture.r) =
            std::tie(old.tx, old.ty, old.cw, old.ch, old.r);
    }

    void carry(level::AnimationResourceInfo& animation, const level::AnimationResourceInfo& old) const {
        auto oldFrame = old.frames.cbegin();
        // The old record holds just the shown frames, in order: if positions 0, 2 and 5 are shown,
        // they take the old frames 0, 1 and 2. The check in `compare` keeps `oldFrame` from
        // running past the end.
        for (const int position : shownFrames(animation))
            carry(animation.frames[position], *oldFrame++);
        animation.standalone = false;
    }

    void carry(level::ModelResourceInfo& model, const level::ModelResourceInfo& old) const {
        carry(model.texture, old.texture);
        model.standalone = false;
    }

    const ExportContext& m_context;
    // Not const, unlike the context: the stamps and old paths are written straight into the
    // project's records.
    level::ResourceBase& m_project;
    const PreviousExport& m_previous;
    std::vector<Candidate> m_candidates;
    // The ids of the selected resources by the name of their source file. A name may have several.
    QMultiHash<QString, int> m_idsOfSource;
};

} // namespace

Result<PreviousExport> readExportBase(const QString& path) {
    const Result<QByteArray> text = readFile(path);
    if (!text)
        return text.failure();
    const QString invalid = message(Message::NamedXmlParserError).arg(namePart(path)) + '\n';
    XmlError error;
    const std::unique_ptr<XmlElement> root = parseXml(*text, &error);
    if (!root)
        return failure(invalid + error.message + placeText(error.line, error.column));

    PreviousExport previous;
    // Repeated ids make the whole base unusable, since records are matched by id. Only the first
    // complaint is reported, with its place.
    if (const QStringList doubled = previous.records.read(*root); !doubled.isEmpty())
        return failure(invalid + doubled.first() + placeOfRepeatedId(*text));
    readFiles(root->ensureChild("files"), previous);
    // Unlike in a project, the texture of a model has a place on a page here.
    for (const XmlElement* model : root->ensureChild("models").children("mdl")) {
        if (const XmlElement* texture = model->child("img"))
            previous.records.models[model->intAttribute("id")].texture.readXml(*texture);
    }
    return previous;
}

PreviousExport loadPreviousExportBase(ExportContext& context) {
    const QString path = getResourceBasePath(context.exportResourceDir);
    if (!QFileInfo::exists(path))
        return {};
    const Result<PreviousExport> previous = readExportBase(path);
    // The export goes on after the message. With an empty result there are no candidates, so
    // `deleteUnneededAtlasses` clears the whole resource folder.
    if (!previous)
        level::showError(context.reporter.host().prompts(), reasonOf(previous));
    return previous.valueOr({});
}

bool deleteUnneededAtlasses(ExportContext& context, const PreviousExport& previous) {
    // Asked before the first deletion, so a run that stops here leaves the previous export intact.
    if (!context.reporter.proceed())
        return false;
    // If the run breaks off after this, the next one finds no base and keeps none of the files,
    // instead of trusting a base that no longer matches them.
    removeFile(getResourceBasePath(context.exportResourceDir));
    Comparison(context, previous).carryOverAndDelete();
    return true;
}

} // namespace tessarine::exporting
