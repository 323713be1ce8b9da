/*
 * Finds the picture of an object type in two steps, first as a file in the system folder, then
 * through a table that leads to the shared set. Both lookups use static tables that are filled on
 * first use and kept until the program ends. Items that are not scene objects skip both steps and
 * bring the name of their icon along. The list rows are built on top of this, with the same
 * wording for name and id that other callers can use.
 */
#include "levelcomposer/properties/ObjectIcons.h"

#include "common/environment/Folders.h"
#include "common/ui/Icons.h"
#include "project/model/items/PropertyOwner.h"

#include <QDir>
#include <QHash>
#include <QListWidgetItem>

namespace tessarine::level {

namespace {

/// For the types that the system folder has no picture of.
QString sharedIconName(const QString& type) {
    // Several types may share a picture: "group" and "groupbox" both lead to "container". The keys
    // are compared with case, so "Button" would not find the entry of "button".
    static const QHash<QString, QString> names{{"image", "image"},
                                               {"text", "text"},
                                               {"video", "video"},
                                               {"animation", "animation"},
                                               {"object3d", "model"},
                                               {"button", "object-button"},
                                               {"checkbox", "check"},
                                               {"groupbox", "container"},
                                               {"group", "container"},
                                               {"machine", "object-machine"},
                                               {"statesmanager", "object-machine"},
                                               {"mwindow", "object-window"},
                                               {"globaltimer", "object-timer"},
                                               {"options", "settings"},
                                               {"controls", "devices"},
                                               {"effect", "particles"},
                                               {"isomap", "graph-node"},
                                               {"isomover", "movements-on"},
                                               {"hidobj", "find"},
                                               {"hidlst", "checklist"},
                                               {"hiddenhint", "help"},
                                               {"inventory", "package"},
                                               {"tool", "utilities"},
                                               {"activezone", "hit-shapes"},
                                               {"azmanager", "go-to"},
                                               {"bs", "object-bubbles"},
                                               {"bs2", "object-bubbles"},
                                               {"bs2hint", "help"},
                                               {"edit", "edit"},
                                               {"rectangle", "crop"},
                                               {"imagepicker", "images-folder-add"},
                                               {"webview", "url"},
                                               {"timer", "object-timer"},
                                               {"counter", "font"},
                                               {"progress", "analyser"},
                                               {"graphprogress", "analyser"},
                                               {"game", "play"},
                                               {"gamedata", "database"},
                                               {"sys", "utilities"},
                                               {"eraser", "eraser"},
                                               {"emitter", "particles"},
                                               {"ribbon", "spline"},
                                               {"flyer", "spline"},
                                               {"physicsjoint", "graph-edge"},
                                               {"physicsobject", "hit-shapes"},
                                               {"table", "grid"},
                                               {"moregameslist", "checklist"},
                                               {"cloud", "url"},
                                               {"facebook", "users"},
                                               {"esocial", "users"},
                                               {"gamecenter", "check"},
                                               {"localtoplist", "checklist"},
                                               {"notification", "object-timer"},
                                               {"flurryobject", "log"},
                                               {"mobileapptracker", "log"},
                                               {kErrorObjectType, "warning"}};
    // A type without an entry gets the general "object" picture, so a new type needs no entry to
    // be shown.
    return names.value(type, "object");
}

} // namespace

QIcon typeIcon(const QString& type) {
    // The folder is read once, on the first call. A picture that is added later is not seen until
    // the program starts again.
    static const QHash<QString, QString> files = [] {
        QHash<QString, QString> found;
        // The base name ends at the first dot, so "button.png" and "button.large.png" both count
        // as "button", and the one listed later replaces the other. A missing folder lists
        // nothing, and every type then falls back to the shared set.
        for (const QFileInfo& file : QDir(systemDir() + "objecticons").entryInfoList(QDir::Files))
            found.insert(file.baseName(), file.filePath());
        return found;
    }();
    const QString path = files.value(type);
    // A file in the folder goes before the shared table: with "text.png" there, the "text" entry
    // of the table is not used.
    return path.isEmpty() ? icon(sharedIconName(type)) : QIcon(path);
}

QIcon itemIcon(const PropertyOwner& item) {
    // The type is looked up only for scene objects. For anything else, a file in "objecticons" has
    // no effect.
    return item.kind() == ItemKind::Object ? typeIcon(item.type()) : icon(item.iconName());
}

QString nameWithId(const QString& name, int id) {
    // Both values go into one arg() call, so markers inside a name are left alone: "50%2" with id
    // 7 becomes "50%2 (id=7)". With two calls in a row, the second would fill in the name as well.
    // That form takes only strings, hence QString::number().
    return QString("%1 (id=%2)").arg(name, QString::number(id));
}

QListWidgetItem* createObjectItem(const PropertyOwner& item) {
    // The row is made without a list, so it belongs to the caller until it is inserted into one.
    auto* row = new QListWidgetItem(itemIcon(item), nameWithId(item.getName(), item.id()));
    // The id is stored as text, so the row of item 12 is found by comparing with "12".
    row->setData(Qt::UserRole, QString::number(item.id()));
    return row;
}

} // namespace tessarine::level
