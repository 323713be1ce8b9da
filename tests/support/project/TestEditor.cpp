/*
 * Builds projects for tests in a folder of their own. The constructor loads settings and object
 * types, and createProject() has to follow before anything is added, since the other methods work
 * on the open project. Screens, folders, scenes and objects go straight into the document.
 * Pictures and texts are instead written into the project's XML files, after which the resource
 * bases are loaded again, so that the next free id moves on. generate() combines these steps to
 * fill a project of a wanted size.
 */
#include "tests/support/project/TestEditor.h"

#include "common/formats/xml/XmlText.h"
#include "project/model/items/ObjectState.h"

#include <QImage>

namespace tessarine::test {

using namespace level;

namespace {

constexpr int kGeneratedImages = 20;
// One object directly in the scene and the nine inside it.
constexpr int kGroupSize = 10;
/// Beyond those of the other pictures, whose files have their ids.
constexpr int kSystemImageFileId = 1000;

// A small set of types, so that a test need not depend on the shipped ones. The types that
// generate() wants, image, button and machine, are among them.
QByteArray sampleTypes() {
    const QString place = R"(<property type="string" id="nm"/><property type="group" name="Place">
        <property type="float" id="x" value="0"/><property type="float" id="y" value="0"/>
        <property type="float" id="z" value="0"/><property type="float" id="w" value="0"/>
        <property type="float" id="h" value="0"/><property type="float" id="ang" value="0"/>
        <property type="float" id="sx" value="1"/><property type="float" id="sy" value="1"/>
        <property type="float" id="al" value="1"/></property>)";
    // An object has all the properties of a stage and three more.
    const QString object = place + R"(<property type="bool" id="sync" value="1"/><property type="resid" id="res"/>
        <property type="resid" id="curs" mode="-1"/>)";
    // One call of arg() puts in both texts, so a % within either of them would be left alone.
    return QString(R"(<types>
        <layouts><layout name="layout"><property type="string" id="nm"/></layout></layouts>
        <folders><fld name="fld"><property type="string" id="nm"/></fld></folders>
        <screens><scr name="scr"><property type="string" id="nm"/><property type="float" id="w"/>
            <property type="float" id="h"/><property type="int" id="gl" value="0"/>
            <property type="int" id="packId" value="0"/><property type="resid" id="curs" mode="-1"/></scr></screens>
        <stages><stg name="stg">%1</stg></stages>
        <objects>
        <image name="image">%2</image>
        <options name="options" single="1">%2</options>
        <text name="text">%2<property type="string" id="txt" value="text"/><property type="fontid" id="fn"/></text>
        <button name="button">%2<property type="scrid" id="scr"/>
            <property type="add" id="nst"><property type="objid" id="obj" dis="0"/>
                <property type="statename" id="st" dis="0"/></property>
            <property type="add" id="seen"><property type="objid" id="obj" rel="*" dis="0"/></property></button>
        <machine name="machine">%2<property type="sm_editor" id="states"><property type="string" id="id"/>
            <property type="add" id="move"><property type="float" id="tx" value="0" dis="0"/>
                <property type="float" id="ty"/></property>
            <property type="add" id="wait"><property type="int" id="tm" value="100" dis="0"/></property>
            <property type="add" id="set"><property type="objid" id="obj" dis="0"/><property type="objparam" id="par"/>
                <property type="string" id="val"/></property>
            </property></machine>
        <isomap name="isomap">%2<property type="isomap_editor" id="isomap_setup">
            <property type="add" id="node" name="node"><property type="string" id="nm"/>
                <property type="float" id="x" value="0"/></property></property></isomap>
        <levels name="levels">%2<property type="hidcfg" id="configFile"/><property type="file" id="data"/>
            <property type="script" id="script"/><property type="strid" id="txtID"/>
            <property type="config" id="rules"/></levels>
        <effect name="effect">%2<property type="effect_editor" id="effect_setup">
            <property type="add" id="emitter" name="emitter"><property type="int" id="count" value="0"/>
                <property type="string" id="note"/><property type="add" id="particle" name="particle">
                <property type="resid" id="res"/></property></property></property></effect>
        <stat name="stat">%2<property type="events_editor" id="events_editor">
            <property type="add" id="event" name="event"><property type="string" id="name"/>
                <property type="objid" id="obj"/></property></property></stat>
        </objects></types>)")
        .arg(place, object)
        .toUtf8();
}

template <typename Change>
void editXmlFile(const QString& path, Change change) {
    // ASSERT leaves just this function, which is why it returns nothing. The failure is recorded,
    // and the caller goes on.
    const auto root = readXmlFile(path);
    ASSERT_TRUE(root) << root.reason();
    change(**root);
    ASSERT_TRUE(writeFile(path, toXml(**root), Durability::Derived));
}

} // namespace

TestEditor::TestEditor(Types types, const QString& userName) {
    EXPECT_TRUE(settings.load(prompts));
    // These values are set after loading, so that stored settings cannot replace them.
    settings.user = UserManager(userName, "1");
    settings.editor.projectOptionsDir = folder.path();
    settings.editor.bakSaveMode = BackupMode::ChosenFolder;
    settings.editor.bakSaveDir = folder / "backups";
    settings.editor.workMode = WorkMode::SingleUser;
    EXPECT_TRUE(types == Types::Shipped ? sets.loadSets(prompts) : sets.loadTypes(*parseXml(sampleTypes()), prompts))
        << prompts.texts().join('\n');
}

QString TestEditor::createProject(const QString& name, SaveMode mode, int layouts) {
    // The mode is set before the project is made and stays in force afterwards, when addFolder()
    // asks for it.
    settings.editor.workMode = mode == SaveMode::Split ? WorkMode::MultiUser : WorkMode::SingleUser;
    NewProject project{.parentFolder = folder.path(), .name = name, .baseName = "res"};
    // Ids count from 1, so the first layout is L1. With 0 layouts, the list stays empty.
    for (int id = 1; id <= layouts; ++id)
        project.layouts.push_back({{id, QString("L%1").arg(id), 1024, 768}, {1, "Global"}, {1, "Free"}});
    EXPECT_TRUE(storage.createProject(project)) << prompts.texts().join('\n');
    return storage.getProjectFilePath();
}

// The layout owns the screen, while the folder tree is told its id. Without the second step, the
// screen would have no place in the tree.
Screen& TestEditor::addScreen(const QString& name, ProjectFolder* parent) {
    Screen& screen = layout().addScreen(std::make_unique<Screen>(layout(), document.context().createID(), name));
    document.folderTree().insertScreen(screen.id(), parent);
    screen.setProjectModified();
    return screen;
}

ProjectFolder& TestEditor::addFolder(const QString& name) {
    // Folders get an id of their own in multi-user mode; otherwise they have kNoId.
    const int id = settings.editor.isMultiUser() ? document.context().createID() : kNoId;
    return document.folderTree().insertFolder(std::make_unique<ProjectFolder>(document.context(), id, name));
}

Scene& TestEditor::addScene(Screen& screen, const QString& name) {
    Scene& scene = screen.addScene(std::make_unique<Scene>(document.context(), document.context().createID(), name));
    // The scene takes the screen's size and is placed at its middle: x 512 and y 384 on a screen
    // of 1024 by 768.
    scene.setW(screen.getWidth());
    scene.setH(screen.getHeight());
    scene.setX(screen.getWidth() / 2);
    scene.setY(screen.getHeight() / 2);
    return scene;
}

SceneObject& TestEditor::addObject(SceneObject& parent, const QString& type, const QString& name,
                                   const PropertyList& values) {
    auto object = std::make_unique<SceneObject>(document.context(), document.context().createID(), type, name);
    for (const Property& pair : values)
        object->setPropertyValueSilently(pair.id, pair.value);
    // This comes after the values, since the resource may be among them, and before the object
    // joins its parent.
    object->updateInAccordanceWithResource(false);
    return parent.addChild(std::move(object));
}

int TestEditor::addImage(const QString& name, QSize size, const QColor& colour) {
    // storeImage() records this id as the highest and loads the base again, so calls in a row give
    // different ids: after 7 come 8 and 9.
    const int id = storage.resources().base.maxIntId + 1;
    storeImage(id, name, size, colour);
    return id;
}

void TestEditor::addSystemImage() {
    // Id 0 cannot clash with addImage(), which counts on from the highest id.
    storeImage(0, "systemImg", {4, 4}, Qt::white);
}

void TestEditor::storeImage(int id, const QString& name, QSize size, const QColor& colour) {
    ProjectResources& resources = storage.resources();
    ImageResourceInfo image;
    image.name = name;
    image.src = name + ".png";
    image.use = 1;
    image.cw = size.width();
    image.ch = size.height();
    // The middle of the picture, rounded down: 16 for a width of 33.
    image.px = size.width() / 2;
    image.py = size.height() / 2;
    QImage picture(size, QImage::Format_ARGB32);
    picture.fill(colour);
    EXPECT_TRUE(picture.save(resources.filePath(image.fileName())));

    // The system image's id of 0 leaves the highest id as it was.
    const int highestId = std::max(id, resources.base.maxIntId);
    // Picture 5 has file 5, and the system image has file 1000. The next free file id written
    // below is then 1001 and does not sink again: for picture 6, it is the greater of 7 and 1001.
    const int fileId = id > 0 ? id : kSystemImageFileId;
    editXmlFile(resources.resourceBaseFile(), [&](XmlElement& root) {
        root.setAttribute("max_int_id", highestId);
        image.writeXml(root.ensureChild("images"), id, fileId);
        XmlElement& file = root.ensureChild("files").ensureChild("atlases").append("atl");
        file.setAttribute("fid", fileId);
        file.setAttribute("dir", image.dir);
        file.setAttribute("nm", image.src);
        root.setAttribute("max_int_fid", std::max(fileId + 1, root.intAttribute("max_int_fid")));
    });
    // The file was changed behind the back of the loaded base, which has to read it again to know
    // the picture.
    EXPECT_TRUE(resources.loadResourceBase(prompts, ProjectResources::Reload::Always));
}

int TestEditor::addText(const QString& text) {
    ProjectResources& resources = storage.resources();
    const int id = resources.texts.nextId;
    editXmlFile(resources.textBaseFile(), [&](XmlElement& root) {
        // On the root, iid is the next free id; on a record, it is the record's own. With 4 free,
        // the record gets 4 and the name text4, and the root gets 5.
        root.setAttribute("iid", id + 1);
        XmlElement& record = root.ensureChild("ts").append("t");
        record.setAttribute("n", QString("text%1").arg(id));
        record.setAttribute("d", "Untitled/");
        record.setAttribute("iid", id);
        // The text exists in English alone, in a single field numbered 0.
        XmlElement& english = record.append("l");
        english.setAttribute("n", "en");
        XmlElement& field = english.append("c");
        field.setAttribute("n", 0);
        field.setAttribute("v", text);
    });
    EXPECT_TRUE(resources.loadTextBase(prompts));
    return id;
}

// If there are scenes, there has to be at least one screen, as the scenes are dealt out by
// remainder. The result follows from the size and the loaded types alone, with nothing random in
// it.
void TestEditor::generate(ProjectSize size) {
    QList<int> images;
    // The widths run from 32 to 51 and the hues from 0 to 323, below the limit of 359, so no two
    // pictures are alike.
    for (int i = 0; i < kGeneratedImages; ++i)
        images << addImage(QString("picture%1").arg(i), QSize(32 + i, 32), QColor::fromHsv(17 * i, 200, 230));
    QList<Screen*> screens;
    for (int i = 0; i < size.screens; ++i)
        screens << &addScreen(QString("screen%1").arg(i));

    for (int sceneNumber = 0; sceneNumber < size.scenes; ++sceneNumber) {
        // Scenes go round the screens: with two screens, scene 4 is on screen 0.
        Scene& scene = addScene(*screens[sceneNumber % size.screens], QString("scene%1").arg(sceneNumber));
        SceneObject* group = &scene;
        // The division rounds down, so 100 objects in 3 scenes make 33 in each and 99 in all.
        for (int i = 0; i < size.objects / size.scenes; ++i) {
            // Place 0 starts a new group in the scene, 1 is a button, 2 a machine, and 3 to 9 are
            // images.
            const int place = i % kGroupSize;
            const QString wanted = place == 1 ? "button" : place == 2 ? "machine" : "image";
            // Objects within a group get a tenth of the distance, which keeps them near it: object
            // 20 is at 740, 360 and its child 21 at 77, 41. The button's target is the screen
            // after the scene's own, which is the same one if there is no other.
            const PropertyList values{{"x", QString::number(i * 37 % 900 / (place == 0 ? 1 : kGroupSize))},
                                      {"y", QString::number(i * 53 % 700 / (place == 0 ? 1 : kGroupSize))},
                                      {"res", QString::number(images[i % kGeneratedImages])},
                                      {"scr", QString::number(screens[(sceneNumber + 1) % size.screens]->id())}};
            // A type that the loaded set does not know is replaced by an image, so the number of
            // objects stays the same.
            SceneObject& object =
                addObject(place == 0 ? scene : *group, sets.getObjectTypeInfo(wanted) ? wanted : "image",
                          QString("object%1").arg(i), values);
            if (place == 0)
                group = &object;
            // Asks the object, not the wanted type, since a machine may have become an image.
            if (object.type() == "machine") {
                ObjectState& state = object.addState();
                // The inner call runs first: the wait is added, and its result is handed to the
                // call that adds the move.
                state.addProperty("move", state.addProperty("wait"));
            }
        }
    }
}

} // namespace tessarine::test
