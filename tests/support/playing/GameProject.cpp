/*
 * Collects pictures, sounds, texts, scenes and settings for a made-up game and writes them out as
 * a project. The calls that add something just store it, partly as finished XML, and `write` turns
 * the store into files. Numbers tie these files together: a file number joins a resource to its
 * entry in the file list, and the position of an added screen gives the ids of its scene, its
 * overlay and the screen itself. At least one picture must be added before `write`.
 */
#include "tests/support/playing/GameProject.h"

#include "common/formats/masks/PictureMask.h"
#include "tests/support/files/TestFolders.h"

#include <QBuffer>
#include <QPainter>

namespace tessarine::test {
namespace {

// The overlay of screen n has the id 9700 + n, which stays below the global ids up to n = 200.
// `kNextId` lies above them all and is written as the project's `uid`.
constexpr int kFirstOverlayId = 9700;
constexpr int kGlobalScreenId = 9901;
constexpr int kGlobalSceneId = 9902;
constexpr int kNextId = 10'000;
constexpr char kDeclaration[] = "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n";

// A new QImage has undefined pixels, so it is filled first; what the shape leaves free, such as
// the corners around a disc, stays transparent. `shape` points to the QPainter method that draws,
// `drawRect` or `drawEllipse`.
QImage labelled(QSize size, const QColor& colour, const QString& label, void (QPainter::*shape)(const QRect&)) {
    QImage picture(size, QImage::Format_ARGB32);
    picture.fill(Qt::transparent);
    QPainter painter(&picture);
    painter.setPen(Qt::NoPen);
    painter.setBrush(colour);
    (painter.*shape)(picture.rect());
    if (!label.isEmpty()) {
        // Keeps the label readable: a lightness of 128 or more gets black text, anything darker
        // gets white.
        painter.setPen(colour.lightness() > 127 ? Qt::black : Qt::white);
        painter.drawText(picture.rect(), Qt::AlignCenter, label);
    }
    return picture;
}

// The buffer need not be opened here, as Qt's image writer opens a closed device for writing.
QByteArray png(const QImage& picture) {
    QBuffer buffer;
    picture.save(&buffer, "PNG");
    return buffer.data();
}

QString list(const QString& tag, const QString& content) {
    return '<' + tag + '>' + content + "</" + tag + ">\n";
}

QString joined(const QList<int>& numbers) {
    QStringList texts;
    for (const int number : numbers)
        texts << QString::number(number);
    return texts.join(',');
}

QString frameAttributes(const QString& name, QSize size, QPoint pivot, int fileId) {
    return QString(
               R"(nm="%1" dir="" src="%1.png" px="%2" py="%3" cx="0" cy="0" cw="%4" ch="%5" tx="0" ty="0" fid="%6")")
        .arg(name)
        .arg(pivot.x())
        .arg(pivot.y())
        .arg(size.width())
        .arg(size.height())
        .arg(fileId);
}

// `attributes` replace the whole default place, so they must bring position, size and pivot
// themselves. The objects are joined on after `arg`, which would otherwise replace a "%1" inside
// them.
QString scene(int id, const QString& attributes, const QString& objects) {
    // A scene's pivot is its centre, so one of twice the window's size covers the window from its corner.
    const QString place = R"(x="0" y="0" w="1600" h="1200" px="800" py="600")";
    return QString(R"(<stg id="%1" nm="scene%1" )").arg(id) + (attributes.isEmpty() ? place : attributes) + '>' +
           objects + "</stg>\n";
}

QString screen(int id, const QList<int>& sceneIds, bool isGlobal) {
    QString scenes;
    for (const int sceneId : sceneIds)
        scenes += QString(R"(<stg id="%1"/>)").arg(sceneId);
    return QString(R"(<scr id="%1" nm="screen%1" w="800" h="600" gl="%2" c="ff202838">%3</scr>)")
        .arg(id)
        .arg(int{isGlobal})
        .arg(scenes);
}

} // namespace

// One frame makes an image, several make an animation. `frames` must not be empty even when a
// pivot is given, because the default is worked out in any case. That default is the middle,
// rounded down: 25 x 10 gives 12, 5.
void GameProject::addFrames(int id, const QList<QImage>& frames, std::optional<QPoint> pivot) {
    m_pictures[id] = {frames, pivot.value_or(QPoint(frames.first().width() / 2, frames.first().height() / 2))};
}

void GameProject::addSound(int id) {
    m_sounds << id;
}

// Empty lists leave out `rid` and `tps`; the images 4 and 7 give `rid="4,7"`. Parts are numbered
// from 0 and escaped, since a quote or an ampersand would break the attribute they stand in. A
// second text with the same id replaces the first.
void GameProject::addText(int id, const QStringList& parts, const QList<int>& images, const QList<int>& types) {
    QString row = QString(R"(<t n="text%1" d="text.xml/" iid="%1")").arg(id);
    if (!images.isEmpty())
        row += QString(R"( rid="%1")").arg(joined(images));
    if (!types.isEmpty())
        row += QString(R"( tps="%1")").arg(joined(types));
    row += R"(><l n="en">)";
    for (int part = 0; part < parts.size(); ++part)
        row += QString(R"(<c n="%1" v="%2"/>)").arg(part).arg(parts[part].toHtmlEscaped());
    m_texts[id] = row + "</l></t>\n";
}

// The id follows from the number of scenes so far. `writeLayout` counts the same way, so the order
// of the calls fixes which ids belong together.
void GameProject::addScreen(const QString& objects, const QString& sceneAttributes) {
    m_scenes << scene(kFirstSceneId + m_scenes.size(), sceneAttributes, objects);
}

void GameProject::configure(const QString& section, const QString& key, const QString& value) {
    m_configuration[section][key] = value;
}

void GameProject::write() const {
    QString configuration;
    for (auto section = m_configuration.begin(); section != m_configuration.end(); ++section) {
        configuration += '[' + section.key() + "]\n";
        for (auto line = section->begin(); line != section->end(); ++line)
            configuration += line.key() + '=' + *line + '\n';
    }
    addFile("app.icf", configuration.toUtf8());
    addFile("viewer.xml", *readFile(fromPath(sourceFolder() / "samples/gallery/viewer.xml")));
    writeResources();
    writeTexts();
    writeLayout();
}

// `fileId` runs on through frames, masks, sounds and fonts, so no two of these files share a
// number. It is raised where a file is first listed and then read again for the entries that refer
// to it.
void GameProject::writeResources() const {
    const QString sample = fromPath(sourceFolder() / "samples/Fireflies");
    QString images, animations, atlases, masks, sounds, soundFiles, fonts, fontFiles;
    int fileId = 0;
    const auto addFrame = [&](const QString& name, const QString& folder, const QImage& frame, QPoint pivot) {
        addFile("art/" + folder + name + ".png", png(frame));
        atlases += QString(R"(<atl dir="%1" nm="%2.png" fid="%3"/>)").arg(folder, name).arg(++fileId);
        return frameAttributes(name, frame.size(), pivot, fileId);
    };
    for (auto picture = m_pictures.begin(); picture != m_pictures.end(); ++picture) {
        const QString name = QString("picture%1").arg(picture.key());
        const auto& [frames, pivot] = *picture;
        if (frames.size() == 1) {
            QString attributes = addFrame(name, {}, frames[0], pivot);
            // The mask is a file of its own with the next number: if the picture has 1, the mask
            // gets 2, and `hid` is 2 as well. Masks are looked up in this branch alone, so an
            // animation gets none.
            if (m_masked.contains(picture.key())) {
                addFile("art/" + name + ".msk", QByteArray::fromStdString(hitMaskOf(frames[0]).bytes()));
                masks +=
                    QString(R"(<msk dir="" nm="%1.msk" id="%2" fid="%3"/>)").arg(name).arg(picture.key()).arg(++fileId);
                attributes += QString(R"( hasmask="1" hid="%1")").arg(fileId);
            }
            images += QString("<img id=\"%1\" %2/>\n").arg(picture.key()).arg(attributes);
            continue;
        }
        QString content;
        QList<int> order;
        for (const QImage& frame : frames) {
            // Until the next line appends to `order`, its size is the number of this frame. Three
            // frames of picture 7 become `picture7_0` to `picture7_2`, with the order "0,1,2".
            content += "<img " + addFrame(name + '_' + QString::number(order.size()), name + '/', frame, pivot) + "/>";
            order << order.size();
        }
        animations += QString(R"(<animation nm="%1" id="%2" dir="" frames_order="%3" loop="1" fps="10" )")
                          .arg(name, QString::number(picture.key()), joined(order)) +
                      QString(R"(offpx="%1" offpy="%2" sw="%3" sh="%4">)")
                          .arg(pivot.x())
                          .arg(pivot.y())
                          .arg(frames[0].width())
                          .arg(frames[0].height()) +
                      content + "</animation>\n";
    }
    for (const int id : m_sounds) {
        addFile(QString("art/sound%1.ogg").arg(id), *readFile(sample + "/art/sounds/press.ogg"));
        // Raises the file number, which the next line reuses, so the two lines must keep their
        // order.
        sounds += QString(R"(<snd nm="sound%1" id="%1" dir="" src="sound%1.ogg" fid="%2"/>)").arg(id).arg(++fileId);
        soundFiles += QString(R"(<snd dir="" nm="sound%1.ogg" id="%1" fid="%2"/>)").arg(id).arg(fileId);
    }
    // Font ids go on from the highest id in use: with pictures up to 40 and sounds up to 52, the
    // fonts get 53 and 54. `lastKey` needs at least one picture in the map.
    int lastId = std::max(m_pictures.lastKey(), m_sounds.isEmpty() ? 0 : std::ranges::max(m_sounds));
    // LevelComposer asks to import fonts into a project that lacks these two.
    for (const QString name : {"main", "bold"}) {
        addFile("art/" + name + ".ttf", *readFile(sample + "/art/fonts/" + name + ".ttf"));
        // Made once and used in both entries below, so that the font and its file agree in id and
        // file number.
        const QString ids = QString(R"(dir="" id="%1" fid="%2")").arg(++lastId).arg(++fileId);
        fonts += QString(R"(<fnt nm="%1" src="%1.ttf" fntid="%2" %3/>)").arg(name, name == "main" ? "0" : "1", ids);
        fontFiles += QString(R"(<fnt nm="%1.ttf" %2/>)").arg(name, ids);
    }
    const QString files =
        list("atlases", atlases) + list("hitmasks", masks) + list("sounds", soundFiles) + list("fonts", fontFiles);
    // `max_int_id` is the last id given out, that of the second font, while `max_int_fid` is one
    // above the last file number.
    addFile("art/art.vova",
            (kDeclaration + QString(R"(<resources max_int_id="%1" max_int_fid="%2">)").arg(lastId).arg(fileId + 1) +
             list("images", images) + list("animations", animations) + list("sounds", sounds) + list("fonts", fonts) +
             list("files", files) + "</resources>")
                .toUtf8());
    addFile("project.resproj", *readFile(sample + "/project.resproj"));
}

void GameProject::writeTexts() const {
    // One above the highest text id, whatever the gaps: the ids 3 and 8 give 9.
    const int rows = m_texts.isEmpty() ? 1 : m_texts.lastKey() + 1;
    // `arg` fills in the opening piece alone; the texts are joined on afterwards, so a "%1" in one
    // of them stays as it is.
    addFile("text.xml", (kDeclaration + QString(R"(<p rfile="" iid="%1">)").arg(rows) +
                         R"(<ls><l n="en" e="1"/></ls><ds rfile=""><d n="text.xml"/></ds><ts>)" +
                         QStringList(m_texts.values()).join("") + R"(</ts><cts ntId="0"/></p>)")
                            .toUtf8());
}

// The position in `m_scenes` links everything: screen n shows scene n and, if there is one, the
// overlay with that index, listed second. For n = 2 the overlay is scene 9702.
void GameProject::writeLayout() const {
    QString screens, listed, overlays;
    for (int index = 0; index < m_scenes.size(); ++index) {
        QList<int> sceneIds{kFirstSceneId + index};
        if (m_overlays.contains(index)) {
            sceneIds << kFirstOverlayId + index;
            overlays += scene(sceneIds.last(), {}, m_overlays[index]);
        }
        screens += screen(kFirstScreenId + index, sceneIds, false);
        listed += QString(R"(<scr id="%1"/>)").arg(kFirstScreenId + index);
    }
    // Goes into the global scene, under the id that the machines from `tally` address.
    const QString options = QString(R"(<obj id="%1" type="options" nm="options"/>)").arg(kOptionsId);
    addFile("Game_Tablet_Global_Free.xml",
            (kDeclaration + ("<layout><stages>" + m_scenes.join("") + overlays) +
             scene(kGlobalSceneId, {}, options + m_globalObjects) + "</stages><screens>" + screens +
             screen(kGlobalScreenId, {kGlobalSceneId}, true) + "</screens></layout>")
                .toUtf8());

    // The added screens come first in the folder list, in the order of their calls, and the global
    // screen after them.
    const QString project = kDeclaration + QString(R"(<project>
        <settings uid="%1" type="0" lay="0" setsVer="161" editorVer="161">
            <resource base_name="art" path="art" rp="1"/><string_resource base_name="text" path="" rp="1"/>
        </settings>
        <layouts><layout id="1" ltid="1" mtid="1" dtid="1" w="800" h="600" nm="Tablet_Global_Free"
            file="Game_Tablet_Global_Free.xml"/></layouts>
        <folders>%2<scr id="%3"/></folders></project>)")
                                               .arg(kNextId)
                                               .arg(listed)
                                               .arg(kGlobalScreenId);
    for (const char* name : {"Game.ridova", "project.ridova"})
        addFile(name, project.toUtf8());
}

// A machine whose state `count` adds 1 to the parameter `option` of the options object and then
// gives that object the state `save`. The addition is listed before the save so that the new value
// is there to be saved.
QString GameProject::tally(int id, const QString& option) {
    return QString(R"(<obj id="%1" type="machine" nm="%2" passClk="1"><st id="idle"/><st id="count">
        <set obj="%3" par="%2" op="+" val="1"/><set obj="%3" st="save"/></st></obj>)")
        .arg(id)
        .arg(option)
        .arg(kOptionsId);
}

QImage GameProject::box(QSize size, const QColor& colour, const QString& label) {
    return labelled(size, colour, label, &QPainter::drawRect);
}

QImage GameProject::disc(int diameter, const QColor& colour, const QString& label) {
    return labelled({diameter, diameter}, colour, label, &QPainter::drawEllipse);
}

} // namespace tessarine::test
