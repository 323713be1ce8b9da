/*
 * Turns the screens and objects of a layout into sections of a text report: object counts, images
 * that several screens share, state machines, and image memory by screen. The public checks write
 * a title and rows to `report.lines`, and go on only while `report.step()` allows it, so a cancel
 * ends the loops at once. Rows go through `tableRow`, which pads the cells by the width tables
 * below. The checks share no state; what they tally lives in local maps and lists until it is
 * written.
 */
#include "levelcomposer/analysis/LayoutChecks.h"

#include "common/formats/pictures/PictureFile.h"
#include "project/model/ProjectDocument.h"
#include "project/model/scans/PropertyWalk.h"
#include "project/model/scans/ReferenceScans.h"
#include "project/model/scans/StateReferences.h"

#include <algorithm>
#include <map>
#include <span>

namespace tessarine::level {
namespace {

// The widths of the columns of each table. A negative one is aligned to the left.
constexpr int kSharedColumns[] = {-30, 8, 5, 10, 20};
// A width of 0 pads nothing, which suits the last column, where nothing follows the name.
constexpr int kImageColumns[] = {9, 6, 6, -30, 0};
// The sum below a screen's images uses the first column alone, and so stands right under the
// sizes, which are nine wide too.
constexpr int kTotalColumns[] = {9, 9, 0};
constexpr int kResolutionDigits = 4;
// The file names of the image rows start after 9 + 6 + 6 + 30 characters and four blanks, at 55.
// The users of an image are set four further in.
constexpr int kUsageIndent = 59;

// The widths are minimums: a longer cell is not cut, but pushes the rest of its row to the right.
// There may be fewer cells than widths, but not more, as the widths are read by the cell's index
// without a check.
QString tableRow(std::span<const int> widths, QStringList cells) {
    for (int column = 0; column < cells.size(); ++column)
        cells[column] = QStringLiteral("%1").arg(cells[column], widths[static_cast<size_t>(column)]);
    return cells.join(' ');
}

QVector<SceneObject*> objectsOf(SceneObject& root) {
    QVector<SceneObject*> objects;
    root.collectObjects(objects);
    return objects;
}

// An invalid `QSize` has sides of -1, which are raised to 0 here. The padding keeps the x in one
// place down the column: 64 by 128 gives "64  x 128".
QString resolutionOf(const QString& path) {
    const QSize size = pictureSize(path).expandedTo({0, 0});
    return QStringLiteral("%1x%2").arg(size.width(), -kResolutionDigits).arg(size.height(), kResolutionDigits);
}

/// Gives the number of commands in the state.
int checkState(QStringList& lines, const QString& place, const ObjectState& state) {
    int blocks = 0;
    DefinitionCursor cursor(state.definitions());
    const PropertyList& pairs = state.addedProperties();
    for (int index = 0; index < pairs.size(); ++index) {
        const Property& pair = pairs[index];
        const PropertyDef* def = cursor.next(pairs, index);
        const QString block = cursor.block() ? cursor.block()->id : QString();
        // A pair without a definition opens a command when it has the begin value and the id of
        // the block that the cursor is in. That is why `next()` has to run before `block()` is
        // read, for every pair and in list order.
        if (!def && pair.value == kBlockBegin && block == pair.id)
            ++blocks;
        else if (def && def->code == PropertyTypeCode::ObjId && pair.value.toInt() == kNoId &&
                 !meansItself(block, def->id, pair.value))
            lines << QStringLiteral("%1 state %2 %3 - There is no object id.").arg(place, state.getName(), pair.id);
    }
    return blocks;
}

// The findings come first, then one summary line with the id, the number of states and the number
// of commands. Three states with 2, 0 and 5 commands end in "3; 7". A machine without states gets
// its finding but no summary.
void checkMachine(QStringList& lines, const Screen& screen, const Scene& scene, const SceneObject& machine,
                  bool firstState) {
    const QString path = screen.getName() + "->" + scene.getName() + "->";
    const QString place = path + "machine " + machine.getName();
    if (machine.states().empty()) {
        lines << place + " - There are no states.";
        return;
    }
    int blocks = 0;
    for (const auto& state : machine.states()) {
        // The first state may be empty unless `firstState` asks for it too. It is known by its
        // place in the list, not by its name.
        if (state->addedProperties().isEmpty() && (firstState || state != machine.states().front()))
            lines << QStringLiteral("%1 state %2 - There are no properties.").arg(place, state->getName());
        blocks += checkState(lines, place, *state);
    }
    lines << path + machine.getName() +
                 QStringLiteral("; id = %1; %2; %3").arg(machine.id()).arg(machine.states().size()).arg(blocks);
}

// `kBytesPerPixel` is a qint64 and stands first, so the whole product is worked out in 64 bits.
// This is the size of the pixels, not of the file: 1920 by 1080 gives 8294400.
qint64 bytesOf(const ImageResourceInfo& image) {
    return kBytesPerPixel * image.cw * image.ch;
}

/// Writes the row of an image or an animation, and gives its size.
qint64 reportImage(QStringList& lines, const ResourceBase& base, int id) {
    qint64 bytes = 0;
    // These cells stay when the id is neither an image nor an animation. The row then still shows
    // the id, and adds 0 to the screen's total.
    QStringList cells{"?????????", "??????", QString::number(id), "??????????", "??????????"};
    if (const ImageResourceInfo* image = findRecord(base.images, id)) {
        bytes = bytesOf(*image);
        cells = QStringList{QString::number(bytes), "1", QString::number(id), image->name, image->fileName()};
    } else if (const AnimationResourceInfo* animation = findRecord(base.animations, id)) {
        // An animation weighs as much as all its frames together: ten frames of 100 by 50 make
        // 200000 bytes.
        for (const ImageResourceInfo& frame : animation->frames)
            bytes += bytesOf(frame);
        cells = QStringList{QString::number(bytes), QString::number(animation->frames.size()), QString::number(id),
                            animation->name, animation->dir + animation->name};
    }
    lines << tableRow(kImageColumns, cells);
    return bytes;
}

/// The indented lines that say who uses each resource on the screen.
QHash<int, QStringList> usersOn(const Screen& screen) {
    QHash<int, QStringList> users;
    const auto add = [&](const PropertyOwner& item) {
        const QString prefix = QString(kUsageIndent, ' ') + item.getName() + "->";
        // The predicate accepts every id, so one scan of an item finds the users of all its
        // resources.
        const auto usage = getUsageById(item, UsageKind::Resource, [](int) { return true; });
        for (auto used = usage.begin(); used != usage.end(); ++used) {
            for (const QString& line : used.value())
                users[used.key()] << prefix + line;
        }
    };
    for (const Scene* scene : screen.getScenes())
        add(*scene);
    add(screen);
    return users;
}

} // namespace

bool countObjects(AnalysisReport& report, const Layout& layout, const QList<SceneObject*>& roots, bool allTypes) {
    std::map<QString, int> counts;
    int longestName = 0;
    // Starting every known type at 0 is what lets `allTypes` list those without objects. A type
    // that is not known gets its entry when the first such object is counted.
    for (const ObjectTypeEntry& type : layout.context().sets().objectTypes()) {
        counts[type.name] = 0;
        longestName = std::max(longestName, type.name.size());
    }

    int total = 0;
    for (SceneObject* root : roots) {
        for (const SceneObject* object : objectsOf(*root)) {
            if (object->type() != kSceneType) {
                ++counts[object->type()];
                ++total;
            }
        }
        if (!report.step())
            return false;
    }

    // Written after the counting, so a cancelled count leaves nothing of this section, not even
    // the title.
    report.addTitle(" Number of objects ");
    report.lines << QStringLiteral("Max id = %1").arg(layout.context().document().nextId())
                 << QStringLiteral("Total number of objects = %1").arg(total);
    for (const auto& [type, count] : counts) {
        if (allTypes || count > 0)
            report.lines << type.rightJustified(longestName) + " = " + QString::number(count);
    }
    return true;
}

bool reportSharedImages(AnalysisReport& report, const Layout& layout, const ProjectResources& resources) {
    report.addTitle("Shared Resources Objects Info");
    report.lines << tableRow(kSharedColumns, {"FileName", "Id", "Count", "Resolution", "ScreenName"});

    // Turns the images of each screen round into the screens of each image. The rows can start
    // only when all screens are in, because the count stands in the first row.
    std::map<int, QStringList> screensOfImage;
    for (const Screen* screen : layout.getScreens()) {
        for (int id : resIdsOf(*screen, {.excludeChrImages = true}).images)
            screensOfImage[id] << screen->getName();
        if (!report.step())
            return false;
    }
    for (const auto& [id, screens] : screensOfImage) {
        const ImageResourceInfo* image = findRecord(resources.base.images, id);
        // An id without an image record, such as that of an animation, is passed over.
        if (!image || screens.size() < 2)
            continue;
        report.lines << tableRow(kSharedColumns,
                                 {image->src, QString::number(id), QString::number(screens.size()),
                                  resolutionOf(resources.filePath(image->fileName())), screens.first()});
        // The other screens follow in rows of their own: an image on three screens takes one full
        // row and two with just a name.
        for (const QString& screen : screens.mid(1))
            report.lines << tableRow(kSharedColumns, {"", "", "", "", screen});
        if (!report.step())
            return false;
    }
    return true;
}

bool checkMachines(AnalysisReport& report, const QList<Screen*>& screens, bool firstState) {
    report.addTitle(" Machines info ");
    for (const Screen* screen : screens) {
        for (Scene* scene : screen->getScenes()) {
            for (const SceneObject* object : objectsOf(*scene)) {
                if (object->type() == QLatin1String("machine"))
                    checkMachine(report.lines, *screen, *scene, *object, firstState);
            }
            if (!report.step())
                return false;
        }
    }
    return true;
}

bool reportScreenImages(AnalysisReport& report, const QList<Screen*>& screens, const ResourceBase& base) {
    report.addTitle(" Images sizes by screens ");
    report.lines << "Images sizes by screens:";
    // Spaced by hand to match `kTotalColumns`: two columns of nine, then the name. The totals are
    // gathered apart and written last, so a cancelled report lacks them.
    QStringList totals{" ", "Screens sizes:", "     size  size(Mb) name"};
    for (const Screen* screen : screens) {
        report.lines << '\n' + screen->getName() + ':'
                     << tableRow(kImageColumns, {"size", "frames", "id", "res_name", "file_name"});
        const QHash<int, QStringList> users = usersOn(*screen);
        qint64 total = 0;
        // An image that two screens use counts in full for both, so the totals do not add up to
        // the memory of the project.
        for (int id : resIdsOf(*screen).images) {
            total += reportImage(report.lines, base, id);
            report.lines << users.value(id);
        }
        report.lines << "---------" << tableRow(kTotalColumns, {QString::number(total)});
        totals << tableRow(kTotalColumns, {QString::number(total), megabytesText(total), screen->getName()});
        if (!report.step())
            return false;
    }
    report.lines << totals;
    return true;
}

// A megabyte is 1048576 bytes here, so 8294400 gives "7.91016". Trailing zeros are dropped:
// 3145728 gives "3".
QString megabytesText(qint64 bytes) {
    constexpr double kMegabyte = 1 << 20;
    return QString::number(static_cast<double>(bytes) / kMegabyte);
}

} // namespace tessarine::level
