#include "viewer/core/scene/SavedCopy.h"

#include "common/files/Entries.h"
#include "viewer/base/FileExists.h"
#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/core/options/OptionsStore.h"
#include "viewer/core/options/SaveObstacle.h"
#include "viewer/core/scene/DesignMark.h"
#include "viewer/core/scene/OwnSettings.h"

#include "common/files/Paths.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

constexpr std::string_view kPrefix = "obj_";
constexpr std::string_view kEnding = ".xml";
constexpr std::string_view kFirstPlayer = "p0";
/// Older games have kept one copy for all players, which has no such mark.
constexpr const char* kOwner = "owner";

std::string fileName(int objectId, std::string_view owner) {
    return std::string(kPrefix) + std::to_string(objectId) +
           (owner == kFirstPlayer ? "" : "_" + std::string(owner)).append(kEnding);
}

/// No element is replaced as a whole, since each belongs to an object. What changes is the player's.
void restoreElement(Engine& engine, GData& element, GData saved, SavedCopy::Kind kind, bool isOfSameDesign) {
    const GDataGroup children = element.findGroup("obj");
    if (kind != SavedCopy::Kind::Own) {
        for (const GDataPtr& savedChild : saved.findGroup("obj")) {
            const auto child = std::ranges::find(children, savedChild->getStr("id"),
                                                 [](const GDataPtr& each) { return each->getStr("id"); });
            if (child != children.end())
                restoreElement(engine, **child, std::move(*savedChild), SavedCopy::Kind::OwnAndChildren,
                               isOfSameDesign);
        }
    }
    if (kind == SavedCopy::Kind::Children)
        return;
    GObject* object = engine.objects.at(element.getInt("id", kNoId));
    const auto changes = object ? changesFor(element, saved) : decltype(changesFor(element, saved))();
    for (const std::string& path : changes)
        engine.services.registerService<OwnSettings>(engine).note(*object, path);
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

SavedCopy::SavedCopy(const GObject& object, Kind kind, const KnownPlayer& owner)
    : m_object(object), m_kind(kind), m_owner(owner.element() ? owner.element()->tag() : kFirstPlayer) {}

bool SavedCopy::isKept() const {
    const ObjectTable& objects = m_object.engine().objects;
    // The id of a clone may be another clone's at the next start, and a player who is gone keeps nothing.
    return m_kind != Kind::None && objects.isSceneId(m_object.id()) && objects.at(m_object.id()) == &m_object &&
           m_owner != OptionsStore::kGonePlayer;
}

std::filesystem::path SavedCopy::path() const {
    return m_object.engine().host.userFolder() / fileName(m_object.id(), m_owner);
}

void SavedCopy::restore() const {
    if (!isKept())
        return;
    const std::filesystem::path shared = m_object.engine().host.userFolder() / fileName(m_object.id(), kFirstPlayer);
    const std::filesystem::path file = fileExists(path()) ? path() : shared;
    if (!fileExists(file))
        return;
    GData copy;
    const Result<std::string> text = SaveObstacle::read(m_object.engine(), file);
    if (const LoadResult loaded = text ? copy.loadFromString(*text) : LoadResult{text.reason(), {}}; !loaded)
        return logError("GObject::init cannot load %s: %s", pathToUtf8(file).c_str(), loaded.error.c_str());
    if (copy.removeAttr(kOwner) && file != path())
        return;
    // After an update of the game, only what the game has changed is taken over.
    const bool isSame = isOfSameDesign(copy, m_object.params());
    restoreElement(m_object.engine(), m_object.params(), std::move(copy), m_kind, isSame);
}

void SavedCopy::save() const {
    // Without a file an object begins as it was designed, which most still are. Each file costs a wait for the disk.
    if (!isKept() || SaveObstacle::keeps(m_object.engine(), path()) ||
        (!fileExists(path()) && isAsDesigned(m_object.params())))
        return;
    const auto* designs = m_object.engine().services.find<KeptDesigns>();
    if (const GDataPtr design = designs ? designs->of(m_object.id()) : nullptr)
        markChanges(m_object.params(), *design);
    const GDataPtr copy = m_object.params().copy();
    copy->setAttr(kOwner, m_owner);
    (void)copy->save(path());
}

void SavedCopy::forget() const {
    if (std::error_code ignored; isKept())
        removeEntry(path(), ignored);
}

void SavedCopies::onPlayerGone(std::optional<int> player) {
    std::error_code ignored;
    for (const std::filesystem::path& file : entriesWithin(m_engine.host.userFolder(), ignored)) {
        const std::string name = pathToUtf8(file.filename());
        const std::vector<std::string_view> parts = strTok(name, "_.");
        const bool isCopy = name.starts_with(kPrefix) && name.ends_with(kEnding) && parts.size() > 2;
        if (isCopy && (!player || name == fileName(toInt(parts[1]), formatText("p%d", *player))))
            removeEntry(file, ignored);
    }
}

} // namespace tessarine::viewer
