#include "levelcomposer/properties/ProjectClipboard.h"

#include "common/link/Place.h"
#include "project/model/Messages.h"
#include "project/model/ValueCodec.h"
#include "project/model/scans/PropertyWalk.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QMimeData>

#include <algorithm>

namespace tessarine::level {
namespace {

constexpr auto kProjectMimeType = "levelcomposer/projectfolder";

} // namespace

void putOnClipboard(const PanelContext& context, const QString& format, const QByteArray& data) {
    auto* copied = new QMimeData;
    copied->setData(format, data);
    copied->setData(kProjectMimeType, context.host.projectFolder().toUtf8());
    QGuiApplication::clipboard()->setMimeData(copied);
}

bool isFromOtherProject(const PanelContext& context) {
    const QMimeData* copied = QGuiApplication::clipboard()->mimeData();
    return copied && copied->hasFormat(kProjectMimeType) &&
           comparablePlace(QString::fromUtf8(copied->data(kProjectMimeType))) !=
               comparablePlace(context.host.projectFolder());
}

QStringList clearForeignIds(const PanelContext& context, PropertyList& pairs, const PropertyDefList& definitions) {
    return isFromOtherProject(context) ? clearIds(pairs, definitions) : QStringList();
}

QStringList clearIds(PropertyList& pairs, const PropertyDefList& definitions) {
    QStringList lines;
    DefinitionCursor cursor(definitions);
    for (int index = 0; index < pairs.size(); ++index) {
        const PropertyDef* def = cursor.next(pairs, index);
        if (!def || referenceTypeOf(def->code).kind == ReferenceKind::None)
            continue;
        // Negative ones, such as "this", mean the same everywhere.
        Property& pair = pairs[index];
        const QList<int> ids = idListFromText(pair.value);
        if (std::ranges::none_of(ids, [](int id) { return id >= 0; }))
            continue;
        lines << QString("%1 (id=%2)").arg(def->name.isEmpty() ? def->id : def->name, pair.value);
        pair.value = QString::number(kNoId);
    }
    return lines;
}

void reportForeignIds(const PanelContext& context, const QStringList& lines) {
    if (!lines.isEmpty())
        context.prompts().warn(message(Message::Warning),
                               QObject::tr("This comes from another project, where the ids stand for something else. "
                                           "Choose anew:") +
                                   '\n' + lines.join('\n'));
}

} // namespace tessarine::level
