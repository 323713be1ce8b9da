/*
 * Goes through the screens and scenes of a layout and turns what the scans find into report lines
 * or lists of users. findReferences takes the lines of getUsageById, those of the scenes before
 * those of their screen, and puts the place in front, while the other two collect ResIds and test
 * them with refersTo.
 */
#include "project/model/scans/ReferenceReports.h"

namespace tessarine::level {

namespace {

QString placeName(const PropertyOwner& item) {
    // Both parts go into one call of arg, so that a "%2" within a name is not taken for the
    // placeholder.
    return QStringLiteral("%1(id=%2)").arg(item.getName(), QString::number(item.id()));
}

// Resources attached to a text are found as well, since getResIds adds them to the images and
// sounds.
bool refersTo(const ResIds& ids, UsageKind kind, int id) {
    if (kind == UsageKind::Text)
        return ids.texts.contains(id);
    return ids.images.contains(id) || ids.sounds.contains(id) || ids.videos.contains(id);
}

} // namespace

QHash<int, QStringList> findReferences(const Layout& layout, UsageKind kind, const QList<int>& ids, SharedScenes shared,
                                       ScanOptions options) {
    const QSet<int> wanted(ids.begin(), ids.end());
    QHash<int, QStringList> lines;
    const auto addUses = [&](const PropertyOwner& item, const QString& place) {
        const auto usage = getUsageById(
            item, kind, [&](int id) { return wanted.contains(id); }, options);
        for (auto used = usage.begin(); used != usage.end(); ++used) {
            for (const QString& line : used.value())
                lines[used.key()].append(place + ", object:" + line);
        }
    };
    IdList scanned;
    for (const Screen* screen : layout.getScreens()) {
        const QString place = "screen:" + placeName(*screen);
        for (const Scene* scene : screen->getScenes()) {
            // With scene 5 on screens 1 and 2, FirstScreen reports it under screen 1, as add is
            // false the second time, and EveryScreen under both.
            if (scanned.add(scene->id()) || shared == SharedScenes::EveryScreen)
                addUses(*scene, place + ", scene:" + placeName(*scene));
        }
        // A screen has a cursor of its own.
        addUses(*screen, place);
    }
    return lines;
}

QList<Scene*> getScenesUsingResource(const Layout& layout, UsageKind kind, int id) {
    QList<Scene*> users;
    for (Scene* scene : layout.getScenes()) {
        ResIds used;
        getResIds(*scene, used, {.excludeChrImages = true});
        if (refersTo(used, kind, id))
            users << scene;
    }
    return users;
}

QList<Screen*> getScreensUsingResource(const Layout& layout, UsageKind kind, int id) {
    QList<Screen*> users;
    for (Screen* screen : layout.getScreens()) {
        // resIdsOf takes in the scenes, so a screen also counts as a user through one of them.
        if (refersTo(resIdsOf(*screen, {.excludeChrImages = true}), kind, id))
            users << screen;
    }
    return users;
}

} // namespace tessarine::level
