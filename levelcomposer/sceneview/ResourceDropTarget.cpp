/*
 * Filters the drag events of the canvas and turns a drop into new objects. takes decides whether a
 * drag is welcome, requireScene explains a drop that has no scene to go to, and drop calls
 * createObject for each item and hands the result to the host. An object is filled in silently
 * before the host gets it, so it arrives with its resource, position and size.
 */
#include "levelcomposer/sceneview/ResourceDropTarget.h"

#include "levelcomposer/sceneview/ObjectName.h"
#include "levelcomposer/sceneview/RenderWidget.h"
#include "levelcomposer/sceneview/painting/ObjectGeometry.h"
#include "project/model/Messages.h"
#include "project/model/ModelEdit.h"

#include <QDropEvent>

namespace tessarine::level {

namespace {

const QList<ReferenceKind> kPlaceableKinds = {ReferenceKind::Image, ReferenceKind::Video, ReferenceKind::Text};
/// For an object that gets no size from its resource, so that it can be seen and picked.
constexpr QSize kFallbackSize(200, 50);

QString typeFor(const DroppedItem& item) {
    if (item.kind == ReferenceKind::Image)
        return item.isModel ? "object3d" : "image";
    return item.kind == ReferenceKind::Video ? "video" : "text";
}

/// Every object may have a cursor beside its own image.
constexpr QStringView kCursorProperty = u"curs";

/// The first property of the object that takes one id of that kind; of images, the main one.
QString propertyFor(const SceneObject& object, ReferenceKind kind) {
    // A match in main mode wins at once, even after an earlier match. Otherwise the first match
    // other than the cursor is used, and the result is empty when there is none. List properties
    // are passed over, since a drop supplies a single id.
    QString found;
    for (const Property& pair : object.properties()) {
        const PropertyDef* def = object.definitions().find(pair.id);
        if (!def || referenceTypeOf(def->code).kind != kind || referenceTypeOf(def->code).isList)
            continue;
        if (def->mode == ImageEntry::kMainMode)
            return pair.id;
        if (found.isEmpty() && pair.id != kCursorProperty)
            found = pair.id;
    }
    return found;
}

} // namespace

ResourceDropTarget::ResourceDropTarget(SceneViewState& state) : m_state(state) {
    state.canvas.setAcceptDrops(true);
    // The filter sees the drag events before the canvas does, so RenderWidget needs no drop code
    // of its own.
    state.canvas.installEventFilter(this);
}

bool ResourceDropTarget::eventFilter(QObject*, QEvent* event) {
    if (event->type() != QEvent::DragEnter && event->type() != QEvent::DragMove && event->type() != QEvent::Drop)
        return false;
    // QDragEnterEvent and QDragMoveEvent derive from QDropEvent, so one cast fits all three types
    // let through above.
    auto& drag = static_cast<QDropEvent&>(*event);
    if (!takes(drag.mimeData())) {
        drag.ignore();
        return true;
    }
    acceptAsCopy(drag);
    if (event->type() == QEvent::Drop && requireScene())
        drop(drag.mimeData(), drag.pos());
    return true;
}

// A missing scene does not refuse the drag, so that requireScene can tell the user what to do. A
// missing layout does, and requireScene relies on that when it reads the layout's screens.
bool ResourceDropTarget::takes(const QMimeData* data) const {
    const ProjectDocument& document = m_state.context.document;
    if (!document.currentLayout() || m_state.building ||
        (document.currentScene() && !m_state.mayChange(document.currentScene())))
        return false;
    return std::ranges::any_of(draggedKinds(data), [](ReferenceKind kind) { return kPlaceableKinds.contains(kind); });
}

bool ResourceDropTarget::requireScene() const {
    const ProjectDocument& document = m_state.context.document;
    if (document.currentScene())
        return true;
    // The checks go from the outside in, so the advice names the first step still to be taken:
    // with no screen in the layout, it is to create one, not to select one.
    Message advice = Message::SelectSceneFirst;
    if (document.currentLayout()->getScreenIds().isEmpty())
        advice = Message::CreateScreenAndSceneFirst;
    else if (!document.currentScreen())
        advice = Message::SelectScreenFirst;
    else if (document.currentScreen()->getScenes().isEmpty())
        advice = Message::CreateSceneFirst;
    m_state.context.prompts().warn(message(Message::Warning), message(advice));
    return false;
}

void ResourceDropTarget::drop(const QMimeData* data, QPoint position) {
    const PanelContext& context = m_state.context;
    const QPointF point = m_state.toScreen(position);
    const QList<DroppedItem> items = takeDroppedItems(context, data, kPlaceableKinds);
    ModelEdit::asOneStep(context.document.context(), [&] {
        for (const DroppedItem& item : items) {
            // The current scene is looked up again for each item, and the inverse of its matrix
            // turns the screen point into the scene's coordinates. The first item that yields no
            // object ends the loop, while those already added stay.
            const Scene* scene = context.document.currentScene();
            auto object = scene ? createObject(item, matrixOf(scene).inverted().map(point)) : nullptr;
            if (!object)
                return;
            context.host.addDroppedObject(std::move(object));
        }
    });
}

std::unique_ptr<SceneObject> ResourceDropTarget::createObject(const DroppedItem& item, QPointF position) const {
    const PanelContext& context = m_state.context;
    const QString type = typeFor(item);
    if (!context.sets().getObjectTypeInfo(type)) {
        showError(context.prompts(), tr("The object catalogue has no type \"%1\".").arg(type));
        return nullptr;
    }
    const int id = context.document.context().createID();
    if (id < 0)
        return nullptr;

    const QString name = objectNameAfter(item.name);
    auto object = std::make_unique<SceneObject>(context.document.context(), id, type, name.isEmpty() ? type : name);
    object->setPropertyValueSilently(propertyFor(*object, item.kind), QString::number(item.id));
    // Positions are stored as whole numbers, rounded: 12.6 becomes 13.
    object->setPropertyValueSilently("x", QString::number(position.toPoint().x()));
    object->setPropertyValueSilently("y", QString::number(position.toPoint().y()));
    object->updateInAccordanceWithResource(false);
    if (item.kind == ReferenceKind::Video)
        fitToVideo(context, *object, item.id, false);
    // Comes last, once the resource has had its chance to give a size. One empty side is enough: a
    // rectangle of 300 by 0 also leads to 200 by 50.
    if (objectRect(*object).isEmpty()) {
        object->setPropertyValueSilently("w", QString::number(kFallbackSize.width()));
        object->setPropertyValueSilently("h", QString::number(kFallbackSize.height()));
    }
    return object;
}

} // namespace tessarine::level
