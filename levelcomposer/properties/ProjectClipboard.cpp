#include "levelcomposer/properties/ProjectClipboard.h"

#include "common/files/qt/Places.h"
#include "project/model/Messages.h"
#include "project/model/scans/ReferenceRemap.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QMimeData>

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
           !isSamePlace(QString::fromUtf8(copied->data(kProjectMimeType)), context.host.projectFolder());
}

QStringList clearForeignIds(const PanelContext& context, PropertyList& pairs, const PropertyDefList& definitions) {
    return isFromOtherProject(context) ? clearIds(pairs, definitions, context.sets()) : QStringList();
}

void reportForeignIds(const PanelContext& context, const QStringList& lines) {
    if (!lines.isEmpty())
        context.prompts().warn(message(Message::Warning),
                               QObject::tr("This comes from another project, where the ids stand for something else. "
                                           "Choose anew:") +
                                   '\n' + lines.join('\n'));
}

} // namespace tessarine::level
