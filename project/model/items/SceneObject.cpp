/*
 * Holds a node of the object tree: it owns its children, answers questions about position and
 * place in the tree, and reacts to edits. An edit enters through `editProperty`, which may refuse
 * it, hand it to `changeType`, or record and store it and then adjust what depends on it, such as
 * pivot, size, corners or children. The draw list and the image list are built on demand and
 * dropped when the values or children behind them change. While the history is replayed, follow-up
 * edits are skipped, because the history holds them as edits of their own.
 */
#include "project/model/items/SceneObject.h"

#include "project/model/Messages.h"
#include "project/model/ModelEdit.h"
#include "project/model/OwnedLists.h"
#include "project/model/ProjectDocument.h"
#include "project/model/scans/PropertyWalk.h"
#include "project/model/special/ObjectSalesmanager.h"
#include "project/model/types/BuiltInStates.h"
#include "project/model/types/NewBlock.h"

#include <QRectF>

#include <algorithm>
#include <cmath>
#include <utility>

namespace tessarine::level {
namespace {

const QString kTypeProperty = QStringLiteral("type");
const QString kWindowType = QStringLiteral("mwindow");
const QString kFontProperty = QStringLiteral("fn");
const QString kKeptProperty = QStringLiteral("persist");
/// From this value of it on, what lies in the object is saved too.
constexpr int kWithChildren = 2;

/// The properties whose values survive a change of type.
constexpr const char* kKeptProperties[] = {"nm", "sync", "x",  "y",  "z",    "w",   "h",
                                           "al", "ang",  "sx", "sy", "tile", "res", "passClk"};

/// The pictures of a type's digits. The font in which a new object writes would hide them.
QString digitsOf(const QString& type) {
    return type == "counter" ? "res" : type == "timer" ? "digNorm" : QString();
}

std::unique_ptr<SpecialData> createSpecialData(ModelContext& context, const PropertyList& properties) {
    // Whether there is special data follows from the properties alone, so the list must be
    // complete before this is called.
    const SetupTraits* traits = findSetupTraits(properties);
    return traits ? std::make_unique<SpecialData>(context, *traits) : nullptr;
}

std::optional<int> mainImageOf(const SceneObject& object) {
    // The image list keeps the order of the walk within a mode, so of several main images the
    // first one found counts.
    for (const ImageEntry& image : object.imageList()) {
        if (image.mode == ImageEntry::kMainMode)
            return image.imageId;
    }
    return std::nullopt;
}

std::optional<ImageGeometry> mainImageGeometryOf(const SceneObject& object) {
    // Empty in two cases: the object has no main image, or the resources do not know the one it
    // has.
    const std::optional<int> image = mainImageOf(object);
    return image ? object.context().resources().imageGeometry(*image) : std::nullopt;
}

} // namespace

TypeContent::TypeContent() = default;
TypeContent::TypeContent(TypeContent&&) noexcept = default;
TypeContent& TypeContent::operator=(TypeContent&&) noexcept = default;
TypeContent::~TypeContent() = default;

quint64 LinkedBirthmarks::take(int id) {
    const auto birthmarks = find(id);
    if (birthmarks == end())
        return 0;
    // With the notes 7 and 9 for an id, three calls give 7, 9 and 9: the last note stays and
    // answers for all further links. 0 means that nothing is known.
    return birthmarks->size() > 1 ? birthmarks->takeFirst() : birthmarks->first();
}

SceneObject::SceneObject(ModelContext& context, int id, const QString& type, const QString& name)
    : SceneObject(context, ItemKind::Object, id, type, name) {
    // The base has already loaded the type's default list. Special data comes last, since it is
    // derived from that list.
    setPropertyValueSilently(kTypeProperty, type);
    setAddedProperties(context.sets().getDefaultProperties(firstBlocksKey(type)));
    setSpecialData(createSpecialData(context, properties()));
}

SceneObject::SceneObject(ModelContext& context, ItemKind kind, int id, const QString& type, const QString& name)
    : PropertyOwner(context, kind, id, type, name), m_birthmark(context.birthmarkFor(id)) {
    context.m_objects.insert(id, this);
}

SceneObject::~SceneObject() {
    // Objects of different layouts can share an id, so the entry is removed by id and pointer
    // together. By id alone, the others would be lost as well.
    context().m_objects.remove(id(), this);
}

std::unique_ptr<SceneObject> SceneObject::createAlike(int id) const {
    return std::make_unique<SceneObject>(context(), id, type(), getName());
}

std::unique_ptr<SceneObject> SceneObject::clone(CopyIds& ids) const {
    const int copyId = context().createIDOrKeep(id(), ids);
    // A negative id means failure only when the copy needs an id of its own. The children are not
    // copied here; that is left to `cloneTree`.
    if (copyId < 0 && !ids.keepIds)
        return nullptr;
    std::unique_ptr<SceneObject> copy = createAlike(copyId);
    copy->copyDataFrom(*this);
    // A copy that keeps its id is the same object elsewhere, so it keeps the birthmark too.
    // Otherwise the one that the constructor made for the new id stands.
    if (ids.keepIds) {
        copy->m_birthmark = m_birthmark;
        copy->m_linkedBirthmarks = m_linkedBirthmarks;
    }
    copy->m_flags = m_flags;
    copy->m_pivotX = m_pivotX;
    copy->m_pivotY = m_pivotY;
    return copy;
}

bool SceneObject::isSingle() const {
    const ObjectTypeDef* definition = kind() == ItemKind::Object ? context().sets().getObjectTypeInfo(type()) : nullptr;
    return definition && definition->single;
}

bool SceneObject::isInSavedGames() const {
    const ObjectTypeDef* definition = context().sets().getObjectTypeInfo(type());
    bool isSaved = (definition && definition->saved) || value(kKeptProperty).toInt() != 0;
    // What lies above counts only from 2 on: a parent with 1 is saved alone, one with 2 brings
    // along everything below it, at any depth.
    for (const SceneObject* above = m_parent; above && !isSaved; above = above->m_parent)
        isSaved = above->value(kKeptProperty).toInt() >= kWithChildren;
    return isSaved;
}

std::unique_ptr<SceneObject> SceneObject::cloneTree(CopyIds& ids) const {
    std::unique_ptr<SceneObject> copy = clone(ids);
    for (auto child = m_children.begin(); copy && child != m_children.end(); ++child) {
        // A second one of a single type may not arise, so it is left out with all that lies in it,
        // and its name is noted for the caller. The object on which the copying starts is not
        // tested.
        if (!ids.keepIds && (*child)->isSingle()) {
            ids.leftOut << (*child)->getName();
            continue;
        }
        std::unique_ptr<SceneObject> childCopy = (*child)->cloneTree(ids);
        // One failure gives up the whole copy; what has been built so far is freed with `copy`.
        if (!childCopy)
            return nullptr;
        copy->addChild(std::move(childCopy), false);
    }
    return copy;
}

bool SceneObject::hasContentOf(const SceneObject& other) const {
    return hasSameDataAs(other) && m_pivotX == other.m_pivotX && m_pivotY == other.m_pivotY;
}

bool SceneObject::copyContentFrom(const SceneObject& source) {
    // False tells the caller that nothing had to change. Id, birthmark and children are not taken
    // over in either case.
    if (hasContentOf(source))
        return false;
    copyDataFrom(source);
    m_linkedBirthmarks = source.m_linkedBirthmarks;
    m_pivotX = source.m_pivotX;
    m_pivotY = source.m_pivotY;
    return true;
}

bool SceneObject::isTwinOf(const SceneObject& other) const {
    // The id is left out on purpose of the comparison, since twins in different layouts can have
    // different ids after a merge.
    return m_birthmark == other.m_birthmark && kind() == other.kind();
}

void SceneObject::renumber(int id) {
    // The entry has to go while `this->id()` still gives the former id. The birthmark stays as it
    // is.
    context().m_objects.remove(this->id(), this);
    context().m_objects.insert(id, this);
    setId(id);
}

SceneObject* SceneObject::getTopParent() const {
    return m_parent ? m_parent->getTopParent() : const_cast<SceneObject*>(this);
}

Scene* SceneObject::holdingScene() const {
    // An object outside any scene, such as one just removed, ends at a top that is no scene and
    // gets null.
    SceneObject* top = getTopParent();
    return top->kind() == ItemKind::Scene ? static_cast<Scene*>(top) : nullptr;
}

std::vector<quint64> SceneObject::childBirthmarks() const {
    std::vector<quint64> birthmarks;
    for (const auto& child : m_children)
        birthmarks.push_back(child->birthmark());
    return birthmarks;
}

SceneObject* SceneObject::child(int index) const {
    return ownedAt(m_children, index);
}

int SceneObject::indexOfChild(const SceneObject* child) const {
    return indexOfOwned(m_children, child);
}

const std::vector<SceneObject*>& SceneObject::drawList() const {
    if (!m_drawList) {
        std::vector<std::pair<float, SceneObject*>> byDepth;
        for (const auto& child : m_children) {
            const float z = child->getZ();
            // NaN counts as 0, because a comparison with it would break the order that sorting
            // needs. Children of equal depth keep their order in the tree.
            byDepth.emplace_back(std::isnan(z) ? 0 : z, child.get());
        }
        std::ranges::stable_sort(byDepth, {}, &std::pair<float, SceneObject*>::first);
        m_drawList.emplace();
        for (const auto& [z, child] : byDepth)
            m_drawList->push_back(child);
    }
    return *m_drawList;
}

void SceneObject::listsChanged() {
    m_imageList.reset();
    // The depth may be among the values that changed, and it is the parent that sorts by it.
    if (m_parent)
        m_parent->m_drawList.reset();
}

SceneObject& SceneObject::addChild(std::unique_ptr<SceneObject> child, bool markChanged) {
    return insertChild(childCount(), std::move(child), markChanged);
}

SceneObject& SceneObject::insertChild(int index, std::unique_ptr<SceneObject> child, bool markChanged) {
    child->m_parent = this;
    SceneObject& inserted = insertOwned(m_children, index, std::move(child));
    m_drawList.reset();
    if (markChanged)
        setProjectModified();
    return inserted;
}

std::unique_ptr<SceneObject> SceneObject::removeChild(const SceneObject* child, bool markChanged) {
    const int index = indexOfChild(child);
    if (index < 0)
        return nullptr;
    std::unique_ptr<SceneObject> taken = takeOwned(m_children, index);
    taken->m_parent = nullptr;
    m_drawList.reset();
    // The mark is set from the parent, since the taken child no longer leads up to the scene.
    if (markChanged)
        setProjectModified();
    return taken;
}

SceneObject::Children SceneObject::exchangeChildren(Children children) {
    // After the swap `children` holds the former ones, which are let go before the new ones are
    // attached. Nothing is marked, and a second call with the result restores the state before.
    m_children.swap(children);
    for (const auto& former : children)
        former->m_parent = nullptr;
    for (const auto& child : m_children)
        child->m_parent = this;
    m_drawList.reset();
    return children;
}

void SceneObject::collectObjects(QVector<SceneObject*>& objects) {
    objects.append(this);
    collectChildren(objects, false);
}

void SceneObject::collectChildren(QVector<SceneObject*>& objects, bool skipHidden) const {
    for (const auto& child : m_children) {
        // A hidden object takes everything below it out of the result, even what is not hidden
        // itself.
        if (skipHidden && (child->isHiddenInGame() || child->isHiddenInEditor()))
            continue;
        objects.append(child.get());
        child->collectChildren(objects, skipHidden);
    }
}

SceneObject* SceneObject::findObject(int id) {
    if (this->id() == id)
        return this;
    for (const auto& child : m_children) {
        if (SceneObject* found = child->findObject(id))
            return found;
    }
    return nullptr;
}

SceneObject* SceneObject::findTwin(const SceneObject& object) {
    if (isTwinOf(object))
        return this;
    for (const auto& child : m_children) {
        if (SceneObject* found = child->findTwin(object))
            return found;
    }
    return nullptr;
}

bool SceneObject::isAncestorOf(const SceneObject& object) const {
    return object.m_parent && (object.m_parent == this || isAncestorOf(*object.m_parent));
}

void SceneObject::setLockState(LockState state) {
    m_flags.lockState = state;
    for (const auto& child : m_children)
        child->setLockState(state);
}

void SceneObject::clearChangedRecursively() {
    walkOwners<PropertyOwner>(*this, true, [](PropertyOwner& owner) { owner.setChanged(false); });
}

bool SceneObject::isSync() const {
    const QString sync = value(kSyncProperty);
    // A missing or empty value counts as taking part.
    return sync.isEmpty() || sync.toInt() != 0;
}

bool SceneObject::isLocal() const {
    return m_parent && (!isSync() || m_parent->isLocal());
}

float SceneObject::getGlobalX() const {
    return getX() + (m_parent ? m_parent->getContentX() : 0);
}

float SceneObject::getGlobalY() const {
    return getY() + (m_parent ? m_parent->getContentY() : 0);
}

float SceneObject::getContentX() const {
    // Gives the point from which the children's positions count. A type that does not carry them
    // passes on the point of its parent. If A carries and lies at global 100, B at 20 in it does
    // not carry, and C in B has 5, then C lies at 105, not at 125.
    if (carriesChildren(type()))
        return getGlobalX();
    return m_parent ? m_parent->getContentX() : 0;
}

float SceneObject::getContentY() const {
    if (carriesChildren(type()))
        return getGlobalY();
    return m_parent ? m_parent->getContentY() : 0;
}

void SceneObject::setFloatProperty(const QString& id, float value) {
    if (floatValue(id) == value)
        return;
    setUsedPropertyValue(id, floatToText(value));
    setProjectModified();
}

void SceneObject::setGlobalPos(float x, float y) {
    // The reverse of `getGlobalX`: for a global 105 under a parent whose content starts at 100, 5
    // is stored.
    setUsedPropertyValue("x", floatToText(x - (m_parent ? m_parent->getContentX() : 0)));
    setUsedPropertyValue("y", floatToText(y - (m_parent ? m_parent->getContentY() : 0)));
    setProjectModified();
}

void SceneObject::bringLooseChildren(const TextPosition& formerPosition) {
    if (carriesChildren(type()))
        return;
    // The children's positions do not count from this object, so they have to be moved along.
    // After a move from 20 to 30, a child at 5 goes to 15. Nothing is recorded here.
    const float wayX = getX() - formerPosition.x.toFloat();
    const float wayY = getY() - formerPosition.y.toFloat();
    for (const auto& child : m_children) {
        // Has to be read before the child is moved, since the next level works out its way from
        // it. A child that carries its own children ends the descent.
        const TextPosition former{child->value("x"), child->value("y")};
        child->setPropertyValueSilently("x", floatToText(child->getX() + wayX));
        child->setPropertyValueSilently("y", floatToText(child->getY() + wayY));
        child->bringLooseChildren(former);
    }
}

const std::vector<ImageEntry>& SceneObject::imageList() const {
    if (!m_imageList) {
        m_imageList.emplace();
        walkOwnValues(*this, [&](const WalkedValue& found) {
            if (found.def.code == PropertyTypeCode::ResId && found.value.toInt() != kNoId)
                m_imageList->push_back({found.value.toInt(), found.def.id, found.def.mode});
        });
        std::ranges::stable_sort(*m_imageList, {}, &ImageEntry::mode);
    }
    return *m_imageList;
}

void SceneObject::updateInAccordanceWithResource(bool asEdit) {
    const std::optional<int> image = mainImageOf(*this);
    // Without a usable main image the pivot returns to the corner. A scene is exempt, as its pivot
    // belongs in its middle.
    if ((image && adaptToImage(*image, asEdit)) || kind() == ItemKind::Scene)
        return;
    m_pivotX = 0;
    m_pivotY = 0;
}

bool SceneObject::adaptToImage(int imageId, bool asEdit) {
    const std::optional<ImageGeometry> image = context().resources().imageGeometry(imageId);
    if (!image) {
        // Reported at the edit itself, but not again whenever the history is replayed.
        if (!context().isReplaying())
            context().reportMissingImage(imageId, asEdit);
        return false;
    }
    takeGeometry(*image, asEdit);
    return true;
}

bool SceneObject::followImage() {
    const std::optional<ImageGeometry> image = mainImageGeometryOf(*this);
    // Unlike `adaptToImage`, this reports no missing image and records nothing, and it returns
    // whether something changed rather than whether the image is known.
    return image && takeGeometry(*image, false);
}

bool SceneObject::takeGeometry(const ImageGeometry& image, bool asEdit) {
    // The pivot follows the image even in a tiled object, whose size is its own.
    bool changed = m_pivotX != image.pivotX || m_pivotY != image.pivotY;
    m_pivotX = image.pivotX;
    m_pivotY = image.pivotY;
    // The history holds the size as an edit of its own.
    if (isTiled() || context().isReplaying())
        return changed;
    for (const auto& [id, size] :
         {std::pair(QStringLiteral("w"), image.width), std::pair(QStringLiteral("h"), image.height)}) {
        // A side that fits already, or that the type does not have, is passed over, so it adds no
        // edit.
        if (floatValue(id) == size || !containsProperty(id))
            continue;
        changed = true;
        if (asEdit)
            setFloatProperty(id, size);
        else
            storeValue(propertyIndex(id), floatToText(size));
    }
    return changed;
}

bool SceneObject::isSizedByImage() const {
    return !isTiled() && mainImageGeometryOf(*this);
}

void SceneObject::editProperty(int index, const QString& value) {
    const QString id = properties()[index].id;
    if (id == kTypeProperty) {
        changeType(context().sets().getPairKey(value));
        return;
    }
    // The image decides the size, so a typed one is refused. A replay gets through, since the
    // sizes in the history came from the image.
    if ((id == "w" || id == "h") && !context().isReplaying() && isSizedByImage())
        return;
    // In an object that belongs to this layout alone, the others could not have it where it is.
    if (id == kSyncProperty && value != "0" && !context().isReplaying() && m_parent && m_parent->isLocal())
        return;
    std::optional<ProjectDocument::SyncEnd> syncEnd;
    // Built while the object still takes part, and kept to the end of the method, so that it spans
    // the whole edit with the follow-up edits of the children.
    if (id == kSyncProperty && isSync() && !context().isReplaying())
        syncEnd.emplace(*this);
    // Recording comes before storing, while the list still holds the former value.
    recordValueChange(index, value);
    if (id == kSyncProperty)
        context().document().propagateSync(*this, value);
    storeValue(index, value);

    if (id == kSyncProperty && !context().isReplaying()) {
        // Each child goes through `editProperty` in turn and so passes the value down and makes
        // its own record.
        for (const auto& child : m_children)
            child->changeProperty(kSyncProperty, value);
    } else if (id == "tile") {
        // The new value is stored by now. Once tiling is off, the image rules the size again.
        if (!isTiled())
            updateInAccordanceWithResource();
    } else if (id == "useVertex") {
        resetVertices(isUseVertex());
    } else if (const PropertyDef* def = definitions().find(id); def && def->code == PropertyTypeCode::ResId) {
        if (def->mode == ImageEntry::kMainMode)
            mainImageChanged(value);
        if (id == digitsOf(type()) && value.toInt() > 0 && !context().isReplaying())
            setUsedPropertyValue(kFontProperty, {});
    }
    setProjectModified();
    emit context().repaintNeeded();
}

void SceneObject::switchInGame(bool shown) {
    // `shown` and hidden are opposites: if they differ, the object is already in the state asked
    // for, and no record is made.
    if (shown != isHiddenInGame())
        return;
    setHiddenInGame(!shown);
    context().record({this, SwitchedInGame{!shown}});
    setProjectModified();
}

void SceneObject::resetVertices(bool toRectangle) {
    if (context().isReplaying())
        return;
    // The corners count from the pivot. For 100 by 60 with the pivot at (50, 30), they are (-50,
    // -30), (-50, 30), (50, 30) and (50, -30). Without a rectangle all become 0.
    const QRectF box = toRectangle ? QRectF(-m_pivotX, -m_pivotY, getW(), getH()) : QRectF();
    int number = 0;
    for (const QPointF corner : {box.topLeft(), box.bottomLeft(), box.bottomRight(), box.topRight()}) {
        ++number;
        setFloatProperty(QStringLiteral("vertex_x%1").arg(number), static_cast<float>(corner.x()));
        setFloatProperty(QStringLiteral("vertex_y%1").arg(number), static_cast<float>(corner.y()));
    }
}

void SceneObject::mainImageChanged(const QString& value) {
    if (value.isEmpty() || value.toInt() == kNoId)
        updateInAccordanceWithResource();
    else
        adaptToImage(value.toInt(), true);
}

void SceneObject::changeType(const QString& newType) {
    if (newType.isEmpty() || newType == type())
        return;

    TypeChanged edit{type(), newType};
    // `content` is filled with what the new type will have. `exchangeTypeContent` then swaps it
    // with the object's own, so that the edit ends up holding the former content for the history.
    TypeContent& content = edit.other;
    content.type = newType;
    content.properties = context().sets().getDefaultProperties(newType);
    content.properties.setValue(kTypeProperty, newType);
    const PropertyList former = context().sets().getDefaultProperties(type());
    for (const QString id : kKeptProperties) {
        // Every new object is an image at first. What nobody has changed since is not what the next type should have.
        if (containsProperty(id) && value(id) != former.value(id))
            content.properties.setValue(id, value(id));
    }
    // Taken anew, since `content.properties` already has kept values in it, and the tests below
    // need the type's defaults.
    const PropertyList fresh = context().sets().getDefaultProperties(newType);
    const bool isBoard = fresh.containsProperty("autosize");
    // A picture in which the field has no room is that of a bubble.
    const bool isShooter =
        fresh.containsProperty("brmx") && (getW() < fresh.value("w").toFloat() || getH() < fresh.value("h").toFloat());
    const bool isBar = fresh.containsProperty("resTail");
    // Tested while the object still has its former content. It also ensures that there is a main
    // image, on which the uses of `*mainImageOf(*this)` below rely.
    const bool losesImage = isSizedByImage() && (isBoard || isShooter || isBar || !fresh.containsProperty("res"));
    if (losesImage) {
        // It will draw no main image, so it does not have the size of one, and lies around the image's place.
        for (const QString id : {"res", "w", "h"})
            content.properties.setValue(id, fresh.value(id));
        // The default position is added as an offset: an object at 120 whose new type starts at 50
        // goes to 170.
        for (const QString id : {"x", "y"})
            content.properties.setValue(id, QString::number(floatValue(id) + fresh.value(id).toFloat()));
        for (const QString id : {"token", "res0", "res1", "resTail", "cell_res"}) {
            // Only the first of these properties that the new type has receives the picture.
            if (content.properties.containsProperty(id)) {
                content.properties.setValue(id, QString::number(*mainImageOf(*this)));
                break;
            }
        }
    }
    if (losesImage && isBar) {
        // It lies where the image was, which fills it.
        content.properties.setValue("w", value("w"));
        content.properties.setValue("h", value("h"));
        // This replaces the position set above by the left edge of the image: at 120, with pivot
        // 32 and scale 1, the bar begins at 88.
        content.properties.setValue("x", QString::number(floatValue("x") - m_pivotX * floatValue("sx")));
        content.properties.setValue("y", QString::number(floatValue("y") - m_pivotY * floatValue("sy")));
    }
    if (content.properties.value(digitsOf(newType)).toInt() > 0)
        content.properties.setValue(kFontProperty, {});
    if (newType == kWindowType)
        content.properties.setValue("iswindow", "1");
    content.addedProperties = context().sets().getDefaultProperties(firstBlocksKey(newType));
    for (const QString id : {"res", "bg"}) {
        if (losesImage && content.addedProperties.setValue(id, QString::number(*mainImageOf(*this))))
            break;
    }
    // Created after the last change to the properties, from which it is derived.
    content.specialData = createSpecialData(context(), content.properties);
    // A pivot is worth keeping only together with its image.
    if (content.properties.containsProperty("res") && !losesImage) {
        content.pivotX = m_pivotX;
        content.pivotY = m_pivotY;
    }

    exchangeTypeContent(content);
    followImage();
    // Possible only after the exchange, when the new special data belongs to this object.
    if (specialData())
        initUserGroups(*specialData());
    // The type and the two first states of a window are undone together. The type is recorded
    // first, so that undoing takes the states away before the former content returns.
    ModelEdit::asOneStep(context(), [&] {
        context().record({this, std::move(edit)});
        if (newType == kWindowType) {
            addState();
            addState();
        }
    });
}

void SceneObject::exchangeTypeContent(TypeContent& content) {
    // Each part trades places with its counterpart, so a second call with the same `content`
    // restores the object. The signals come last, when all parts fit together, since a listener
    // may read any of them.
    setType(std::exchange(content.type, type()));
    setProperties(std::exchange(content.properties, properties()));
    setAddedProperties(std::exchange(content.addedProperties, addedProperties()));
    setUnknownXml(std::exchange(content.unknownXml, unknownXml()));
    exchangeStatesAndData(content.states, content.specialData);
    std::swap(m_pivotX, content.pivotX);
    std::swap(m_pivotY, content.pivotY);
    setProjectModified();
    emit context().contentReplaced(this);
    emit context().statesChanged(this);
    emit context().repaintNeeded();
}

} // namespace tessarine::level
