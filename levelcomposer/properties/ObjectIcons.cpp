#include "levelcomposer/properties/ObjectIcons.h"

#include "common/environment/Folders.h"
#include "common/ui/Icons.h"
#include "levelcomposer/model/items/PropertyOwner.h"

#include <QDir>
#include <QHash>
#include <QListWidgetItem>

namespace tessarine::level {

QIcon typeIcon(const QString& type) {
    static const QHash<QString, QString> files = [] {
        QHash<QString, QString> found;
        for (const QFileInfo& file : QDir(systemDir() + "objecticons").entryInfoList(QDir::Files))
            found.insert(file.baseName(), file.filePath());
        return found;
    }();
    const QString path = files.value(type, files.value("unknown"));
    return path.isEmpty() ? icon("unknown") : QIcon(path);
}

QIcon itemIcon(const PropertyOwner& item) {
    return item.kind() == ItemKind::Object ? typeIcon(item.type()) : icon(item.iconName());
}

QString nameWithId(const QString& name, int id) {
    return QString("%1 (id=%2)").arg(name, QString::number(id));
}

QListWidgetItem* createObjectItem(const PropertyOwner& item) {
    auto* row = new QListWidgetItem(itemIcon(item), nameWithId(item.getName(), item.id()));
    row->setData(Qt::UserRole, QString::number(item.id()));
    return row;
}

} // namespace tessarine::level
