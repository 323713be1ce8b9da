/*
 * Lets a test find the objects of a sample game by name and compare them with what is on the
 * screen. The constructor walks the layout once and keeps each object's parameters with its
 * absolute place; pictures are looked up later through the object's `res` in the image list.
 * `exportBuild` works on a temporary copy, so the sample itself stays unchanged. A name that is
 * not found fails the test but still gives an empty result, so the caller runs on.
 */
#include "tests/support/playing/ShippedSample.h"

#include "tests/support/files/TestFolders.h"

namespace tessarine::test {
namespace {

using viewer::GData;
using viewer::GDataPtr;

QPoint positionOf(const GData& element) {
    return {element.getInt("x"), element.getInt("y")};
}

} // namespace

ShippedSample::ShippedSample(const QString& name)
    : m_name(name), m_folder(fromPath(sourceFolder() / "samples") + '/' + name) {
    GData layout;
    EXPECT_TRUE(layout.load(toPath(m_folder + '/' + name + "_Tablet_Global_Free.xml")));
    for (const GDataPtr& scene : layout.getGroupAt("stages.stg"))
        collect(*scene, positionOf(*scene));
    EXPECT_TRUE(m_resources.load(toPath(m_folder + "/art/art.vova")));
}

// Positions are relative to the parent, so they add up on the way down. In a scene at (100, 50),
// an object at (20, 30) is placed at (120, 80), and its child at (5, -5) at (125, 75). Scale and
// rotation are not taken into account.
void ShippedSample::collect(const GData& parent, QPoint origin) {
    for (const GDataPtr& child : parent.findGroup("obj")) {
        const QPoint place = origin + positionOf(*child);
        // When a name occurs twice, the first object met keeps it, and a parent is met before its
        // children. The children of a duplicate are still collected.
        m_objects.try_emplace(child->getStr("nm"), Placed{child, place});
        collect(*child, place);
    }
}

QString ShippedSample::exportBuild(PlayedGame& game, const QByteArray& setting, const QByteArray& changed) const {
    const QtTemporaryFolder project;
    EXPECT_TRUE(copyFolder(toPath(m_folder), toPath(project / m_name)));
    if (!setting.isEmpty()) {
        const QString layout = project / (m_name + '/' + m_name + "_Tablet_Global_Free.xml");
        const QByteArray shipped = readFile(layout).valueOr({});
        // A setting that the layout lacks, or a layout that can't be read, fails the test here, so
        // a build without the change can't pass unnoticed. Every occurrence of the setting is
        // replaced.
        EXPECT_TRUE(shipped.contains(setting) && writeFile(layout, QByteArray(shipped).replace(setting, changed)));
    }
    // The size that the editor's export window begins with.
    return game.exportBuild(project / (m_name + '/' + m_name + ".ridova"), {"TextureSize", "1024"});
}

const ShippedSample::Placed& ShippedSample::find(const std::string& name) const {
    const auto found = m_objects.find(name);
    if (found != m_objects.end())
        return found->second;
    ADD_FAILURE() << m_name << " has no object " << name;
    // Static because a reference to it is returned; its empty parameters let `object` dereference
    // it.
    static const Placed kNone{std::make_shared<GData>(), {}};
    return kNone;
}

const GData& ShippedSample::object(const std::string& name) const {
    return *find(name).params;
}

QString ShippedSample::idOf(const std::string& name) const {
    return QString::number(object(name).getInt("id"));
}

QString ShippedSample::textIdOf(const QString& name) const {
    GData texts;
    EXPECT_TRUE(texts.load(toPath(m_folder + "/text.xml")));
    for (const GDataPtr& text : texts.getGroupAt("ts.t")) {
        if (text->getStr("n") == name.toStdString())
            return QString::number(text->getInt("iid"));
    }
    ADD_FAILURE() << m_name << " has no text " << name.toStdString();
    return {};
}

QPoint ShippedSample::placeOf(const std::string& name) const {
    return find(name).place;
}

ShippedSample::Picture ShippedSample::pictureOf(const std::string& name) const {
    for (const GDataPtr& image : m_resources.getGroupAt("images.img")) {
        if (image->getInt("id") != object(name).getInt("res", -1))
            continue;
        // No slash is put between `dir` and `src`, so a `dir` that isn't empty has to end with its
        // own.
        const std::string file = "/art/" + image->getStr("dir") + image->getStr("src");
        return {QImage(m_folder + QString::fromStdString(file)).convertToFormat(QImage::Format_ARGB32),
                {image->getInt("px"), image->getInt("py")}};
    }
    ADD_FAILURE() << name << " has no picture";
    return {};
}

// Tries every pixel and keeps the one with the smallest Manhattan distance to the pivot; on a tie,
// the first in row order stays. With the pivot at (5, 5), pixel (7, 4) gives the offset (2, -1)
// and the distance 3. For an object placed at (100, 100), that is the point (102, 99).
QPoint ShippedSample::spotOn(const std::string& name) const {
    constexpr int kOpaque = 250;
    const Picture picture = pictureOf(name);
    QPoint nearest(picture.image.width(), picture.image.height());
    for (int y = 0; y < picture.image.height(); ++y) {
        for (int x = 0; x < picture.image.width(); ++x) {
            const QPoint spot = QPoint(x, y) - picture.pivot;
            if (qAlpha(picture.image.pixel(x, y)) > kOpaque && spot.manhattanLength() < nearest.manhattanLength())
                nearest = spot;
        }
    }
    return placeOf(name) + nearest;
}

std::vector<std::string> ShippedSample::namesOf(const std::string& type) const {
    std::vector<std::string> names;
    for (const auto& [name, placed] : m_objects) {
        if (placed.params->getStr("type") == type)
            names.push_back(name);
    }
    return names;
}

QColor ShippedSample::colourOf(const std::string& name, QPoint from) const {
    const Picture picture = pictureOf(name);
    EXPECT_TRUE(picture.image.valid(picture.pivot + from)) << name;
    return picture.image.pixelColor(picture.pivot + from);
}

// The same offset is used in the picture and on the screen, which fits an object drawn unscaled
// and unrotated. Choose an opaque spot, as a translucent one shows the background too.
bool ShippedSample::isShown(const QImage& picture, const std::string& name, QPoint from) const {
    const QPoint place = placeOf(name) + from;
    return picture.valid(place) && PlayedGame::isNear(picture.pixelColor(place), colourOf(name, from));
}

} // namespace tessarine::test
