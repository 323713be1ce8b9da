/*
 * Collects the ids that an item's values refer to, sorted by kind, pack or use, and builds
 * dependency records from them. The scans run on walkValues; where ids are wanted by kind,
 * visitReferences splits each value and a callback puts the ids into the caller's lists. Texts
 * bring in their attached images and sounds, both in collectResIds and in walkUses.
 * DependencyCollector joins the results of getResIds and getObjectIds into a graph of shared
 * records.
 */
#include "project/model/scans/ReferenceScans.h"

#include "project/model/ValueCodec.h"
#include "project/model/items/Screen.h"
#include "project/model/scans/PropertyWalk.h"

#include <algorithm>
#include <limits>
#include <map>

namespace tessarine::level {
namespace {

/// Visits every id that the value refers to, -1 included.
template <typename Visit>
void visitReferences(const WalkedValue& found, Visit&& visit) {
    const ReferenceType type = referenceTypeOf(found);
    if (type.isList) {
        for (int id : idListFromText(found.value))
            visit(found, type.kind, id);
    } else if (type.kind != ReferenceKind::None) {
        // Empty values do not get here, as walkOwnValues skips them. A single value that is no
        // number comes through as 0.
        visit(found, type.kind, found.value.toInt());
    }
}

template <typename Visit>
void walkReferences(const PropertyOwner& item, const ScanOptions& options, Visit&& visit) {
    walkValues(item, options.withChildren, [&](const WalkedValue& found) { visitReferences(found, visit); });
}

// Goes by the definition and not by referenceTypeOf, so a property with the id "fn" counts
// whatever its type is. Added properties, and owners that have an owner object, are passed over.
void addFontId(const WalkedValue& found, IdList& fontIds) {
    constexpr QStringView kFontProperty = u"fn";
    if (found.list != PropertyListKind::Main || found.owner.ownerObject())
        return;
    if (found.def.code != PropertyTypeCode::FontId && found.def.id != kFontProperty)
        return;
    // Under the id "fn" the value may be no number; without this check it would be added as font
    // 0.
    bool isNumber = false;
    if (const int id = found.value.toInt(&isNumber); isNumber && id != kNoId)
        fontIds.add(id);
}

/// Keeps, for each resource, the smallest pack among the screens that show the scanned item.
class PackRecorder {
public:
    // A screen gives its own pack, and an item in a scene the smallest pack among the parent
    // screens of that scene. With neither, m_pack stays at the largest int, so that any smaller
    // pack recorded later wins.
    PackRecorder(const PropertyOwner& item, PackIdMap* packs) : m_packs(packs) {
        if (!packs)
            return;
        if (item.kind() == ItemKind::Screen) {
            m_pack = static_cast<const Screen&>(item).getPackId();
        } else if (const Scene* scene = item.holdingScene()) {
            for (const Screen* screen : scene->getParentScreens())
                m_pack = std::min(m_pack, screen->getPackId());
        }
    }

    void record(int resourceId) const {
        // A new id takes m_pack as its default. With m_pack at 3, a resource known under 5 drops
        // to 3, one known under 2 stays there, and a new one gets 3.
        if (m_packs)
            m_packs->insert(resourceId, std::min(m_pack, m_packs->value(resourceId, m_pack)));
    }

private:
    PackIdMap* m_packs;
    int m_pack = std::numeric_limits<int>::max();
};

// The block is the innermost one around the value, so a "chr" block further out does not count.
bool isChrImage(const WalkedValue& found) {
    return found.def.code == PropertyTypeCode::ResId && found.block && found.block->id == QLatin1String("chr") &&
           !found.owner.ownerObject();
}

// Null leaves the kind to collectResIds, which handles screens and texts itself, takes fonts
// through addFontId and passes over objects.
IdList* resourceListOf(ResIds& ids, ReferenceKind kind) {
    switch (kind) {
    case ReferenceKind::Image:
        return &ids.images;
    case ReferenceKind::Sound:
        return &ids.sounds;
    case ReferenceKind::Video:
        return &ids.videos;
    case ReferenceKind::Particles:
        return &ids.particles;
    case ReferenceKind::Config:
        return &ids.configs;
    default:
        return nullptr;
    }
}

void collectResIds(const PropertyOwner& item, ResIds& ids, PackIdMap* packIdMap, const ScanOptions& options) {
    const PackRecorder packs(item, packIdMap);
    // True means that the id is to be followed up. With repeats that is always so, and a text that
    // is met again lists its attachments again.
    const auto add = [&](IdList& list, int id) {
        if (!options.withRepeats)
            return list.add(id);
        list.addAgain(id);
        return true;
    };
    const auto addAttached = [&](IdList& list, const QList<int>& attached) {
        for (int id : attached) {
            add(list, id);
            packs.record(id);
        }
    };

    const auto addReference = [&](const WalkedValue& found, ReferenceKind kind, int id) {
        if (id == kNoId)
            return;
        if (IdList* list = resourceListOf(ids, kind)) {
            if (!options.excludeChrImages || !isChrImage(found))
                add(*list, id);
            // Stands outside the test above, so that a "chr" image that is left out of the list
            // still gets its pack.
            packs.record(id);
        } else if (kind == ReferenceKind::Screen) {
            add(ids.screens, id);
        } else if (kind == ReferenceKind::Text && (add(ids.texts, id) || packIdMap)) {
            // A text that is listed already may come from an earlier item with a larger pack, so
            // with a pack map its attachments are gone through again. Unless repeats are wanted,
            // add then drops the known ids, while record can still lower their packs.
            const TextAttachments attached = item.context().resources().textAttachments(id);
            addAttached(ids.images, attached.images);
            addAttached(ids.sounds, attached.sounds);
        }
    };
    walkValues(item, options.withChildren, [&](const WalkedValue& found) {
        visitReferences(found, addReference);
        addFontId(found, ids.fonts);
    });
}

void collectFonts(const PropertyOwner& item, IdList& resourceIds, const IdMap& fontIdMap, PackIdMap* packIdMap,
                  const ScanOptions& options) {
    const PackRecorder packs(item, packIdMap);
    walkReferences(item, options, [&](const WalkedValue&, ReferenceKind kind, int id) {
        if (kind != ReferenceKind::Font || id == kNoId)
            return;
        // A font that the map does not have reads as 0 and is skipped, like an entry of 0 or less.
        if (const int resourceId = fontIdMap.value(id); resourceId > 0) {
            resourceIds.add(resourceId);
            packs.record(resourceId);
        }
    });
}

// An owner of type img named door gives "img door->res objid = 12" for its property res. If the
// owner belongs to an object, the type and name of that object go in front, unless the short form
// applies.
QString usageLine(const WalkedValue& found, const ScanOptions& options) {
    const PropertyOwner& owner = found.owner;
    const PropertyTypeCode code = found.def.code;
    const QString place = QStringLiteral("%1 %2->%3").arg(owner.type(), owner.getName(), found.def.id);
    const auto objectId = [](const PropertyOwner& object) { return QStringLiteral(" objid = %1").arg(object.id()); };

    const PropertyOwner* object = owner.ownerObject();
    if (!object) {
        // Saved analyser logs have a second blank here, and are compared with new results line by line.
        const bool padded = code == PropertyTypeCode::ResId && found.list == PropertyListKind::Main;
        return options.lineWithObjectId ? place + (padded ? " " : "") + objectId(owner) : place;
    }

    // An owner type without traits gets the short line for particles and configs, and the long
    // line with the object's id for all else. The option lineWithObjectId has no say here.
    const SetupTraits* traits = findSetupTraits(owner.type());
    if ((code == PropertyTypeCode::MagicPId && (!traits || traits->shortParticleLine)) ||
        (code == PropertyTypeCode::Config && (!traits || traits->shortConfigLine)))
        return place;
    const QString line = QStringLiteral("%1 %2 %3").arg(object->type(), object->getName(), place);
    return !traits || traits->lineWithObjectId ? line + objectId(*object) : line;
}

// Screens and fonts would come out as resources, so walkUses has to drop them before it asks.
UsageKind usageKindOf(ReferenceKind kind) {
    if (kind == ReferenceKind::Text)
        return UsageKind::Text;
    return kind == ReferenceKind::Object ? UsageKind::Object : UsageKind::Resource;
}

/// Visits every id of that kind. Who uses a text also uses the resources that are attached to it.
template <typename Visit>
void walkUses(const PropertyOwner& item, UsageKind usage, const ScanOptions& options, Visit&& visit) {
    walkReferences(item, options, [&](const WalkedValue& found, ReferenceKind kind, int id) {
        if (id == kNoId || kind == ReferenceKind::Screen || kind == ReferenceKind::Font)
            return;
        if (usageKindOf(kind) == usage) {
            visit(found, id);
        } else if (kind == ReferenceKind::Text && usage == UsageKind::Resource) {
            // `found` remains the property that names the text, so the usage line of an attached
            // resource points there.
            const TextAttachments attached = item.context().resources().textAttachments(id);
            for (int resourceId : attached.images + attached.sounds)
                visit(found, resourceId);
        }
    });
}

// States and special data are still covered. Leaving out the children lets findObjectsReferencing
// tell which object holds the link itself.
QList<int> ownObjectIds(const SceneObject& object) {
    QList<int> ids;
    getObjectIds(object, ids, {.withChildren = false});
    return ids;
}

/// Makes one record for each object and remaining depth.
class DependencyCollector {
public:
    DependencyCollector(DependencyOptions options, std::function<SceneObject*(int)> findObject)
        : m_options(options), m_findObject(std::move(findObject)) {}

    // The remaining depth is part of the key, because an object met with fewer steps left has a
    // shorter record. It falls with each step, which also ends circles: if A and B refer to each
    // other, depth 2 gives A, B and then A without objects.
    std::shared_ptr<const Dependencies> recordOf(const SceneObject& object, int depth) {
        // This reference must outlive the recursion below, which adds records to the same map.
        // std::map does not move its elements; a container that does would leave it dangling.
        std::shared_ptr<const Dependencies>& known = m_records[{&object, depth}];
        if (known)
            return known;
        Dependencies record = resourcesOf(object);
        IdList handled;
        // At depth 0 the record has its resources but no objects. An id that is written twice is
        // followed once, and one for which m_findObject gives null is left out.
        for (int id : depth > 0 ? ownObjectIds(object) : QList<int>()) {
            if (const SceneObject* referenced = handled.add(id) ? m_findObject(id) : nullptr)
                record.objects.push_back(recordOf(*referenced, depth - 1));
        }
        known = std::make_shared<const Dependencies>(std::move(record));
        return known;
    }

private:
    [[nodiscard]] Dependencies resourcesOf(const SceneObject& object) const {
        ResIds ids;
        getResIds(object, ids);
        // Fills the first three fields by their order in Dependencies. Lists that the options do
        // not ask for stay empty.
        Dependencies record{object.id(), object.getName(), object.type()};
        if (m_options.keepResources) {
            record.images = ids.images.list();
            record.sounds = ids.sounds.list();
            record.videos = ids.videos.list();
        }
        if (m_options.keepTexts)
            record.texts = ids.texts.list();
        return record;
    }

    DependencyOptions m_options;
    std::function<SceneObject*(int)> m_findObject;
    std::map<std::pair<const SceneObject*, int>, std::shared_ptr<const Dependencies>> m_records;
};

} // namespace

bool IdList::add(int id) {
    if (contains(id))
        return false;
    addAgain(id);
    return true;
}

// Updates both members, so that a later add also knows the ids that came in here.
void IdList::addAgain(int id) {
    m_ids.append(id);
    m_known.insert(id);
}

void getResIds(const PropertyOwner& item, ResIds& ids, ScanOptions options) {
    collectResIds(item, ids, nullptr, options);
}

void getResIdsByPack(const PropertyOwner& item, ResIds& ids, PackIdMap& packs, ScanOptions options) {
    collectResIds(item, ids, &packs, options);
}

ResIds resIdsOf(const Screen& screen, ScanOptions options) {
    ResIds ids;
    for (const Scene* scene : screen.getScenes())
        getResIds(*scene, ids, options);
    getResIds(screen, ids, options);
    return ids;
}

void getFontIds(const PropertyOwner& item, IdList& fontIds, ScanOptions options) {
    walkValues(item, options.withChildren, [&](const WalkedValue& found) { addFontId(found, fontIds); });
}

void getFontIdsMapped(const PropertyOwner& item, IdList& resourceIds, const IdMap& fontIdMap, ScanOptions options) {
    collectFonts(item, resourceIds, fontIdMap, nullptr, options);
}

void getFontIdsByPack(const PropertyOwner& item, IdList& resourceIds, const IdMap& fontIdMap, PackIdMap& packs,
                      ScanOptions options) {
    collectFonts(item, resourceIds, fontIdMap, &packs, options);
}

QHash<int, QStringList> getUsageById(const PropertyOwner& root, UsageKind kind, const std::function<bool(int)>& wanted,
                                     ScanOptions options) {
    QHash<int, QStringList> usage;
    walkUses(root, kind, options, [&](const WalkedValue& found, int id) {
        if (id != kNoId && wanted(id))
            usage[id].append(usageLine(found, options));
    });
    // One property can give the same line more than once, as the list "4,4" does for 4. The first
    // of equal lines keeps its place.
    for (QStringList& lines : usage)
        lines.removeDuplicates();
    return usage;
}

void getObjectIds(const PropertyOwner& item, QList<int>& ids, ScanOptions options) {
    walkReferences(item, options, [&](const WalkedValue&, ReferenceKind kind, int id) {
        if (kind == ReferenceKind::Object)
            ids.append(id);
    });
}

// An object comes before its descendants in `found`.
void findObjectsReferencing(SceneObject& root, int objectId, QVector<SceneObject*>& found) {
    if (ownObjectIds(root).contains(objectId))
        found.append(&root);
    for (const auto& child : root.childObjects())
        findObjectsReferencing(*child, objectId, found);
}

Dependencies buildDependencyMap(SceneObject& object, DependencyOptions options,
                                const std::function<SceneObject*(int)>& findObject) {
    // The collector is gone after this statement, so the top record is copied out, while the
    // shared pointers in it keep the nested records alive. Without followObjects the given depth
    // is ignored and 0 is used.
    return *DependencyCollector(options, findObject).recordOf(object, options.followObjects ? options.depth : 0);
}

} // namespace tessarine::level
