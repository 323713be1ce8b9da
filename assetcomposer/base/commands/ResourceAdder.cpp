/*
 * Brings files from elsewhere into a resources folder, one by one or as a whole directory tree.
 * Names are checked first, then clashes with what the folder holds are settled with the user, and
 * only then does the folder take the file. Images, sounds, videos, fonts and models run through
 * `addEach`, whose loop a `Verdict` or a cancelled progress can end. The folder import keeps its
 * answers in members, so that one answer holds for all the directories it enters, while the name
 * starts that the user agreed to also serve later commands.
 */
#include "assetcomposer/base/commands/ResourceAdder.h"

#include "assetcomposer/base/BaseFiles.h"
#include "assetcomposer/base/FilesInUse.h"
#include "assetcomposer/base/Refusals.h"
#include "assetcomposer/base/TProject.h"
#include "assetcomposer/base/TRootBase.h"
#include "assetcomposer/base/UserTexts.h"
#include "assetcomposer/base/resources/TAnimationResource.h"
#include "assetcomposer/base/resources/TConfigResource.h"
#include "assetcomposer/base/resources/TFontResource.h"
#include "assetcomposer/base/resources/TImageResource.h"
#include "common/environment/Questions.h"
#include "common/environment/Translation.h"
#include "common/files/Entries.h"
#include "common/files/LinkGuard.h"
#include "common/files/qt/Entries.h"
#include "common/files/qt/QtFiles.h"
#include "common/files/qt/SameContent.h"
#include "common/formats/Mp3Frames.h"
#include "common/formats/pictures/PictureFile.h"

#include <QDebug>
#include <QDir>
#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>

namespace tessarine::assets {

namespace {

constexpr char kAddFilesTitle[] = "ADD_FILES";
const QString kUnusable = "A game cannot use what these files hold:\n%1";
// Stands in the map and among the configuration's ids for a tileset whose picture was not brought
// in.
constexpr int kNoImage = -1;

/// The names that an image of this file's name may have in a folder.
QStringList imageNamesLike(const SourceFile& file) {
    QStringList names;
    // "tree.v2.png" gives "tree.v2.jpeg", "tree.v2.jpg" and "tree.v2.png": only the last suffix is
    // exchanged.
    for (const QString& suffix : imageSuffixes())
        names << QFileInfo(file.name).completeBaseName() + '.' + suffix;
    return names;
}

// Asks the disk alone, whether or not a resource uses the file.
bool liesIn(const TResourcesDir& folder, const QString& fileName) {
    return QFileInfo::exists(folder.directory() + '/' + fileName);
}

/// The resource of the folder, other than `except`, whose file of that name is on disk.
template <typename Resource>
Resource* ownerOf(const TResourcesDir& folder, const QString& fileName, const TTreeItem* except = nullptr) {
    // Null also when a resource of another kind uses the file, so callers must not take null for a
    // free name.
    return liesIn(folder, fileName) ? dynamic_cast<Resource*>(folder.userOfFile(fileName, except)) : nullptr;
}

/// With the user's consent, the new image also supersedes files of its name in the other formats.
TImageResource* addImageFile(TResourcesDir& folder, const SourceFile& file, const ImageParameters& parameters) {
    TImageResource* image = folder.addImage(file, parameters);
    for (const QString& name : imageNamesLike(file)) {
        // `mayReplace` is set only after a Yes in `settleImageClash`. The image must have been
        // added first: if that fails, the older files stay. The name of the new file itself is
        // passed over, or the new image would lose its file.
        if (image && file.mayReplace && name != file.name && isStray(folder, name))
            removeOnceSaved(folder, folder.directory() + '/' + name);
    }
    return image;
}

bool isImported(TRootBase& base, const QString& path, const QString& sourceLink) {
    // Both must agree, since two maps may use the same link for different pictures.
    return std::ranges::any_of(base.all<TImageResource>(), [&](const TImageResource* image) {
        return image->sourceLink() == sourceLink && haveSameContent(image->filePath(), path);
    });
}

Result<QJsonObject> readJsonObject(const QString& path) {
    const Result<QByteArray> text = readFile(path);
    if (!text)
        return text.failure();
    QJsonParseError error;
    const QJsonDocument document = QJsonDocument::fromJson(*text, &error);
    // JSON that parses but is an array, say, leaves no parse error to quote, so it gets a text of
    // its own.
    if (!document.isObject())
        return failure(document.isNull() ? error.errorString() : QString("It holds no JSON object."));
    return document.object();
}

void warnNotAdded(BaseContext& context, const QString& path) {
    context.tellRefusal(
        {Severity::Warning, "Invalid file name", QString("Invalid file name: %1\nhas not been added!").arg(path)});
}

/// Whether a game can use what the file holds, as far as its beginning tells. A name proves nothing.
bool isUsable(const QString& path) {
    // A file that cannot be read counts as empty. That fails for "mp3", "ogg", "ogv" and "ttf",
    // and passes for other suffixes.
    const QByteArray bytes = readFile(path).valueOr({});
    const QString suffix = QFileInfo(path).suffix();
    if (suffix == "mp3")
        return !mp3FramesOf({bytes.constData(), static_cast<std::size_t>(bytes.size())}).frames.empty();
    constexpr int kFirstPages = 4096;
    const QByteArray start = bytes.left(kFirstPages);
    // An Ogg stream opens with the header that names its codec, so the first bytes are enough.
    if (suffix == "ogg")
        return start.contains("\1vorbis") || start.contains("OpusHead");
    if (suffix == "ogv")
        return start.contains("\x80theora");
    constexpr int kTag = 4;
    // The first tag needs its length, because it begins with a zero byte and would be empty as a C
    // string. Suffixes that no line here names pass unexamined.
    return suffix != "ttf" ||
           QList<QByteArray>{QByteArray("\0\1\0\0", kTag), "OTTO", "true", "ttcf"}.contains(start.left(kTag));
}

/// The images and folders whose names are not valid UTF-8, which Qt leaves out of a listing.
QStringList undecodableEntries(const QString& directory) {
    QStringList paths;
    std::error_code error;
    for (const std::filesystem::path& entry : entriesWithin(toPath(directory), error)) {
        const QString path = fromPath(entry);
        // A name that is not valid UTF-8 does not survive the way to a `QString` and back, and
        // that difference gives it away.
        if (toPath(path) != entry &&
            (is_directory(statusAt(entry)) || imageSuffixes().contains(QFileInfo(path).suffix().toLower())))
            paths << path;
    }
    return paths;
}

/// Up to the last letter that is not Latin; empty when there is none.
QString nonLatinStart(const QString& path) {
    // "/home/käse/a.png" gives "/home/kä". Its neighbour "/home/käse/b.png" gives the same start,
    // so one consent covers both, whereas "/home/käse/é.png" has a longer start and needs its own.
    const auto last = std::find_if(path.crbegin(), path.crend(), [](QChar letter) { return !isAscii(letter); });
    return path.left(static_cast<int>(path.crend() - last));
}

} // namespace

// In lower case and without the dot, so a suffix must be lowered before it is looked up here. The
// order is also that in which clashes come up.
const QStringList& imageSuffixes() {
    static const QStringList suffixes{"jpeg", "jpg", "png"};
    return suffixes;
}

void ResourceAdder::showNoFolderNotice(bool forAnimation) {
    m_context.prompts.inform(
        kAddingFilesTitle,
        QString("Please choose directory where to add %1(s).").arg(forAnimation ? "animation" : "file"));
}

// A name that cannot be stored or is not portable is refused without a question. Other letters are
// a matter of consent: a No sets `refusesLetters`, and with the same flag later files are refused
// unasked, except those whose start was agreed to before.
bool ResourceAdder::checkFileName(const QString& path, bool& refusesLetters) {
    const QString question = QString("File name %1 contains some symbols that are not Latin.").arg(path);
    const QString name = QFileInfo(path).fileName();
    // The letters are sought in the whole path, whereas the rules for validity look only at the
    // file's name.
    const QString start = nonLatinStart(path);
    const bool isValid = isStorableName(name) && isPortableName(name);
    const bool isAgreed = start.isEmpty() || m_agreedStarts.contains(start);
    if (isValid && !isAgreed && !refusesLetters)
        refusesLetters = !askToContinue(m_context.prompts, question);
    if (isValid && (isAgreed || !refusesLetters)) {
        // An empty start may enter the set as well; it changes nothing, as an empty one counts as
        // agreed anyway.
        m_agreedStarts.insert(start);
        return true;
    }
    warnNotAdded(m_context, path);
    return false;
}

// Keeps the order of the files. Refused ones have been reported by the time this returns, so
// callers deal only with the rest, which may be none.
QList<SourceFile> ResourceAdder::screen(const QStringList& files) {
    QList<SourceFile> accepted;
    for (const QString& file : files) {
        if (checkFileName(file.toLower()))
            accepted << SourceFile::lowerCased(file);
    }
    return accepted;
}

bool ResourceAdder::liesOutsideProject(const TTreeItem& item, const QString& path) {
    // Links are resolved, so a directory reached through one counts by where it really lies. For a
    // missing file this is empty, which is why `m_lastDir` is set only after the test for
    // existence.
    const QString folder = QFileInfo(path).canonicalPath();
    // A file that does not exist is reported when it is read.
    if (!QFileInfo::exists(path))
        return true;
    m_lastDir = folder;
    if (!isWithinFolder(item.project().folder(), folder))
        return true;
    m_context.prompts.critical(kAddingFilesTitle,
                               "Файл(ы) уже добавлены в проект! Вы пытаетесь добавить файл(ы) из папок проекта...");
    return false;
}

// A file from inside the project is reported and passed over, and the loop goes on. Only a Stop
// from `add` or a cancelled progress ends it, and what was added before that stays.
void ResourceAdder::addEach(TResourcesDir& folder, const QList<SourceFile>& files,
                            const std::function<Verdict(const SourceFile&)>& add) {
    // Declared before the batch and therefore destroyed after it, so it is still there while the
    // batch closes.
    const Refusals refusals(m_context, kAddingFilesTitle);
    const TProject::Batch batch(folder.project());
    m_progress.start(kAddingFilesTitle, files.size());
    for (const SourceFile& file : files) {
        if (m_progress.cancelled() || (liesOutsideProject(folder, file.path) && add(file) == Verdict::Stop))
            break;
        m_progress.advance();
    }
    m_progress.finish();
}

// Settles what the folder already has under the file's name in each image format. Skip means that
// the caller must not add the file, either because the user passed it over or because an existing
// image has taken it in here. Stop ends the command. `crop` matters only for an image that is
// replaced.
ResourceAdder::Verdict ResourceAdder::settleImageClash(TResourcesDir& folder, SourceFile& file, bool* replacesAll,
                                                       std::optional<bool> crop) {
    Verdict verdict = Verdict::Add;
    for (const QString& name : imageNamesLike(file)) {
        const QString path = folder.directory() + '/' + name;
        auto* image = ownerOf<TImageResource>(folder, name);
        // There is nothing to ask when no image uses the name and no stray file has it, or when
        // the stray file has the same content.
        if (!image && (!isStray(folder, name) || haveSameContent(file.path, path)))
            continue;
        const Answer answer = askToReplace(m_context.prompts, path, replacesAll);
        if (answer == Answer::Cancel)
            return Verdict::Stop;
        if (answer == Answer::Yes && !image) {
            // With a stray "tree.jpg" and an image using "tree.png", a Yes to the first only notes
            // the consent. The search goes on, and a Yes to the second replaces that image.
            file.mayReplace = true;
            continue;
        }
        // Set for Ignore and for a replaced image alike. After Ignore the remaining names are
        // still looked at.
        verdict = Verdict::Skip;
        if (answer == Answer::Yes) {
            image->replaceImage(file, {.crop = crop});
            break;
        }
    }
    return verdict;
}

// Returns the last image that was newly added. Images that were merely replaced do not count, so
// null does not mean that nothing happened.
TImageResource* ResourceAdder::addImages(TResourcesDir& folder, const QStringList& files,
                                         const std::function<ImageParameters()>& askParameters) {
    const QList<SourceFile> accepted = screen(files);
    if (accepted.isEmpty())
        return nullptr;
    // Asked once for all files, and not at all when none has passed the screening.
    const ImageParameters parameters = askParameters ? askParameters() : ImageParameters();
    TImageResource* last = nullptr;
    bool replacesAll = false;
    // Takes its own copy of the file, because `settleImageClash` notes the user's consent in it.
    addEach(folder, accepted, [&](SourceFile file) {
        const Verdict verdict =
            settleImageClash(folder, file, accepted.size() > 1 ? &replacesAll : nullptr, parameters.crop);
        if (TImageResource* added = verdict == Verdict::Add ? addImageFile(folder, file, parameters) : nullptr)
            last = added;
        return verdict;
    });
    return last;
}

void ResourceAdder::addImagesFromFolder(TResourcesDir& folder, const QString& directory) {
    m_progress.start("Импортируем изображения, пожалуйста подождите...", 0);
    const Refusals refusals(m_context, kAddingFilesTitle);
    const TProject::Batch batch(folder.project());
    // It may be a stranger's, and hold links to anybody's pictures.
    confineNamedFolder(toPath(directory));
    // Each import begins without the answers of the one before; from here on they hold for the
    // whole tree.
    m_refusesLetters = m_replacesAll = false;
    QStringList visiting;
    QStringList leftOut;
    (void)importFolderRecursively(QDir::cleanPath(directory), folder, visiting, leftOut);
    m_progress.finish();
    if (!leftOut.isEmpty()) {
        m_context.prompts.ask({.severity = Severity::Warning,
                               .title = kAddingFilesTitle,
                               .text = QObject::tr("Links that lead out of this folder were not followed: %1\n%2")
                                           .arg(QString::number(leftOut.size()), directory),
                               .details = leftOut.join('\n')});
    }
    // Reached after a cancelled import too, since what was added until then stays in the project.
    folder.project().saveProjectFile();
}

// Skip covers files that are no images as well as refused ones, and the import goes on after them.
// A picture in a format that is not taken gets a message; anything else is passed over silently.
ResourceAdder::Verdict ResourceAdder::importFile(const QString& path, TResourcesDir& folder) {
    if (!imageSuffixes().contains(QFileInfo(path).suffix().toLower())) {
        // Texts and such may lie among the pictures.
        if (pictureSize(path).isValid())
            m_context.tellRefusal({Severity::Warning, kAddingFilesTitle, kUnusable.arg(path)});
        return Verdict::Skip;
    }
    SourceFile file = SourceFile::lowerCased(path);
    const bool isFit = checkFileName(path.toLower(), m_refusesLetters);
    const Verdict verdict = isFit ? settleImageClash(folder, file, &m_replacesAll) : Verdict::Skip;
    if (verdict == Verdict::Add)
        addImageFile(folder, file, {});
    return verdict;
}

// False ends the whole walk, after a Stop or when the progress was cancelled. True means to go on,
// even if this entry was left out. `visiting` holds the resolved paths from the chosen folder down
// to the current one, not all that were ever entered.
bool ResourceAdder::importFolderRecursively(const QString& path, TResourcesDir& parent, QStringList& visiting,
                                            QStringList& leftOut) {
    if (isLedOutside(toPath(path))) {
        leftOut << path;
        return true;
    }
    const QFileInfo entry(path);
    if (entry.isFile()) {
        const Verdict verdict = importFile(path, parent);
        m_progress.advance();
        return verdict != Verdict::Stop && !m_progress.cancelled();
    }
    // A link back to an ancestor, or the base that is being filled, would never end.
    const QString real = fromPath(resolvedPath(toPath(path)));
    if (visiting.contains(real) || isWithinFolder(parent.rootBase().directory(), path))
        return true;
    // "size 1.5" may lie beside "size 1.25". Only the chosen folder can meet one of an earlier import,
    // and is refused then.
    const QString shortName = portableName(entry.completeBaseName());
    // Both "size 1.5" and "size 1.25" have the base name "size 1". The first to come gets that
    // one, the second goes by its whole name.
    const bool hasNamesake = !visiting.isEmpty() && parent.ownerOfDirectory(shortName);
    TResourcesDir* folder = parent.addFolder(hasNamesake ? portableName(entry.fileName()) : shortName);
    // When the folder is refused, everything below it is left out, but its neighbours still get
    // their turn.
    if (!folder)
        return true;
    for (const QString& undecodable : undecodableEntries(path))
        warnNotAdded(m_context, undecodable);
    visiting << real;
    // Hidden entries stay out, because `QDir::Hidden` is not asked for.
    const QStringList names = QDir(path).entryList(QDir::Files | QDir::Dirs | QDir::NoDotAndDotDot);
    // `all_of` stops at the first false, which is how a Stop deep in the tree ends the loops of
    // all levels above it.
    const bool goesOn = std::ranges::all_of(names, [&](const QString& name) {
        return importFolderRecursively(path + '/' + name, *folder, visiting, leftOut);
    });
    // Must match the push above on every way out, or a folder would be taken for an ancestor of
    // its neighbours.
    visiting.removeLast();
    return goesOn;
}

// Gives `wanted` itself when it is free, a numbered name with the user's consent, or nothing when
// the user declines. A name is taken by an entry on disk as well as by an item that owns such a
// directory.
std::optional<QString> ResourceAdder::animationName(TResourcesDir& folder, const QString& wanted) {
    const auto taken = [&](const QString& name) { return liesIn(folder, name) || folder.ownerOfDirectory(name); };
    if (!taken(wanted))
        return wanted;
    const Answer answer = m_context.prompts.ask(
        {Severity::Question, kAddingFilesTitle,
         "Анимация с таким именем папки в текущей папке уже есть!\nДобавить под другим именем или отменить добавление?",
         Answer::Yes | Answer::Cancel, Answer::Cancel});
    if (answer != Answer::Yes)
        return std::nullopt;
    const QStringList directories = QDir(folder.directory()).entryList(QDir::Dirs | QDir::NoDotAndDotDot);
    // Only a first guess, as the filter also finds names that merely contain the wanted one. With
    // "run", "run1" and "Running" it starts at "run3", and the loop below goes on until a name is
    // free.
    int number = directories.filter(wanted, Qt::CaseInsensitive).size();
    while (taken(wanted + QString::number(number)))
        ++number;
    return wanted + QString::number(number);
}

TAnimationResource* ResourceAdder::addAnimation(TResourcesDir& folder, const QStringList& files) {
    if (files.isEmpty())
        return nullptr;
    const QList<SourceFile> frames = screen(files);
    // One frame from inside the project refuses the whole animation, before anything is added or
    // asked about its name.
    for (const SourceFile& frame : frames) {
        if (!liesOutsideProject(folder, frame.path))
            return nullptr;
    }
    // The animation is named after the directory of the first file given, even if that file was
    // refused: "/art/run/001.png" leads to "run".
    const std::optional<QString> name = animationName(folder, portableName(QFileInfo(files.front()).dir().dirName()));
    return name ? folder.addAnimation(*name, frames) : nullptr;
}

// Must run after the adding, because it reads the files in the folder rather than their sources.
// It only warns; the resources stay.
void ResourceAdder::warnOfUnusable(const TResourcesDir& folder, const QList<SourceFile>& files) {
    QStringList unusable;
    for (const SourceFile& file : files) {
        if (liesIn(folder, file.name) && !isUsable(folder.directory() + '/' + file.name))
            unusable << file.name;
    }
    if (!unusable.isEmpty())
        m_context.prompts.warn(kAddingFilesTitle, kUnusable.arg(unusable.join('\n')));
}

void ResourceAdder::addMedia(TResourcesDir& folder, const QStringList& files, ItemType type) {
    const QList<SourceFile> accepted = screen(files);
    bool replacesAll = false;
    addEach(folder, accepted, [&](const SourceFile& file) {
        // Only an owner of the same type is offered for replacing. In all other cases the file
        // goes to `addSound` or `addVideo`.
        if (auto* owner = ownerOf<TFileResource>(folder, file.name); owner && owner->type() == type) {
            const Answer answer =
                askToReplace(m_context.prompts, file.path, accepted.size() > 1 ? &replacesAll : nullptr);
            if (answer == Answer::Yes)
                owner->replaceFile(file);
            // A Yes ends in Skip as well, since `replaceFile` has already dealt with the file.
            return answer == Answer::Cancel ? Verdict::Stop : Verdict::Skip;
        }
        if (type == ItemType::Sound)
            folder.addSound(file);
        else
            folder.addVideo(file);
        return Verdict::Add;
    });
    warnOfUnusable(folder, accepted);
}

void ResourceAdder::addSounds(TResourcesDir& folder, const QStringList& files) {
    addMedia(folder, files, ItemType::Sound);
}

void ResourceAdder::addVideos(TResourcesDir& folder, const QStringList& files) {
    addMedia(folder, files, ItemType::Video);
}

// Only tells the user, once for each such image file. The caller adds its own file regardless.
void ResourceAdder::noteImagesOfSameName(TResourcesDir& folder, const SourceFile& file, const QString& notice) {
    for (const QString& name : imageNamesLike(file)) {
        if (liesIn(folder, name))
            m_context.prompts.critical(kAddFilesTitle, notice);
    }
}

void ResourceAdder::addFonts(TResourcesDir& folder, const QStringList& files) {
    const QList<SourceFile> accepted = screen(files);
    addEach(folder, accepted, [&](const SourceFile& file) {
        noteImagesOfSameName(folder, file, "FONT ADDED AGAIN SHOULD HAVE BEEN ADDED");
        // Sought before the font joins the project, so that the newcomer has no part in the
        // search.
        const int fontId = freeFontId(folder.project());
        if (TFontResource* font = folder.addFont(file))
            font->setFontId(fontId);
        return Verdict::Add;
    });
    warnOfUnusable(folder, accepted);
}

void ResourceAdder::add3DModels(TResourcesDir& folder, const QStringList& files) {
    addEach(folder, screen(files), [&](const SourceFile& file) {
        noteImagesOfSameName(folder, file, "MODEL ADDED AGAIN");
        folder.add3DModel(file);
        return Verdict::Add;
    });
}

// Both files pass all checks before the folder gets either, so the pair comes together or not at
// all. The texture may be empty. Names are checked in the case they have, without lowering them
// first.
TMPResource* ResourceAdder::addMagicParticles(TResourcesDir& folder, const QString& config, const QString& texture) {
    qDebug() << "Magic Particles" << config << texture;
    const QStringList files = texture.isEmpty() ? QStringList{config} : QStringList{texture, config};
    if (!std::ranges::all_of(files, [&](const QString& file) { return checkFileName(file); }) ||
        !std::ranges::all_of(files, [&](const QString& file) { return liesOutsideProject(folder, file); }))
        return nullptr;
    // A file of that name is refused outright here, with no offer to replace it.
    for (const QString& file : files) {
        if (const QString name = QFileInfo(file).fileName(); liesIn(folder, name)) {
            m_context.prompts.critical(
                kAddFilesTitle,
                QString("RES WITH NAME %1 IS ALREADY EXIST, IF YOU WANT TO ADD THIS RES FILE CHANGE IT'S NAME")
                    .arg(name));
            return nullptr;
        }
    }
    return folder.addMagicParticles(config, texture);
}

TConfigResource* ResourceAdder::addConfig(TResourcesDir& folder, const QString& file) {
    qDebug() << "Configs" << file;
    return checkFileName(file) && liesOutsideProject(folder, file) ? folder.addConfig(file) : nullptr;
}

// Reads the map before anything is added, so that a file without a JSON object never becomes a
// resource. Then it adds the configuration, brings in the tilesets' pictures, and writes their ids
// into the base's copy; the source file keeps its content.
TConfigResource* ResourceAdder::importTilesConfig(TResourcesDir& folder, const QString& file) {
    confineNamedFolder(toPath(QFileInfo(file).absolutePath()));
    Result<QJsonObject> map = readJsonObject(file);
    if (!map) {
        reportError(folder, QString("%1 is no tiles configuration.\n%2").arg(file, reasonOf(map)));
        return nullptr;
    }
    TConfigResource* config = addConfig(folder, file);
    if (!config)
        return nullptr;

    // The game may use an earlier import of this file.
    std::vector<TConfigResource*> imports = folder.rootBase().all<TConfigResource>();
    // The new resource is in this list itself, so the list is not empty and `front` is valid.
    std::erase_if(imports, [&](const TConfigResource* other) { return other->filePath() != config->filePath(); });
    // Must be read before `setResIds` below overwrites it. Without earlier ids the split yields
    // one empty text, which equals no id.
    const QStringList earlierIds = imports.front()->resIds().split(',');

    QJsonArray tilesets;
    QStringList ids;
    const QJsonArray listed = map->value("tilesets").toArray();
    for (const QJsonValue& value : listed) {
        QJsonObject tileset = value.toObject();
        const QString image = tileset.value("image").toString();
        const QString path = QFileInfo(file).absolutePath() + '/' + image;
        // A picture that the base already holds with the same link and content does not need to
        // pass `mayTakeAlong`.
        const bool comes = isImported(folder.rootBase(), path, image) || mayTakeAlong(folder, file, {path});
        const int id = comes ? addTilesetImage(folder, path, image, earlierIds) : kNoImage;
        tileset.insert("imageid", id);
        tilesets << tileset;
        // Each tileset adds one id, brought in or not, so that the positions match the map's. If
        // the first picture gets id 17 and the second is refused, the list is "17,-1".
        ids << QString::number(id);
    }
    map->insert("tilesets", tilesets);
    if (const Status written = writeIntoBase(folder, config->filePath(), QJsonDocument(*map).toJson()); !written)
        reportError(folder, "The image ids were not written into the configuration.\n" + reasonOf(written));
    // All resources of this file get the new ids, even if writing them into the configuration
    // failed. Saving comes afterwards, so that it includes them.
    for (TConfigResource* import : imports)
        import->setResIds(ids.join(','));
    folder.project().autoSaveBases(Change::Import);
    return config;
}

// Finds the images that the new picture should replace; none means that the caller adds one. Only
// images with the same link come into question.
std::vector<TImageResource*> ResourceAdder::imagesOfTileset(TRootBase& base, const QString& path,
                                                            const QString& sourceLink, const QStringList& earlierIds) {
    std::vector<TImageResource*> images = base.all<TImageResource>();
    std::erase_if(images, [&](const TImageResource* image) { return image->sourceLink() != sourceLink; });
    const auto isOwn = [&](const TImageResource* image) { return earlierIds.contains(QString::number(image->id())); };
    const auto isSame = [&](const TImageResource* image) { return haveSameContent(image->filePath(), path); };
    // The order matters: images from an earlier import of this map come first and are taken
    // whatever they contain, then those with the same content. The user is asked only when neither
    // test finds one.
    for (const auto& fits : std::initializer_list<std::function<bool(const TImageResource*)>>{isOwn, isSame}) {
        std::vector<TImageResource*> found;
        std::ranges::copy_if(images, std::back_inserter(found), fits);
        if (!found.empty())
            return found;
    }
    // A map in another folder may name a picture of its own in the same way.
    const QString question = QString("Another map has a different picture for \"%1\".\nReplace it for both? Otherwise "
                                     "this map gets an image of its own.")
                                 .arg(sourceLink);
    // A Yes returns all images with this link, and so changes the picture for each map that uses
    // them.
    if (!images.empty() && !m_context.prompts.confirm(kAddingFilesTitle, question, Answer::No))
        images.clear();
    return images;
}

// Gives the id for the map, or `kNoImage` when the link is empty, the file is refused or the
// folder does not take it.
int ResourceAdder::addTilesetImage(TResourcesDir& folder, const QString& path, const QString& sourceLink,
                                   const QStringList& earlierIds) {
    if (sourceLink.isEmpty() || !checkFileName(path.toLower()) || !liesOutsideProject(folder, path))
        return kNoImage;
    const SourceFile file = SourceFile::lowerCased(path);
    // A map finds its tiles by their place in the picture, so cropping or a border would shift
    // them.
    const ImageParameters whole{.border = 0, .crop = false};

    std::vector<TImageResource*> images = imagesOfTileset(folder.rootBase(), path, sourceLink, earlierIds);
    for (TImageResource* image : images)
        image->replaceImage(file, whole);
    if (TImageResource* added = images.empty() ? folder.addImage(file, whole) : nullptr)
        images.push_back(added);
    for (TImageResource* image : images)
        image->markAsTileset(sourceLink);
    // Several images may have been replaced and marked, but the map can name only one: the last.
    return images.empty() ? kNoImage : images.back()->id();
}

// False when the name or the place of the file is refused, or when another image of the folder
// already uses that name in one of the formats.
bool ResourceAdder::replaceImage(TImageResource& image, const QString& path) {
    if (!checkFileName(path.toLower()) || !liesOutsideProject(image, path))
        return false;
    const SourceFile file = SourceFile::lowerCased(path);
    for (const QString& name : imageNamesLike(file)) {
        // The image itself is excepted, so "hero.png" can be replaced by a new "hero.png" or by
        // "hero.jpg". With another image in the way there is no choice to make; the box only
        // informs.
        if (ownerOf<TImageResource>(*image.enclosingFolder(), name, &image)) {
            m_context.prompts.ask({Severity::Question, kAddingFilesTitle,
                                   localised("Файл уже добавлен в проект!") + image.directory() + '/' + name,
                                   Answer::Yes, Answer::Yes});
            return false;
        }
    }
    return image.replaceImage(file);
}

// Nothing happens when the screening leaves no frame.
void ResourceAdder::addAnimationFrames(TAnimationResource& animation, const QStringList& files) {
    if (const QList<SourceFile> frames = screen(files); !frames.isEmpty())
        animation.addFrames(frames);
}

// Exactly one file is taken: several bring a warning and none is used, while an empty list fails
// silently. The name is checked in lower case, but the path is handed on as it was given.
bool ResourceAdder::replaceAnimationFrame(TAnimationResource& animation, int frameIndex, const QStringList& files) {
    if (files.size() > 1)
        m_context.prompts.warn("Замена файла", "Только один файл должен быть выбран");
    return files.size() == 1 && checkFileName(files.front().toLower()) &&
           animation.replaceFrameFile(frameIndex, files.front());
}

} // namespace tessarine::assets
