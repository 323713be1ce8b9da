/*
 * Builds a small project for panel tests, with two real pictures on disk, and sends Qt events to
 * the widgets under test. The constructor loads the object types, fills the resource bases, makes
 * a screen with a scene, and at the end wipes the traces of this setup. The free functions work
 * without the rig: they deliver drags and mouse events straight to a widget, or trigger an action
 * found by its name.
 */
#include "tests/support/panels/PanelRig.h"

#include "common/formats/xml/XmlText.h"

#include <QAction>
#include <QApplication>
#include <QDropEvent>
#include <QMimeData>

namespace tessarine::test {

using namespace level;

namespace {

// Stands in for each COMMON in `kTypes`, so a change here reaches the scene type and all the
// object types there.
const QString kCommon = R"(<property type="string" id="nm" name="Name" regexp="^([A-Za-z0-9_-+]+)$"/>
    <property type="group" name="Placement">
        <property type="float" id="x" value="0" selection="m"/><property type="float" id="y" value="0" selection="m"/>
        <property type="float" id="z" value="0"/><property type="float" id="w" value="0"/>
        <property type="float" id="h" value="0"/><property type="float" id="ang" value="0"/>
        <property type="float" id="sx" value="1"/><property type="float" id="sy" value="1"/>
        <property type="float" id="al" value="1" min="0" max="1" accuracy="2"/></property>)";

// `every` gathers many kinds of property in one object, while `machine`, `pet` and `isomap` each
// have an editor property with nested "add" groups. COMMON is a mark that has to be replaced
// before the text is parsed, or the types would lack the shared properties.
const QString kTypes = R"(<types>
    <layouts><layout><property type="string" id="nm"/></layout></layouts>
    <folders><fld><property type="string" id="nm"/></fld></folders>
    <screens><scr><property type="string" id="nm"/><property type="float" id="w"/><property type="float" id="h"/>
        <property type="enum" id="gl"/></scr></screens>
    <stages><stg>COMMON</stg></stages>
    <objects>
        <image name="image" group="Basic">COMMON<property type="resid" id="res"/>
            <property type="enum" id="tile" value="0"/><property type="float" id="fsx" value="0"/></image>
        <text name="text" group="Basic">COMMON<property type="strid" id="txtID"/></text>
        <object3d name="object3d" group="Basic">COMMON<property type="resid" id="curs" mode="-1"/>
            <property type="resid" id="mdl" mode="-1"/></object3d>
        <options name="options" single="1">COMMON</options>
        <every name="every">COMMON<property type="int" id="count" value="1" min="0" max="9"/>
            <property type="bool" id="on" value="0"/><property type="enum" id="kind" value="2" regexp="low=2,high=7"/>
            <property type="color" id="rgb" value="FF0000"/><property type="colora" id="argb" value="8000FF00"/>
            <property type="checkbox" id="box" value="off" c_true="on" c_false="off"/>
            <property type="resid" id="res" selection="m"/><property type="resids" id="imgs"/><property type="sndid" id="snd"/>
            <property type="strduplicateids" id="txts"/><property type="scrid" id="scr"/>
            <property type="objid" id="obj"/><property type="objid" id="seen" rel="*"/>
            <property type="hidcfg" id="cfg"/><property type="file" id="file"/>
           <property type="spline_editor" id="way"/>
            <property type="add" id="nst" name="On press" label="Add"><property type="objid" id="obj" dis="0"/>
                <property type="statename" id="st" dis="0"/><property type="int" id="delay" value="5"/></property></every>
        <machine name="machine">COMMON<property type="sm_editor" id="states"><property type="string" id="id"/>
            <property type="add" id="click" name="click"><property type="statename" id="go" dis="0"/></property>
            <property type="add" id="set" name="set"><property type="objid" id="obj" dis="0"/>
                <property type="statename" id="st" dis="0"/><property type="statename" id="go"/></property>
            <property type="add" id="spline" name="spline"><property type="spline_editor" id="key" dis="0"/></property>
            <property type="add" id="switch" name="switch"><property type="string" id="cases" dis="0"/></property>
            </property></machine>
        <pet name="pet">COMMON<property type="pet_editor" id="pet_setup"><property type="add" id="A">
            <property type="int" id="p" value="0"/><property type="int" id="q" value="0" colname="other"/>
            <property type="add" id="B"><property type="string" id="r"/></property></property></property></pet>
        <isomap name="isomap">COMMON<property type="isomap_editor" id="isomap_setup"><property type="add" id="edge">
            <property type="int" id="weight" value="3" min="1"/></property></property></isomap>
    </objects></types>)";

// The record and the file must agree: both are 100 x 50, and the file lies directly in `folder`
// under the name in `src`.
ImageResourceInfo saveImage(const QString& folder, const QString& name, const QColor& color) {
    ImageResourceInfo record;
    record.name = name;
    record.src = name + ".png";
    record.cw = 100;
    record.ch = 50;
    record.px = 50;
    record.py = 25;
    QImage image(record.cw, record.ch, QImage::Format_ARGB32);
    image.fill(color);
    EXPECT_TRUE(image.save(folder + '/' + record.src));
    return record;
}

} // namespace

PanelRig::PanelRig() {
    document.unloadProject();
    EXPECT_TRUE(sets.loadTypes(*parseXml(QString(kTypes).replace("COMMON", kCommon).toUtf8()), prompts));
    options.readEditorOptions();
    options.drawGrid = options.moveScene = false;

    bases.resourceLocation = {folder.path(), "res"};
    bases.textLocation = {folder.path(), "text"};
    bases.base.images = {{5, saveImage(folder.path(), "red", Qt::red)},
                         {6, saveImage(folder.path(), "blue", Qt::blue)}};
    // The animation copies the record of image 6, so the images have to be filled first. Its order
    // "0" names this single frame.
    bases.base.animations[7].frames = {bases.base.images[6]};
    bases.base.animations[7].framesOrder = "0";
    bases.base.sounds[8].name = "ding";
    bases.texts.texts[9].name = "hello";
    context.setResources(&bases);

    layout = &addLayout("L");
    screen = &addScreen(1);
    scene = &addScene(*screen, 2);
    for (const Property& pair : PropertyList{{"x", "0"}, {"y", "0"}, {"w", "400"}, {"h", "300"}})
        scene->setPropertyValueSilently(pair.id, pair.value);
    scene->setPivotX(0);
    scene->setPivotY(0);
    document.setCurrentScreen(screen);
    document.setCurrentScene(scene);
    // Sets the document's next id to 100, clear of screen 1 and scene 2.
    document.setNextId(100);
    // These two come last, because the steps above may mark the document as changed or record
    // edits. A test thus starts with an unmodified document and an empty history.
    document.resetModified();
    history.edits.clear();
}

// Takes back the newest edit. The edit is removed after its `undo` has run, since popping destroys
// it. The history must not be empty, as `back` would then have no element to give.
void PanelRig::undo() {
    history.edits.back().undo();
    history.edits.pop_back();
}

SceneObject& PanelRig::addImage(SceneObject& parent, int id, int x, int y, int imageId) {
    SceneObject& object = addObject(
        parent, id, "image", {{"x", QString::number(x)}, {"y", QString::number(y)}, {"res", QString::number(imageId)}});
    object.updateInAccordanceWithResource(false);
    return object;
}

bool dropOn(QWidget& widget, QPoint position, const QMimeData& data) {
    QDragEnterEvent enter(position, Qt::CopyAction, &data, Qt::LeftButton, {});
    QApplication::sendEvent(&widget, &enter);
    // As in a real drag, a widget that refuses the enter event does not get the drop.
    if (!enter.isAccepted())
        return false;
    QDropEvent drop(position, Qt::CopyAction, &data, Qt::LeftButton, {});
    QApplication::sendEvent(&widget, &drop);
    return drop.isAccepted();
}

// Each id becomes one entry with the same base, type and name, so the ids 5 and 6 give two entries
// that differ in their id alone. Without ids the drag carries an empty list.
std::unique_ptr<QMimeData> resourceDrag(DraggedType type, const QList<int>& ids, const QString& base) {
    ResourceDrag drag{"/project", {}};
    for (const int id : ids)
        drag.resources.append({base, {}, "dragged", id, type});
    return dragMimeData(encodeDrag(drag));
}

// Qt tells the button that caused an event from those held after it. For the left button, a press
// carries left and left, a move none and left, and a release left and none.
void sendMouse(QWidget& widget, QEvent::Type type, QPoint position, Qt::MouseButton button) {
    QMouseEvent event(type, position, widget.mapToGlobal(position), type == QEvent::MouseMove ? Qt::NoButton : button,
                      type == QEvent::MouseButtonRelease ? Qt::NoButton : button, {});
    QApplication::sendEvent(&widget, &event);
}

// `findChild` searches all levels below `root`. The check is needed because `trigger` on a
// disabled action does nothing and does not report it.
bool trigger(const QObject& root, const char* name) {
    auto* action = root.findChild<QAction*>(name);
    if (!action || !action->isEnabled())
        return false;
    action->trigger();
    return true;
}

} // namespace tessarine::test
