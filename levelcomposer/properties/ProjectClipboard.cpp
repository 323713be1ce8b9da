/*
 * Writes copied data to the clipboard with two companions, the project folder and an XML note
 * about the items its ids refer to, and consults that note when something is pasted.
 * putOnClipboard() makes the note. isForeignObject() and clearForeignIds() read it from the
 * clipboard anew on each call, so they have to run while the copied data still lies there. The
 * lines that clearForeignIds() returns are meant for reportForeignIds().
 */
#include "levelcomposer/properties/ProjectClipboard.h"

#include "common/formats/xml/XmlText.h"
#include "levelcomposer/exchange/ItemFolder.h"
#include "levelcomposer/exchange/LinkedItems.h"
#include "project/model/Messages.h"
#include "project/model/scans/ReferenceRemap.h"
#include "project/storage/elements/XmlSaver.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QMimeData>

namespace tessarine::level {
namespace {

/// Older versions know only the first.
constexpr auto kProjectMimeType = "levelcomposer/projectfolder";
constexpr auto kLinkedMimeType = "levelcomposer/linkeditems";

// Needs a loaded layout, since currentLayout() is dereferenced here.
ItemProject projectOf(const PanelContext& context) {
    return {context.host.projectFile(), *context.document.currentLayout(), context.resources.bases()};
}

/// The root of the note that lies beside what was copied, or null.
std::unique_ptr<XmlElement> copiedNote() {
    const QMimeData* copied = QGuiApplication::clipboard()->mimeData();
    return copied ? parseXml(copied->data(kLinkedMimeType)) : nullptr;
}

// Without a note no id counts as known, so whatever is pasted is treated as coming from another
// project.
IsKnownId knownIds(const XmlElement* note, const PanelContext& context, const PropertyOwner& part,
                   const PropertyList& pairs) {
    return note ? LinkedItems(*note, projectOf(context)).knownIds(part, pairs)
                : [](ReferenceKind, int) { return false; };
}

} // namespace

void putOnClipboard(const PanelContext& context, const PropertyOwner& part, const QString& format,
                    const QByteArray& data) {
    // Has no parent and is not deleted here, because setMimeData() hands it over to the clipboard.
    auto* copied = new QMimeData;
    copied->setData(format, data);
    copied->setData(kProjectMimeType, context.host.projectFolder().toUtf8());
    copied->setData(kLinkedMimeType, xmlText([&](Saver& saver) {
                        saver.startElement(item_folder::kRoot);
                        // The bytes are read back into pairs, so the note is written from the same
                        // properties that are copied.
                        writeHolder(saver, part, deserializeProperties(data), projectOf(context));
                        saver.endElement();
                    }));
    QGuiApplication::clipboard()->setMimeData(copied);
}

bool isForeignObject(const PanelContext& context, const PropertyOwner& part, int id) {
    const auto note = copiedNote();
    // A negative id stands for no object and is never foreign; the note is not consulted for it.
    return id >= 0 && !knownIds(note.get(), context, part, {})(ReferenceKind::Object, id);
}

QStringList clearForeignIds(const PanelContext& context, const PropertyOwner& part, PropertyList& pairs) {
    const auto note = copiedNote();
    return clearIds(pairs, part.definitions(), context.sets(), knownIds(note.get(), context, part, pairs));
}

void reportForeignIds(const PanelContext& context, const QStringList& lines) {
    if (!lines.isEmpty())
        context.prompts().warn(message(Message::Warning),
                               QObject::tr("This comes from another project, where the ids stand for something else. "
                                           "Choose anew:") +
                                   '\n' + lines.join('\n'));
}

} // namespace tessarine::level
