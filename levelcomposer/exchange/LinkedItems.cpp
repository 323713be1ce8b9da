#include "levelcomposer/exchange/LinkedItems.h"

#include "common/files/qt/Places.h"
#include "levelcomposer/exchange/ItemFolder.h"
#include "project/model/ValueCodec.h"
#include "project/model/items/Screen.h"
#include "project/model/scans/ReferenceScans.h"
#include "project/storage/elements/ElementNames.h"

#include <QFileInfo>

#include <algorithm>

namespace tessarine::level {

namespace {

constexpr char kList[] = "linked";
constexpr char kItem[] = "item";
constexpr char kProject[] = "project";
constexpr char kType[] = "type";
constexpr char kName[] = "nm";

const PropertyOwner* itemOf(const Layout& layout, int id) {
    const PropertyOwner* screen = layout.getScreenById(id);
    return screen ? screen : layout.findObject(id);
}

QString typeOf(const PropertyOwner& item) {
    const auto* object = qobject_cast<const SceneObject*>(&item);
    return object ? object->type() : QString();
}

/// Tells an object from every other, in whatever project, since no copy of a project changes it. Empty for screens and
/// scenes, and for objects that are older than birthmarks.
QString birthmarkOf(const PropertyOwner& item) {
    const auto* object = qobject_cast<const SceneObject*>(&item);
    const bool isOwn = object && object->birthmark() != static_cast<quint32>(object->id());
    return isOwn ? QString::number(object->birthmark(), 16) : QString();
}

void writeList(Saver& saver, const IdList& ids, const QString& projectFile, const Layout& layout) {
    saver.startElement(kList);
    saver.writeAttribute(kProject, projectFile);
    for (const int id : ids) {
        const PropertyOwner* linked = itemOf(layout, id);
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
    const PropertyOwner* holder = &item;
    walkOwners(item, true, [&](const PropertyOwner& owner) {
        if (owner.kind() == ItemKind::Object)
            holder = &owner;
        walkOwnValues(owner, [&](const WalkedValue& found) {
            if (std::ranges::find(kinds, referenceTypeOf(found.def.code).kind) == kinds.end())
                return;
            for (const int id : idListFromText(found.value)) {
                if (id >= 0)
                    visit(*holder, id);
            }
        });
    });
}

void writeLinkedItems(Saver& saver, const QList<PropertyOwner*>& items, const QString& projectFile,
                      const Layout& layout) {
    IdList ids;
    const auto note = [&](const PropertyOwner&, int id) { ids.add(id); };
    for (PropertyOwner* item : items) {
        visitReferences(*item, kToItems, note);
        for (const SceneObject* object : contentOf(*item))
            visitReferences(*object, kToItems, note);
    }
    writeList(saver, ids, projectFile, layout);
}

void writeHolder(Saver& saver, const SceneObject& object, const QString& projectFile, const Layout& layout) {
    IdList ids;
    ids.add(object.id());
    visitReferences(object, kToItems, [&](const PropertyOwner&, int id) { ids.add(id); });
    writeList(saver, ids, projectFile, layout);
}

LinkedItems::LinkedItems(const XmlElement& itemFile, const QString& projectFile, const Layout& layout)
    : m_list(itemFile.child(kList)), m_layout(layout), m_projectFile(projectFile) {}

const XmlElement* LinkedItems::find(int id) const {
    const std::vector<XmlElement*> items = m_list ? m_list->children(kItem) : std::vector<XmlElement*>();
    const auto found =
        std::ranges::find(items, id, [](const XmlElement* item) { return item->intAttribute(xml::kId); });
    return found != items.end() ? *found : nullptr;
}

bool LinkedItems::isHere(int id) const {
    if (m_list && m_list->attribute(kProject) == m_projectFile)
        return true;
    // A colleague's copy of the project lies elsewhere, and a later version may have another name.
    const XmlElement* meant = find(id);
    const PropertyOwner* present = meant ? itemOf(m_layout, id) : nullptr;
    if (!present)
        return false;
    if (const QString birthmark = meant->attribute(xml::kBirthmark); !birthmark.isEmpty())
        return birthmark == birthmarkOf(*present);
    return typeOf(*present) == meant->attribute(kType) && present->getName() == meant->attribute(kName);
}

bool LinkedItems::areAllHere() const {
    return !m_list || std::ranges::all_of(m_list->children(kItem), [this](const XmlElement* item) {
        return isHere(item->intAttribute(xml::kId));
    });
}

bool LinkedItems::hasSameBases() const {
    if (!m_list)
        return true;
    const QFileInfo source(m_list->attribute(kProject));
    const QFileInfo here(m_projectFile);
    return source.fileName() == here.fileName() || isSamePlace(source.path(), here.path());
}

QString LinkedItems::describe(int id) const {
    const XmlElement* item = find(id);
    return item ? QString("%1 (id=%2)").arg(item->attribute(kName)).arg(id) : QString("id=%1").arg(id);
}

} // namespace tessarine::level
