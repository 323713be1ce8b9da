/*
 * Finds a resource's bytes by pack number and file id, first in the pack and then as a loose file.
 * loadDB fills m_packs and m_files from the index, and packDir turns a pack number into the folder
 * on which both the pack's path and the loose path are built. Open pack readers wait in m_handlers
 * and are lent out by reference count: a stream takes a share of its reader, and a second stream
 * on the same pack meanwhile gets another reader.
 */
#include "viewer/media/resources/GRes.h"

#include "common/files/Files.h"
#include "common/files/Paths.h"
#include "viewer/base/FileExists.h"
#include "viewer/base/GData.h"
#include "viewer/base/Log.h"
#include "viewer/media/images/IGResImg.h"
#include "viewer/media/sound/ISoundManager.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

// Past this many readers, each request logs the pool, since nothing but open ever empties it.
constexpr std::size_t kManyHandlers = 10;
constexpr int kMaxPack = 9999;
/// Leaves room above it for the files that are made while the game runs.
constexpr int kMaxFid = 1'000'000'000;
constexpr const char* kMainPackUrl = "imgs/res.dat";

// True when the pool's own reference is the only one. It needs the pool's element itself, as a
// copy would raise the count to 2.
bool isFree(const std::shared_ptr<BaseFileHandler>& handler) {
    return handler.use_count() == 1;
}

void logHandlers(const std::vector<std::shared_ptr<BaseFileHandler>>& handlers) {
    logMessage("\nGRes::getFreeResHandler: many open handlers - %zu;", handlers.size());
    for (std::size_t i = 0; i < handlers.size(); ++i) {
        if (isFree(handlers[i]))
            logMessage("\nGRes::getFreeResHandler:  handler: %zu free;", i);
        else
            logMessage("\nGRes::getFreeResHandler:  handler: %zu used by owner %s;", i, handlers[i]->owner.c_str());
    }
}

void logNotFound(const char* what, int fid) {
    consoleLog("%s fid:%d not found in data base", what, fid);
    logMessage("\n%s fid:%d not found in data base", what, fid);
    flushLog();
}

std::unique_ptr<GFontFile> readFont(const GData& record) {
    auto font = std::make_unique<GFontFile>();
    font->fid = record.getInt("fid", -1);
    font->pack = record.getInt("p");
    font->name = record.getStr("src");
    font->dir = record.getStr("dir");
    font->number = record.getInt("fntid");
    font->sizeFactors[""] = record.getFloat("koef", 1);
    // A locale without its own factor gets 1, not the font's general one.
    for (const GDataPtr& locale : record.findGroup("locale"))
        font->sizeFactors[locale->getStr("name")] = locale->getFloat("koef", 1);
    return font;
}

Status readIndex(GData& index, const std::string& path) {
    if (const LoadResult loaded = index.load(pathFromUtf8(path)); !loaded)
        return Failure{"loadDB> cannot open file " + path + " err= " + loaded.error + "in line: " + loaded.line};
    if (index.tag() != "resources")
        return Failure{"loadDB> no tag <resources> in file " + path + " root tag is " + index.tag()};
    for (const std::string name : {"max_int_id", "max_int_fid"}) {
        if (!index.findAttr(name))
            return Failure{"loadDB> no param " + name + " in tag <resources> in file " + path};
    }
    // loadDB follows this child without a check of its own, so it relies on this test.
    if (!index.findChild("files"))
        return Failure{"loadDB> no tag <files> in tag <resources> in file " + path};
    return {};
}

} // namespace

bool GRes::open(const std::string& dbDir, const std::string& baseDir, const std::string& resFileName) {
    m_baseDir = baseDir;
    m_resFileName = resFileName;
    // Drops only the pool's share; a reader that is still lent out lives until its user lets go.
    m_handlers.clear();
    connect(dbDir);
    return openHandler(0, baseDir + resFileName) != nullptr;
}

bool GRes::connect(const std::string& dir) {
    if (m_database)
        return true;
    const std::string path = dir + "viewer.db";
    if (!fileExists(pathFromUtf8(path))) {
        logMessage("\nGRes::GResSQLiteDB::connect: db file %s not found\n", path.c_str());
        return false;
    }
    Result<sql::Database> database = sql::Database::open(pathFromUtf8(path), sql::Database::Mode::ReadOnly);
    if (!database) {
        logError("GRes::GResSQLiteDB::connect: open db %s error %s", path.c_str(), database.reason().c_str());
        return false;
    }
    m_database = std::move(*database);
    return true;
}

void GRes::loadDB(const std::string& baseDir, const std::string& indexName, ISoundManager* sounds, IGResImg& images,
                  std::vector<std::string>& errors) {
    m_baseDir = baseDir;
    GData index;
    // A bad index ends the work here, before anything but the base folder has changed.
    if (const Status status = readIndex(index, baseDir + indexName); !status) {
        errors.push_back(status.reason());
        return;
    }
    readPacks(index);
    images.releaseAllTextures();
    m_files.clear();
    // Has to come before the fonts are added: addFile compares ids with this limit, and the last
    // index's value could drop new files.
    m_maxIntFid = std::clamp(index.getInt("max_int_fid"), 0, kMaxFid);
    images.loadDB(index, errors);
    for (const GDataPtr& font : index.getGroupAt("fonts.fnt"))
        addFile(readFont(*font));
    if (const GData* list = index.findChild("files")->findChild("sounds"); list && sounds)
        sounds->registerSounds(baseDir, *list);
}

void GRes::readPacks(const GData& index) {
    m_packs.clear();
    for (const GDataPtr& pack : index.getGroupAt("downloadables.pack")) {
        const int number = std::min(pack->getInt("p"), kMaxPack);
        // The place in m_packs is the number that packDir looks up, so skipped numbers are filled
        // with local entries: after pack 0, a record with p=3 adds fillers at 1 and 2 and lands at
        // 3 itself. This needs the records in rising order.
        while (std::ssize(m_packs) < number)
            m_packs.push_back({false, kMainPackUrl, pack->getStr("md5")});
        m_packs.push_back({number != 0, pack->getStr("url"), pack->getStr("md5")});
    }
    // Keeps pack 0 valid, so that an index without packs still reads from the base folder.
    if (m_packs.empty())
        m_packs.push_back({false, kMainPackUrl, {}});
}

std::string GRes::packDir(int pack) const {
    if (pack < 0 || pack >= std::ssize(m_packs)) {
        logMessage("\n GRes::packDir: ERROR incorrect pack id = %d", pack);
        return {};
    }
    if (!m_packs[pack].remote)
        return m_baseDir;
    return m_packFolders ? m_packFolders(m_packs[pack].url, pack) : std::string();
}

std::string GRes::loosePath(const GResFile& file) const {
    return containedFile(packDir(file.pack), file.dir + file.name);
}

std::string GRes::containedFile(const std::string& folder, const std::string& name) {
    // Leading slashes go, so that "/imgs/a.png" is looked up below the folder and not as an
    // absolute path. For a name of slashes alone, min turns npos into the name's length, which
    // leaves an empty string.
    const std::string relative = name.substr(std::min(name.find_first_not_of("/\\"), name.size()));
    if (const auto path = containedPath(pathFromUtf8(folder.empty() ? "." : folder), relative))
        return pathToUtf8(*path);
    logError("GRes: the resource file \"%s\" does not lie in %s", name.c_str(), folder.c_str());
    return {};
}

std::shared_ptr<BaseFileHandler> GRes::openHandler(int pack, const std::string& path) {
    Result<ResourcePackReader> reader = ResourcePackReader::open(pathFromUtf8(path));
    // A failure is not remembered, so the next request tries the file again, for example once a
    // download has put it there.
    if (!reader)
        return nullptr;
    return m_handlers.emplace_back(std::make_shared<BaseFileHandler>(BaseFileHandler{std::move(*reader), pack, {}}));
}

std::shared_ptr<BaseFileHandler> GRes::getFreeResHandler(int pack, const std::string& owner) {
    if (m_handlers.size() > kManyHandlers)
        logHandlers(m_handlers);
    const auto found =
        std::ranges::find_if(m_handlers, [&](const auto& handler) { return isFree(handler) && handler->pack == pack; });
    // Holding this copy makes the count 2 and the reader busy until the caller lets go. A pack
    // thus gets as many readers as were in use at one time.
    std::shared_ptr<BaseFileHandler> handler =
        found != m_handlers.end() ? *found : openHandler(pack, getPackFilePath(pack));
    if (handler)
        handler->owner = owner;
    return handler;
}

std::optional<std::string> GRes::getResData(int pack, int fid) {
    const std::shared_ptr<BaseFileHandler> handler = getFreeResHandler(pack, {});
    if (!handler)
        return std::nullopt;
    std::optional<std::string> bytes = handler->reader.read(fid);
    if (!bytes)
        logNotFound("GRes::getResData ERROR", fid);
    return bytes;
}

std::optional<ResStream> GRes::setSeekToResData(const std::string& owner, int pack, int fid) {
    std::shared_ptr<BaseFileHandler> handler = getFreeResHandler(pack, owner);
    if (!handler)
        return std::nullopt;
    const std::optional<ResourcePackReader::Entry> entry = handler->reader.find(fid);
    // An entry without bytes counts as missing, so a stream that is handed out has something to
    // read.
    if (entry && entry->size > 0)
        return ResStream(std::move(handler), *entry);
    logNotFound(entry ? "GRes::setSeekToResData ERROR frames for" : "GRes::setSeekToResData ERROR", fid);
    return std::nullopt;
}

Result<std::string> GRes::read(const GResFile& file) {
    if (std::optional<std::string> packed = getResData(file.pack, file.fid))
        return std::move(*packed);
    return readLoose(file);
}

Result<std::string> GRes::readStreamed(const GResFile& file, const std::string& owner) {
    std::optional<ResStream> stream = setSeekToResData(owner, file.pack, file.fid);
    std::string bytes(stream ? stream->size() : 0, '\0');
    // A short read is treated like a missing file and leads to the loose one. Without a stream,
    // bytes is empty and the size is not compared.
    if (stream && stream->read(bytes) == bytes.size())
        return bytes;
    return readLoose(file);
}

Result<std::string> GRes::readLoose(const GResFile& file) const {
    const std::string path = loosePath(file);
    Result<std::string> loose = path.empty() ? Failure{"Cannot read " + file.dir + file.name + ": it lies elsewhere"}
                                             : readFile(pathFromUtf8(path));
    if (!loose)
        return Failure{loose.reason() + ", and it is not in " + getPackFilePath(file.pack)};
    return loose;
}

GResFile* GRes::findFile(int fid, std::optional<GResFile::Kind> kind) const {
    const auto found = m_files.find(fid);
    return found != m_files.end() && (!kind || found->second->kind == kind) ? found->second.get() : nullptr;
}

// The map is walked by rising id, so of two fonts with the same number the one with the lower id
// wins.
const GFontFile* GRes::findFont(int number) const {
    for (const auto& [fid, file] : m_files) {
        // The kind alone decides the cast, so nothing but a GFontFile may be made with Kind::Font.
        const auto* font = file->kind == GResFile::Kind::Font ? static_cast<const GFontFile*>(file.get()) : nullptr;
        if (font && font->number == number)
            return font;
    }
    return nullptr;
}

void GRes::addFile(std::unique_ptr<GResFile> file) {
    if (const int fid = file->fid; fid >= 0 && fid <= m_maxIntFid)
        m_files.try_emplace(fid, std::move(file));
}

void GRes::addRuntimeFile(std::unique_ptr<GResFile> file) {
    int fid = m_maxIntFid;
    // Walks the ordered map to the first gap: with a limit of 100 and the ids 100, 101 and 103
    // taken, the file gets 102. An id freed by removeFile may be given out again.
    for (auto taken = m_files.find(fid); taken != m_files.end() && taken->first == fid; ++taken)
        ++fid;
    file->fid = fid;
    m_files[fid] = std::move(file);
}

} // namespace tessarine::viewer
