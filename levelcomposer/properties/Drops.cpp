/*
 * Turns drag data into items that the open project has. The hover checks, draggedKinds and
 * carriesObjects, only decode the drag. The functions that take a drop also compare its origin
 * with the open project, because ids mean something only within their own base or project, and
 * then look up each id and warn of the missing ones. For resources and texts, the base is brought
 * up to date before the lookup.
 */
#include "levelcomposer/properties/Drops.h"

#include "common/files/qt/Places.h"
#include "project/model/Messages.h"
#include "project/storage/resources/OgvHeaderReader.h"

#include <QDropEvent>
#include <QMimeData>

namespace tessarine::level {

namespace {

struct TypeTraits {
    DraggedType type;
    ReferenceKind kind;
    Message notFound;
};

// Several dragged types share one kind: images, animations and models all count as Image here.
// DroppedItem carries the difference on in its isAnimation and isModel flags.
constexpr TypeTraits kTypes[] = {
    {DraggedType::Image, ReferenceKind::Image, Message::ImageOrAnimationNotFound},
    {DraggedType::Animation, ReferenceKind::Image, Message::AnimationResourceNotFound},
    {DraggedType::Model, ReferenceKind::Image, Message::ImageOrAnimationNotFound},
    {DraggedType::Sound, ReferenceKind::Sound, Message::SoundResourceNotFound},
    {DraggedType::Video, ReferenceKind::Video, Message::VideoResourceNotFound},
    {DraggedType::Font, ReferenceKind::Font, Message::FontResourceNotFound},
    {DraggedType::Particles, ReferenceKind::Particles, Message::ParticlesResourceNotFound},
    {DraggedType::Config, ReferenceKind::Config, Message::ConfigResourceNotFound},
};

// Null for a type without a row in the table; callers skip such a resource without a warning.
const TypeTraits* traitsOf(DraggedType type) {
    const auto* found = std::ranges::find(kTypes, type, &TypeTraits::type);
    return found == std::end(kTypes) ? nullptr : found;
}

/// A base of another project may have the same name, and then other things under the same ids.
bool isOtherFile(const QString& dragged, const QString& own) {
    // A dragged file that does not exist is not taken for another one, so then the comparison of
    // base names alone decides.
    const QFileInfo file(dragged);
    return file.exists() && file != QFileInfo(own);
}

void reportForeignBase(const PanelContext& context, Message which, const QString& path, const QString& name) {
    showError(context.prompts(), message(which) + "\npath: " + path + "\nname: " + name + '\n' +
                                     QObject::tr("It does not belong to the open project."));
}

QList<DroppedItem> takeResources(const PanelContext& context, const ResourceDrag& drag,
                                 const QList<ReferenceKind>& wanted) {
    // This must come before the lookups, so that a resource just added to the base is found and
    // not reported as missing.
    context.host.updateResources();
    QList<DroppedItem> items;
    for (const DraggedResource& resource : drag.resources) {
        const TypeTraits* traits = traitsOf(resource.type);
        if (!traits || !wanted.contains(traits->kind))
            continue;
        const ProjectResources& bases = context.resources.bases();
        const QString file = ResourceLocation{drag.projectFolder + '/' + resource.baseName, resource.baseName}.filePath(
            kResourceBaseSuffix);
        // Each resource names its own base, so the check is made for each. The first foreign one
        // ends the loop, which gives one warning instead of one per resource; items taken before
        // it are still returned.
        if (!bases.resourceLocation.matches(resource.baseName) || isOtherFile(file, bases.resourceBaseFile())) {
            reportForeignBase(context, Message::InvalidResourceBase, drag.projectFolder, resource.baseName);
            break;
        }
        // The id must compare equal after the cast to int. Otherwise a number too large for int
        // could pass for whatever record the cut value happens to name.
        const auto id = static_cast<int>(resource.id);
        if (const auto name = context.resources.nameOf(traits->kind, id); name && id == resource.id) {
            items.append({traits->kind, id, *name, resource.type == DraggedType::Animation,
                          resource.type == DraggedType::Model});
        } else {
            showError(context.prompts(), message(traits->notFound).arg(resource.id));
        }
    }
    return items;
}

// All texts of a drag come from one base, so a single check before the loop accepts or refuses
// them together.
QList<DroppedItem> takeTexts(const PanelContext& context, const TextsDrag& drag) {
    context.host.updateTexts();
    const ProjectResources& bases = context.resources.bases();
    if (!bases.textLocation.matches(drag.baseName) ||
        isOtherFile(ResourceLocation{drag.folder, drag.baseName}.filePath(kTextBaseSuffix), bases.textBaseFile())) {
        reportForeignBase(context, Message::InvalidTextBase, drag.folder, drag.baseName);
        return {};
    }
    QList<DroppedItem> items;
    for (const int id : drag.ids) {
        if (const auto name = context.resources.nameOf(ReferenceKind::Text, id))
            items.append({ReferenceKind::Text, id, *name});
        else
            showError(context.prompts(), message(Message::TextResourceNotFound).arg(id));
    }
    return items;
}

} // namespace

QList<ReferenceKind> draggedKinds(const QMimeData* data) {
    // The marker alone identifies texts, so their ids need not be decoded during a hover.
    if (dragMarker(data) == kTextsDragMarker)
        return {ReferenceKind::Text};
    QList<ReferenceKind> kinds;
    for (const DraggedResource& resource : readResourceDrag(data).value_or(ResourceDrag()).resources) {
        // Each kind is listed once: an image dragged with an animation gives just Image.
        if (const TypeTraits* traits = traitsOf(resource.type); traits && !kinds.contains(traits->kind))
            kinds << traits->kind;
    }
    return kinds;
}

QList<DroppedItem> takeDroppedItems(const PanelContext& context, const QMimeData* data,
                                    const QList<ReferenceKind>& wanted) {
    if (const auto drag = readResourceDrag(data))
        return takeResources(context, *drag, wanted);
    // The kind is checked here because takeTexts does not filter; if no texts are wanted, the text
    // base is not updated either.
    if (const auto drag = readTextsDrag(data); drag && wanted.contains(ReferenceKind::Text))
        return takeTexts(context, *drag);
    return {};
}

bool carriesObjects(const QMimeData* data) {
    return !readObjectsDrag(data).value_or(ObjectsDrag()).ids.isEmpty();
}

// Ids are looked up in the current layout. Without one, or without ids in the drag, the result is
// empty and no warning appears.
QList<int> takeDroppedObjects(const PanelContext& context, const QMimeData* data) {
    const ObjectsDrag drag = readObjectsDrag(data).value_or(ObjectsDrag());
    const Layout* layout = context.document.currentLayout();
    if (drag.ids.isEmpty() || !layout)
        return {};
    // Another project has other objects under the same ids.
    if (!isSamePlace(drag.projectFolder, context.host.projectFolder())) {
        showError(context.prompts(), QObject::tr("The object belongs to another project:") + '\n' + drag.projectFolder);
        return {};
    }
    QList<int> ids;
    for (const int id : drag.ids) {
        if (layout->findObject(id))
            ids << id;
        else
            showError(context.prompts(), message(Message::ObjectNotFound).arg(id));
    }
    return ids;
}

// A hover from a source that can only move keeps its action, so the drop stays possible; the
// action becomes IgnoreAction only at the drop itself.
void acceptAsCopy(QDropEvent& event) {
    // A source that offers only to move removes its rows unless the drop itself is reported as ignored.
    if (event.possibleActions().testFlag(Qt::CopyAction))
        event.setDropAction(Qt::CopyAction);
    else if (event.type() == QEvent::Drop)
        event.setDropAction(Qt::IgnoreAction);
    // Unlike acceptProposedAction(), accept() keeps the drop action that was set above.
    event.accept();
}

// A video of 640 by 480 sets "w" to 640 and "h" to 480, through changeProperty if toHistory is set
// and silently otherwise.
void fitToVideo(const PanelContext& context, SceneObject& object, int videoId, bool toHistory) {
    const ProjectResources& bases = context.resources.bases();
    const VideoResourceInfo* video = findRecord(bases.base.videos, videoId);
    const QString path = video ? bases.filePath(video->fileName()) : QString();
    const QSize size = path.isEmpty() ? QSize() : getVideoSize(path, context.prompts());
    // An unknown video, a missing path and a size with no width or height all end here, with the
    // object unchanged.
    if (size.isEmpty())
        return;
    for (const auto& [id, length] : {std::pair("w", size.width()), std::pair("h", size.height())}) {
        if (toHistory)
            object.changeProperty(id, QString::number(length));
        else
            object.setPropertyValueSilently(id, QString::number(length));
    }
}

} // namespace tessarine::level
