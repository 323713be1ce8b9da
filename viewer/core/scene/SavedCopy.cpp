#include "viewer/core/scene/SavedCopy.h"

#include "common/files/Entries.h"
#include "viewer/base/FileExists.h"
#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/core/options/SaveObstacle.h"
#include "viewer/core/scene/DesignMark.h"
#include "viewer/core/scene/GScreen.h"
#include "viewer/core/scene/LostImages.h"
#include "viewer/core/scene/OwnSettings.h"

#include "common/files/Paths.h"

#include <algorithm>
#include <map>
#include <ranges>

namespace tessarine::viewer {
namespace {

constexpr std::string_view kPrefix = "obj_";
constexpr std::string_view kEnding = ".xml";
constexpr std::string_view kFirstPlayer = "p0";
/// A copy for all players has no such mark. See `startMark` for its name.
constexpr const char* kOwner = "owner.";

std::string fileName(int objectId, std::string_view owner) {
    return std::string(kPrefix) + std::to_string(objectId) +
           (owner == kFirstPlayer ? "" : "_" + std::string(owner)).append(kEnding);
}

std::string tagOf(int player) {
    return formatText("p%d", player);
}

/// The id of its object, if a file is a copy.
std::optional<int> objectOf(const std::filesystem::path& file) {
    const std::string name = pathToUtf8(file.filename());
    const std::vector<std::string_view> parts = strTok(name, "_.");
    const bool isCopy = name.starts_with(kPrefix) && name.ends_with(kEnding) && parts.size() > 2;
    return isCopy ? std::optional(toInt(parts[1])) : std::nullopt;
}

/// The elements of a copy by the ids of their objects, since an update of the game may have moved those in it.
using SavedElements = std::map<std::string, GDataPtr>;

void gather(const GDataPtr& element, SavedElements& all) {
    all[element->getStr("id")] = element;
    for (const GDataPtr& child : element->findGroup("obj"))
        gather(child, all);
}

/// No element is replaced as a whole, since each belongs to an object. What changes is the player's.
void restoreElement(Engine& engine, GData& element, const SavedElements& all, SavedCopy::Kind kind,
                    bool isOfSameDesign) {
    const GDataGroup children = element.findGroup("obj");
    if (kind != SavedCopy::Kind::Own) {
        for (const GDataPtr& child : children)
            restoreElement(engine, *child, all, SavedCopy::Kind::OwnAndChildren, isOfSameDesign);
    }
    const auto found = all.find(element.getStr("id"));
    if (kind == SavedCopy::Kind::Children || found == all.end())
        return;
    GData& saved = *found->second;
    GObject* object = engine.objects.at(element.getInt("id", kNoId));
    const auto changes = object ? changesFor(element, saved) : decltype(changesFor(element, saved))();
    for (const std::string& path : changes) {
        engine.services.registerService<OwnSettings>(engine).noteKept(*object, path);
        if (isLostImage(*object, path, saved.getValue(path)))
            takeBackChange(saved, path, element);
    }
    if (isOfSameDesign) {
        saved.removeChildren("obj");
        for (const GDataPtr& child : children)
            saved.appendChild(child);
        element = std::move(saved);
    } else {
        takeChanges(element, saved);
    }
    for (const std::string& path : changes)
        object->readField(path);
}

} // namespace

SavedCopy::SavedCopy(GObject& object) : m_object(object), m_kind(static_cast<Kind>(object.getParamInt("persist"))) {
    if (m_kind == Kind::None)
        return;
    Engine& engine = object.engine();
    engine.services.registerService<KeptDesigns>().add(object.getParamInt("id", kNoId), object.params());
    engine.services.registerService<OwnSettings>(engine);
}

void SavedCopy::restore() {
    // Later on the file holds what the object was at the last pause.
    if (std::exchange(m_isRestored, true) || m_kind == Kind::None)
        return;
    m_owner.follow(m_object.engine());
    read();
}

void SavedCopy::take() {
    if (m_kind == Kind::None)
        return;
    const bool isKnown = m_owner.hasMet(m_object.engine());
    if (m_owner.follow(m_object.engine())) {
        // What the former player has changed is as designed for this one, also once an update designs it anew.
        forgetChanges(m_object.params());
        m_isRestored = isKnown;
    }
    restore();
}

void SavedCopy::takeElsewhere() {
    if (m_kind == Kind::None || isInPlay(m_object))
        return;
    // Else what the former player has set would pass for his.
    if (m_owner.hasChanged(m_object.engine()))
        m_object.engine().services.registerService<OwnSettings>(m_object.engine()).followPlayer(m_object);
    take();
}

bool SavedCopy::hasObject() const {
    bool isSaved = m_kind == Kind::Own || m_kind == Kind::OwnAndChildren;
    for (const GObject* above = m_object.parent(); above && !isSaved; above = above->parent()) {
        const Kind kind = above->savedCopy().m_kind;
        isSaved = kind == Kind::OwnAndChildren || kind == Kind::Children;
    }
    return isSaved;
}

std::string SavedCopy::ownerTag() const {
    const GDataPtr owner = m_owner.element();
    return owner ? owner->tag() : std::string(kFirstPlayer);
}

bool SavedCopy::isKept() const {
    const ObjectTable& objects = m_object.engine().objects;
    // The id of a clone may be another clone's at the next start, and a player who is gone keeps nothing.
    return m_kind != Kind::None && objects.isSceneId(m_object.id()) && objects.at(m_object.id()) == &m_object &&
           ownerTag() != OptionsStore::kGonePlayer;
}

std::filesystem::path SavedCopy::path() const {
    return m_object.engine().host.userFolder() / fileName(m_object.id(), ownerTag());
}

void SavedCopy::read() const {
    if (!isKept())
        return;
    const std::filesystem::path file = path();
    if (!fileExists(file))
        return;
    const auto copy = std::make_shared<GData>();
    const Result<std::string> text = SaveObstacle::read(m_object.engine(), file);
    if (const LoadResult loaded = text ? copy->loadFromString(*text) : LoadResult{text.reason(), {}}; !loaded)
        return logError("GObject::init cannot load %s: %s", pathToUtf8(file).c_str(), loaded.error.c_str());
    copy->removeAttr(kOwner);
    // After an update of the game, only what the game has changed is taken over.
    const bool isSame = isOfSameDesign(*copy, m_object.params());
    SavedElements all;
    gather(copy, all);
    restoreElement(m_object.engine(), m_object.params(), all, m_kind, isSame);
}

void SavedCopy::save() const {
    // The file may still hold what the object is to get. Without one it begins as it was designed, which most still
    // are: each file costs a wait for the disk.
    if (!m_isRestored || !isKept() || SaveObstacle::keeps(m_object.engine(), path()) ||
        (!fileExists(path()) && isAsDesigned(m_object.params())))
        return;
    const auto* designs = m_object.engine().services.find<KeptDesigns>();
    if (const GDataPtr design = designs ? designs->of(m_object.id()) : nullptr)
        markChanges(m_object.params(), *design);
    const GDataPtr copy = m_object.params().copy();
    copy->setAttr(kOwner, ownerTag());
    (void)copy->save(path());
}

void SavedCopy::forget() const {
    if (std::error_code ignored; isKept())
        removeEntry(path(), ignored);
}

void SavedCopies::onOptionsCreate() {
    // Else nobody knows whom there is.
    if (SaveObstacle::stopsGame(m_engine))
        return;
    std::vector<int> players = m_engine.singletons.options->players();
    if (players.empty())
        players.push_back(m_engine.singletons.options->currentPlayer());
    const std::filesystem::path folder = m_engine.host.userFolder();
    std::error_code ignored;
    for (const std::filesystem::path& file : entriesWithin(folder, ignored)) {
        const std::optional<int> object = objectOf(file);
        if (!object || file.filename() != fileName(*object, kFirstPlayer))
            continue;
        GData copy;
        const Result<std::string> text = SaveObstacle::read(m_engine, file);
        if (!text || !copy.loadFromString(*text) || copy.findAttr(kOwner))
            continue;
        // The first player's takes its place, and so comes last.
        const bool isDone = std::ranges::all_of(players | std::views::reverse, [&](int player) {
            copy.setAttr(kOwner, tagOf(player));
            return static_cast<bool>(copy.save(folder / fileName(*object, tagOf(player))));
        });
        if (isDone && tagOf(players.front()) != kFirstPlayer)
            removeEntry(file, ignored);
    }
}

void SavedCopies::onPlayerGone(std::optional<int> player) {
    std::error_code ignored;
    for (const std::filesystem::path& file : entriesWithin(m_engine.host.userFolder(), ignored)) {
        const std::optional<int> object = objectOf(file);
        if (object && (!player || file.filename() == fileName(*object, tagOf(*player))))
            removeEntry(file, ignored);
    }
}

} // namespace tessarine::viewer
