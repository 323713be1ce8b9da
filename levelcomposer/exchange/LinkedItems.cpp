/*
 * Describes the screens and objects that an exported item refers to, and on import decides which
 * of the file's ids mean the same in the target project. Writing gathers ids with visitReferences
 * and hands them to writeList, which looks them up in the source layout. Reading goes through
 * LinkedItems: find gets the entry of an id, isHere compares it with the target, and knownIds
 * combines this with isSameGame and hasSameBases. A LinkedItems points into the XML tree of the
 * file and refers to the layout and resources of the target, so these must outlive it and the
 * function that knownIds returns.
 */
#include "levelcomposer/exchange/LinkedItems.h"

#include "common/files/qt/Places.h"
#include "levelcomposer/exchange/ItemFolder.h"
#include "project/model/ValueCodec.h"
#include "project/model/items/Screen.h"
#include "project/model/scans/ReferenceRemap.h"
#include "project/model/scans/ReferenceScans.h"
#include "project/storage/elements/ElementNames.h"
#include "project/storage/resources/ResourceNames.h"

#include <QCryptographicHash>
#include <QSysInfo>

#include <algorithm>

namespace tessarine::level {

namespace {

constexpr char kList[] = "linked";
constexpr char kItem[] = "item";
constexpr char kProject[] = "project";
constexpr char kType[] = "type";
constexpr char kName[] = "nm";
constexpr char kBases[] = "bases";
constexpr char kNames[] = "names";

constexpr std::array kToBases{ReferenceKind::Image, ReferenceKind::Sound,     ReferenceKind::Video,
                              ReferenceKind::Text,  ReferenceKind::Particles, ReferenceKind::Config,
                              ReferenceKind::Font};

bool isItem(ReferenceKind kind) {
    return std::ranges::find(kToItems, kind) != kToItems.end();
}

// Screens come first, so they win if an object has the same id. Null when the layout has neither.
const PropertyOwner* itemOf(const Layout& layout, int id) {
    const PropertyOwner* screen = layout.getScreenById(id);
    return screen ? screen : layout.findObject(id);
}

QString typeOf(const PropertyOwner& item) {
    const auto* object = qobject_cast<const SceneObject*>(&item);
    return object ? object->type() : QString();
}

/// Tells an object from every other, in whatever project, since no copy of a project changes it. Empty for screens,
/// and for what is older than birthmarks.
QString birthmarkOf(const PropertyOwner& item) {
    const auto* object = qobject_cast<const SceneObject*>(&item);
    // A birthmark equal to the object's own id counts as none: object 42 with birthmark 42 gives
    // an empty text, with birthmark 255 it gives "ff".
    const bool isOwn = object && object->birthmark() != static_cast<quint32>(object->id());
    return isOwn ? QString::number(object->birthmark(), 16) : QString();
}

/// Tells the files of texts and resources from all others, and nobody where they lie.
QString markOf(const ProjectResources& resources) {
    QCryptographicHash mark(QCryptographicHash::Md5);
    mark.addData(QSysInfo::machineUniqueId());
    // The line break ends each path, so two different pairs of paths cannot run together into the
    // same bytes. The contents of the files play no part, so editing them keeps the mark.
    for (const QString& file : {resources.textBaseFile(), resources.resourceBaseFile()})
        mark.addData(fromPath(realPlaceOf(file)).toUtf8() + '\n');
    return mark.result().toHex();
}

/// What the ids among the pairs stand for in the bases.
QString namesIn(PropertyList pairs, const PropertyOwner& part, const ProjectResources& resources) {
    QStringList names;
    const auto isNoBase = [](ReferenceKind kind, int) { return isItem(kind); };
    visitIds(pairs, part.definitions(), part.context().sets(), isNoBase, [&](const PropertyDef& def, QString& value) {
        const ReferenceKind kind = referenceTypeOf(def.code).kind;
        // A value without a known kind is looked up under all kinds of kToBases, so one such id
        // adds seven names. A failed lookup adds an empty name and thus still counts in the
        // comparison.
        for (const int id : idListFromText(value)) {
            for (const ReferenceKind possible : kToBases) {
                if (kind == possible || kind == ReferenceKind::None)
                    names << nameOf(resources, possible, id).value_or(QString());
            }
        }
    });
    // hasSameBases compares the whole text, so the order of the pairs must not matter.
    names.sort();
    return names.join(',');
}

void writeList(Saver& saver, const IdList& ids, const ItemProject& source,
               std::initializer_list<std::pair<const char*, QString>> notes = {}) {
    saver.startElement(kList);
    saver.writeAttribute(kProject, source.file);
    for (const auto& [name, value] : notes)
        saver.writeAttribute(name, value);
    for (const int id : ids) {
        const PropertyOwner* linked = itemOf(source.layout, id);
        // An id with neither a screen nor an object behind it gets no entry. On import, knownIds
        // accepts such an unlisted id if the game is the same.
        if (!linked)
            continue;
        saver.startElement(kItem);
        saver.writeIntAttribute(xml::kId, id);
        saver.writeAttribute(kType, typeOf(*linked));
        saver.writeAttribute(kName, linked->getName());
        if (const QString birthmark = birthmarkOf(*linked); !birthmark.isEmpty())
            saver.writeAttribute(xml::kBirthmark, birthmark);
        saver.endElement();
    }
    saver.endElement();
}

} // namespace

void visitReferences(const PropertyOwner& item, std::array<ReferenceKind, 2> kinds,
                     const std::function<void(const PropertyOwner&, int)>& visit) {
    // Until the walk meets an object, references belong to the item itself, for example to a
    // screen.
    const PropertyOwner* holder = &item;
    walkOwners(item, true, [&](const PropertyOwner& owner) {
        // States and special data do not become the holder, so their references go to the object
        // met last. This relies on the walk reaching an object before its parts.
        if (owner.kind() == ItemKind::Object)
            holder = &owner;
        walkOwnValues(owner, [&](const WalkedValue& found) {
            if (std::ranges::find(kinds, referenceTypeOf(found).kind) == kinds.end())
                return;
            for (const int id : idListFromText(found.value)) {
                // Negative numbers are not reported as references, but 0 is.
                if (id >= 0)
                    visit(*holder, id);
            }
        });
    });
}

void writeLinkedItems(Saver& saver, const QList<PropertyOwner*>& items, const ItemProject& source) {
    IdList ids;
    const auto note = [&](const PropertyOwner&, int id) { ids.add(id); };
    for (PropertyOwner* item : items) {
        visitReferences(*item, kToItems, note);
        for (const SceneObject* object : contentOf(*item))
            visitReferences(*object, kToItems, note);
    }
    writeList(saver, ids, source);
}

void writeHolder(Saver& saver, const PropertyOwner& part, const PropertyList& pairs, const ItemProject& source) {
    // The part must belong to an object, since the owner is used without a check.
    const PropertyOwner& object = *part.ownerObject();
    IdList ids;
    // The holder has to be the first entry: isSameGame falls back to the first one when no entry
    // has a birthmark.
    ids.add(object.id());
    visitReferences(object, kToItems, [&](const PropertyOwner&, int id) { ids.add(id); });
    writeList(saver, ids, source,
              {{kBases, markOf(source.resources)}, {kNames, namesIn(pairs, part, source.resources)}});
}

LinkedItems::LinkedItems(const XmlElement& itemFile, const ItemProject& target)
    : m_list(itemFile.child(kList)), m_target(target) {}

const XmlElement* LinkedItems::find(int id) const {
    const std::vector<XmlElement*> items = m_list ? m_list->children(kItem) : std::vector<XmlElement*>();
    const auto found =
        std::ranges::find(items, id, [](const XmlElement* item) { return item->intAttribute(xml::kId); });
    return found != items.end() ? *found : nullptr;
}

// With the same project file any id is here, even one that the list lacks. Otherwise the id must
// be in the list and in the target layout, and the two must match.
bool LinkedItems::isHere(int id) const {
    if (m_list && m_list->attribute(kProject) == m_target.file)
        return true;
    // A colleague's copy of the project lies elsewhere, and a later version may have another name.
    const XmlElement* meant = find(id);
    const PropertyOwner* present = meant ? itemOf(m_target.layout, id) : nullptr;
    if (!present)
        return false;
    // A birthmark in the file decides alone: a renamed object is still recognised, and a stranger
    // with the same type and name is not.
    if (const QString birthmark = meant->attribute(xml::kBirthmark); !birthmark.isEmpty())
        return birthmark == birthmarkOf(*present);
    return typeOf(*present) == meant->attribute(kType) && present->getName() == meant->attribute(kName);
}

IsKnownId LinkedItems::knownIds(const PropertyOwner& part, const PropertyList& pairs) const {
    if (!m_list)
        return [](ReferenceKind, int) { return true; };
    // Both answers hold for all the pairs, so they are found once and not for each id.
    const bool isOurs = isSameGame();
    const bool hasBases = hasSameBases(namesIn(pairs, part, m_target.resources));
    // If the game is the same, an unlisted id 7 is known, while a listed id 12 is known only if
    // isHere finds its match. In another game no screen or object id is known. The ids of texts
    // and resources share one answer.
    return [linked = *this, isOurs, hasBases](ReferenceKind kind, int id) {
        // What the list lacks is a number that a script gives to a parameter, or belongs to another layout.
        return isItem(kind) ? isOurs && (!linked.find(id) || linked.isHere(id)) : hasBases;
    };
}

// Needs a list, which knownIds checks first. One match among the entries with birthmarks is
// enough; entries without them count only if there are no birthmarks at all, and then just the
// first. An empty list gives false, and front() is not reached.
bool LinkedItems::isSameGame() const {
    const std::vector<XmlElement*> items = m_list->children(kItem);
    const auto isMarked = [](const XmlElement* item) { return item->hasAttribute(xml::kBirthmark); };
    const bool hasMarks = std::ranges::any_of(items, isMarked);
    return std::ranges::any_of(items, [&](const XmlElement* item) {
        return (hasMarks ? isMarked(item) : item == items.front()) && isHere(item->intAttribute(xml::kId));
    });
}

bool LinkedItems::hasSameBases(const QString& names) const {
    // An equal mark settles it. Otherwise the game must be the same, and the names must agree
    // unless the file has no mark.
    const QString mark = m_list->attribute(kBases);
    // Older versions write neither the mark nor the names.
    return mark == markOf(m_target.resources) ||
           (isSameGame() && (mark.isEmpty() || m_list->attribute(kNames) == names));
}

QString LinkedItems::describe(int id) const {
    const XmlElement* item = find(id);
    // Gives "Door (id=12)" for a listed item named Door, and "id=12" for one that is not listed.
    return item ? QString("%1 (id=%2)").arg(item->attribute(kName)).arg(id) : QString("id=%1").arg(id);
}

} // namespace tessarine::level
