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

ItemProject projectOf(const PanelContext& context) {
    return {context.host.projectFile(), *context.document.currentLayout(), context.resources.bases()};
}

/// The kinds of ids among copied pairs that mean the same here.
std::vector<ReferenceKind> commonKinds(const PanelContext& context, const PropertyOwner& part,
                                       const PropertyList& pairs) {
    const QMimeData* copied = QGuiApplication::clipboard()->mimeData();
    const auto list = copied ? parseXml(copied->data(kLinkedMimeType)) : nullptr;
    return list ? LinkedItems(*list, projectOf(context)).commonKinds(part, pairs) : std::vector<ReferenceKind>();
}

} // namespace

void putOnClipboard(const PanelContext& context, const PropertyOwner& part, const QString& format,
                    const QByteArray& data) {
    auto* copied = new QMimeData;
    copied->setData(format, data);
    copied->setData(kProjectMimeType, context.host.projectFolder().toUtf8());
    copied->setData(kLinkedMimeType, xmlText([&](Saver& saver) {
                        saver.startElement(item_folder::kRoot);
                        writeHolder(saver, part, deserializeProperties(data), projectOf(context));
                        saver.endElement();
                    }));
    QGuiApplication::clipboard()->setMimeData(copied);
}

bool hasForeignObjects(const PanelContext& context, const PropertyOwner& part) {
    const std::vector<ReferenceKind> common = commonKinds(context, part, {});
    return std::ranges::find(common, ReferenceKind::Object) == common.end();
}

QStringList clearForeignIds(const PanelContext& context, const PropertyOwner& part, PropertyList& pairs) {
    return clearIds(pairs, part.definitions(), context.sets(), commonKinds(context, part, pairs));
}

void reportForeignIds(const PanelContext& context, const QStringList& lines) {
    if (!lines.isEmpty())
        context.prompts().warn(message(Message::Warning),
                               QObject::tr("This comes from another project, where the ids stand for something else. "
                                           "Choose anew:") +
                                   '\n' + lines.join('\n'));
}

} // namespace tessarine::level
