#include "common/ui/Icons.h"

#include <QCoreApplication>
#include <QFile>
#include <QHash>

// Resources of a static library are linked only when something names them, which must happen outside any namespace.
static void linkIcons() {
    Q_INIT_RESOURCE(icons);
}

namespace tessarine {

namespace {

QHash<QString, QIcon>& loadedIcons() {
    static QHash<QString, QIcon> icons;
    return icons;
}

} // namespace

QString iconPath(const QString& name) {
    linkIcons();
    return ":/icons/" + name + (name.contains('.') ? "" : ".svg");
}

QIcon icon(const QString& name) {
    QHash<QString, QIcon>& icons = loadedIcons();
    if (const auto found = icons.constFind(name); found != icons.cend())
        return *found;

    // Icons hold pixmaps, which must go before the application does.
    if (icons.isEmpty())
        qAddPostRoutine([] { loadedIcons().clear(); });
    const QString path = iconPath(name);
    const bool exists = QFile::exists(path);
    if (!exists)
        qWarning("There is no icon \"%s\"", qUtf8Printable(name));
    return *icons.insert(name, exists ? QIcon(path) : QIcon());
}

} // namespace tessarine
