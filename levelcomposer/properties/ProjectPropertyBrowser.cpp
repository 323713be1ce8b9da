/*
 * Fills the property panel for one or several selected items and adds what a scene object needs
 * beyond plain values: editor buttons, a type menu, a spline editor and an import. Owners are
 * bound through bindOwners(), fillProperties() lays out the rows, and the overridden create and
 * equip methods shape single ones. Values go to the items through writeMainValue() or
 * changeType(), while dialogs are left to the ObjectEditorDialogs given at construction, which
 * must outlive the panel. Much of this works for a single scene object, so ownerCount() and
 * shownObject() are tested before such rows are made.
 */
#include "levelcomposer/properties/ProjectPropertyBrowser.h"

#include "common/ui/Icons.h"
#include "levelcomposer/properties/Drops.h"
#include "levelcomposer/properties/ObjectEditorDialogs.h"
#include "levelcomposer/properties/ObjectIcons.h"
#include "project/model/Messages.h"

#include <QEvent>
#include <QMenu>

namespace tessarine::level {

ProjectPropertyBrowser::ProjectPropertyBrowser(const PanelContext& context, ObjectEditorDialogs& editors,
                                               QWidget* parent)
    : OwnerPropertyBrowser(context, parent), m_editors(editors) {
    setObjectName("projectPropertyBrowser");
    connect(this, &CommonPropertyBrowser::browserDoubleClicked, this,
            &ProjectPropertyBrowser::propertyBrowserDoubleClicked);
    // The panel lets go of its items before the document unloads them, so that no row is left
    // pointing to one.
    connect(&context.document, &ProjectDocument::aboutToUnload, this, [this] { setOwner(nullptr); });
}

void ProjectPropertyBrowser::setOwner(PropertyOwner* owner) {
    // Null becomes an empty list rather than a list with a null in it.
    bindOwners(owner ? QList{owner} : QList<PropertyOwner*>());
}

void ProjectPropertyBrowser::fillProperties() {
    if (!owner())
        return;
    createMainProperties(owner()->definitions(), nullptr);
    // What follows works with positions in the added properties of one item, which mean nothing
    // for the others of a selection.
    if (ownerCount() > 1)
        return;
    createUndefinedProperties();
    // A block whose id has a definition is placed by createAddList(), under the add button of its
    // kind. Just those without a definition are left to show here, at the top level.
    for (const int start : blockStarts()) {
        if (!owner()->definitions().find(owner()->addedProperties()[start].id))
            createBlock(start, nullptr);
    }
}

void ProjectPropertyBrowser::createAddList(const PropertyDef& def, PropertyRow* parent) {
    // Positions in addedProperties() where the blocks of this kind begin. If blocks start at 0, 3
    // and 5 and those at 0 and 5 have this id, then 0 and 5 remain and addBlock() is given 5. If
    // none has it, lastBlock() is given instead.
    QList<int> starts = blockStarts();
    starts.erase(std::remove_if(starts.begin(), starts.end(),
                                [&](int start) { return owner()->addedProperties()[start].id != def.id; }),
                 starts.end());
    // A new block joins those of its kind.
    const int last = starts.isEmpty() ? lastBlock() : starts.last();

    // The position is captured by value, so the button is right only as long as the blocks stay as
    // they are; the panel has to be built again after they change.
    PropertyRow* list = createAddButtonProperty(
        def, [this, id = def.id, last] { addBlock(id, last); }, parent);
    for (const int start : starts)
        createBlock(start, list);
}

void ProjectPropertyBrowser::createMainProperty(const PropertyDef& def, PropertyRow* parent) {
    // A code without a row kind also differs from Button and so goes to the base class.
    if (rowKindOf(def.code) != RowKind::Button) {
        OwnerPropertyBrowser::createMainProperty(def, parent);
    } else if (ownerCount() > 1 || !shownObject()) {
        // A button acts on one scene object, so several owners, or an item that is no scene
        // object, get no such row.
        return;
    } else if (def.code == PropertyTypeCode::ObjectType) {
        // A std::function, because the conditional expression below must yield either this or
        // nullptr, and a bare lambda shares no type with nullptr.
        std::function<void()> chooseType = [this] {
            QMenu menu;
            fillTypeMenu(menu);
            execBelowCurrentRow(menu);
        };
        const QString name = context().sets().getPairValue(owner()->type());
        // In a read-only panel the row still shows the type, but pressing it does nothing.
        createButtonProperty(def, name, typeIcon(owner()->type()), isEditable() ? chooseType : nullptr, parent);
    } else {
        // Given in a read-only panel too, since the editors then open read-only. The code is
        // copied, while the object is looked up when the button is pressed.
        const auto open = [this, code = def.code] { m_editors.editorButtonClicked(*shownObject(), code); };
        createButtonProperty(def, def.label.isEmpty() ? tr("Edit...") : def.label, icon("edit"), open, parent);
    }
}

void ProjectPropertyBrowser::writeMainValue(PropertyOwner& item, const PropertyDef& def, const QString& value) {
    item.changeProperty(def.id, value);
    // States and other owners that are no scene objects end here. For an object the video is
    // fitted after its id has been written, and clearing the video leaves this step out.
    auto* object = qobject_cast<SceneObject*>(&item);
    if (object && def.code == PropertyTypeCode::VideoId && !value.isEmpty())
        fitToVideo(context(), *object, value.toInt(), true);
}

void ProjectPropertyBrowser::equipRow(PropertyRow& row) {
    if (row.def.code == PropertyTypeCode::HidCfg) {
        row.press = [this] { importHiddenCFG(); };
        row.pressIcon = "import";
    } else if (row.def.code == PropertyTypeCode::SplineEditor && shownObject()) {
        // The handler dereferences shownObject(), so the press is given for scene objects alone.
        row.press = [this] { splineEditorButtonClicked(); };
        row.pressIcon = "spline";
    }
}

// Runs as the press of the current row, and needs that row and a shown object.
void ProjectPropertyBrowser::splineEditorButtonClicked() {
    const PropertyRow& row = *currentRow();
    // The editor may call this after the rows were built again or the panel or object has gone. So
    // it holds guarded pointers and copies of the writer and the pattern, and nothing of the row
    // itself.
    const auto updateSplineKnotsXY = [panel = QPointer(this), object = QPointer(shownObject()), write = row.write,
                                      pattern = QRegExp(row.def.regexp)](const QString& knotsXY) {
        // An empty or invalid pattern accepts any text. Otherwise the whole text must match: \d+
        // takes "12" but not "12,5".
        const bool accepted = pattern.isEmpty() || !pattern.isValid() || pattern.exactMatch(knotsXY);
        // A search may have led the panel to something else meanwhile.
        if (panel && object && panel->owner() != object)
            panel->context().host.selectObject(*object);
        // The owner is compared again, because the selection above may not have brought the object
        // back. A read-only row has no writer, so nothing is stored from it.
        if (panel && object && panel->owner() == object && write && accepted)
            write(knotsXY);
    };
    // The game draws such a path as a part of the object.
    m_editors.splineEditor(*shownObject(), row.value, updateSplineKnotsXY);
}

void ProjectPropertyBrowser::importHiddenCFG() {
    const QString id = context().host.importHiddenConfig();
    if (id.isEmpty())
        return;
    commitToEveryRow(PropertyTypeCode::HidCfg, id);
    qDebug("imported start");
}

void ProjectPropertyBrowser::propertyBrowserDoubleClicked() {
    if (ownerCount() == 1 && shownObject())
        m_editors.openObjectEditor(*shownObject());
}

void ProjectPropertyBrowser::fillTypeMenu(QMenu& menu) {
    // The maps sort groups and names. The empty group sorts first, so types without a group stand
    // directly in the menu, above the folders. Of two types with the same group and name, the
    // later one replaces the earlier.
    QMap<QString, QMap<QString, QString>> tagsByGroupAndName;
    for (const ObjectTypeEntry& entry : context().sets().objectTypes()) {
        if (entry.tag != kErrorObjectType)
            tagsByGroupAndName[entry.group].insert(entry.name, entry.tag);
    }
    for (auto group = tagsByGroupAndName.cbegin(); group != tagsByGroupAndName.cend(); ++group) {
        QMenu* target = group.key().isEmpty() ? &menu : menu.addMenu(icon("folder"), group.key());
        for (auto type = group->cbegin(); type != group->cend(); ++type)
            target->addAction(typeIcon(*type), type.key(), this, [this, tag = *type] { changeType(tag); });
    }
}

void ProjectPropertyBrowser::changeType(const QString& tag) {
    const ObjectTypeDef* type = context().sets().getObjectTypeInfo(tag);
    // An unknown tag, or the type that the object already has, ends here without a message.
    if (!shownObject() || !type || !isEditable() || owner()->type() == tag)
        return;
    if (tag == kErrorObjectType || owner()->type() == kErrorObjectType) {
        const auto which =
            tag == kErrorObjectType ? Message::CannotChangeToCorruptType : Message::CannotChangeCorruptType;
        showError(context().prompts(), message(which) + owner()->getName());
        return;
    }

    // Ids of the objects that already have a single type. The edited object cannot be among them,
    // as its type was found to differ from the tag. For other types the list stays empty and the
    // change goes through.
    QList<int> existing;
    if (const Layout* layout = context().document.currentLayout(); layout && type->single) {
        for (const SceneObject* object : layout->objectsOfType(tag))
            existing << object->id();
    }
    if (existing.isEmpty()) {
        // They close, and an undo brings back only what the object has.
        m_editors.commitPendingEdits();
        owner()->changeProperty("type", type->name);
        emit propertyItemChanged();
    } else {
        showError(context().prompts(), message(Message::SingleObjectExists) + intListToString(existing));
    }
}

bool ProjectPropertyBrowser::takesDrop(const PropertyRow* row, const QMimeData* data) const {
    // The press that began a drag in the tree has brought the object's own properties here, in place of those meant.
    const bool fromTree = dragMarker(data) == kProjectTreeDragMarker;
    const QList<int> ids = fromTree ? readObjectsDrag(data).value_or(ObjectsDrag()).ids : QList<int>();
    // Dragging object 7 from the tree while the panel shows object 7 is refused, so an object is
    // not dropped on its own properties. With any other marker, or a drag without readable ids,
    // the base class decides alone.
    return !(owner() && ids.contains(owner()->id())) && OwnerPropertyBrowser::takesDrop(row, data);
}

void ProjectPropertyBrowser::mousePressEvent(QMouseEvent* event) {
    OwnerPropertyBrowser::mousePressEvent(event);
    // Sent after the base class has handled the press, with the owner of that moment, which is
    // null for an empty panel.
    emit draggableListSceneChanged(owner());
}

void ProjectPropertyBrowser::changeEvent(QEvent* event) {
    // Captions and hints are translated when the rows are made, so the rows have to be made again.
    if (event->type() == QEvent::LanguageChange)
        updateContent();
    OwnerPropertyBrowser::changeEvent(event);
}

} // namespace tessarine::level
