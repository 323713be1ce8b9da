/*
 * Builds a project document on a catalogue of types written as XML, and gives tests the means to
 * extend and compare it. The constructor expands and loads the catalogue, connects the fake
 * resources and history to the document's context, and only then adds a layout, a screen and a
 * scene. The functions that add items hand ownership to the parent and return a reference, so a
 * test can go on building from the result. Describing an item turns it and its descendants into
 * text, which shows in a failed comparison where two trees differ.
 */
#include "tests/support/model/ModelRig.h"

#include "common/formats/xml/XmlText.h"
#include "project/model/scans/PropertyWalk.h"

namespace tessarine::test {

using namespace level;

namespace {

// Takes the place of the word COMMON in the catalogue, for stages and for the object types alike.
const QString kCommon = R"(
    <property type="string" id="nm"/><property type="bool" id="sync" value="1"/>
    <property type="group">
        <property type="float" id="x" value="0"/><property type="float" id="y" value="0"/>
        <property type="float" id="z" value="0"/><property type="float" id="w" value="0"/>
        <property type="float" id="h" value="0"/><property type="float" id="al" value="1"/>
    </property>)";

// Takes the place of REFERENCES. That word stands directly in a type, as in refs, and also inside
// added items such as chr, set and B, so references occur at several depths.
const QString kReferences = R"(
    <property type="resid" id="img" mode="-1"/><property type="resids" id="imgs"/><property type="sndid" id="snd"/>
    <property type="videoid" id="vid"/><property type="strid" id="txt"/><property type="strids" id="txts"/>
    <property type="scrid" id="scr"/><property type="objid" id="obj"/><property type="objids" id="objs"/>
    <property type="fontid" id="fn"/><property type="magicpid" id="magic"/><property type="config" id="cfg"/>)";

// Contains the word REFERENCES itself, which ties the order of the replacements in the
// constructor.
const QString kStates = R"(
    <property type="sm_editor" id="states"><property type="string" id="id"/>
        <property type="add" id="set"><property type="string" id="val" value="1" dis="0"/>REFERENCES</property>
        <property type="add" id="give"><property type="objid" id="obj"/><property type="objparam" id="par"/>
            <property type="string" id="op"/><property type="string" id="val"/></property>
    </property>)";

// COMMON, STATES and REFERENCES are mere text between the elements until the constructor replaces
// them. In the effect type, A contains B and stands beside C, and both A and B have a q, so the
// same id occurs at two levels.
const QString kTypes = R"(<types>
    <layouts><layout><property type="string" id="nm"/></layout></layouts>
    <folders><fld><property type="string" id="nm"/></fld></folders>
    <screens><scr><property type="string" id="nm"/><property type="float" id="w"/><property type="float" id="h"/>
        <property type="enum" id="gl"/><property type="int" id="packId" value="0"/></scr></screens>
    <stages><stg>COMMON</stg></stages>
    <objects>
        <image name="image">COMMON<property type="resid" id="res"/><property type="resid" id="bg" mode="-2"/>
            <property type="enum" id="tile" value="0"/><property type="bool" id="useVertex" value="0"/>
            <property type="float" id="vertex_x1" value="0"/><property type="float" id="vertex_y3" value="0"/></image>
        <refs name="refs">COMMON REFERENCES<property type="enum" id="persist" value="0"/><property type="add" id="chr">REFERENCES</property></refs>
        <machine name="State machine">COMMON STATES</machine>
        <mwindow name="mwindow">COMMON<property type="bool" id="iswindow" value="0"/>STATES</mwindow>
        <effect name="effect">COMMON<property type="effect_editor" id="effect_setup">
            <property type="add" id="A" name="First"><property type="int" id="p" value="0"/>
                <property type="bool" id="on" value="1"/><property type="string" id="q"/>
                <property type="add" id="B" name="Second"><property type="string" id="q"/>REFERENCES</property>
            </property><property type="add" id="C" name="Other"/></property></effect>
        <salesmanager name="salesmanager" saved="1">COMMON<property type="salesmanager_editor" id="sales_setup">
            <property type="add" id="users_group" name="Group"><property type="int" id="t_days_min" value="0"/>
            </property></property></salesmanager>
        <stat name="stat">COMMON<property type="events_editor" id="events_editor">
            <property type="add" id="event" name="Event"><property type="string" id="name"/>
                <property type="int" id="folder" value="1"/>
                <property type="add" id="param" name="Param"><property type="string" id="param_name"/></property>
            </property></property></stat>
        <group name="group">COMMON</group>
        <isomap name="isomap">COMMON<property type="isomap_editor" id="isomap_setup"/></isomap>
    </objects></types>)";

// Puts a space before each pair: x=5 and y=7 give " x=5 y=7". The order of the list is kept, so
// the same pairs in another order give another text.
QString describe(const PropertyList& pairs) {
    QString text;
    for (const Property& pair : pairs)
        text += ' ' + pair.id + '=' + pair.value;
    return text;
}

} // namespace

// An id that no test has entered gives no geometry, rather than one with default values.
std::optional<ImageGeometry> FakeResources::imageGeometry(int id) const {
    return images.contains(id) ? std::optional(images[id]) : std::nullopt;
}

// The border lies on both sides, so an image of 64 x 32 gives a single texture of 66 x 34. An
// unknown image gives no list at all, not an empty one.
std::optional<QList<QSize>> FakeResources::textureSizes(int id) const {
    const std::optional<ImageGeometry> image = imageGeometry(id);
    return image ? std::optional(QList<QSize>{QSize(image->width + 2, image->height + 2)}) : std::nullopt;
}

std::vector<int> RecordingHistory::actionNumbers() const {
    std::vector<int> numbers;
    for (const ModelEdit& edit : edits)
        numbers.push_back(static_cast<int>(edit.action()));
    return numbers;
}

ModelRig::ModelRig() {
    QString types = kTypes;
    // STATES must come before REFERENCES, because its text brings in that word again. The other
    // way round, the states of machine and mwindow would keep the bare word and lack those
    // properties.
    types.replace("COMMON", kCommon).replace("STATES", kStates).replace("REFERENCES", kReferences);
    EXPECT_TRUE(sets.loadTypes(*parseXml(types.toUtf8()), prompts));
    // The fakes are connected before the first item is built on this context, so lookups and edits
    // from then on reach them.
    context.setResources(&resources);
    context.setHistory(&history);
    layout = &addLayout("L");
    screen = &addScreen(1);
    scene = &addScene(*screen, 2);
    // The screen and the scene have ids 1 and 2. Ids from 3 to 99 are left for tests to give by
    // hand without meeting one that the document hands out.
    document.setNextId(100);
    // Comes last, so that nothing done above leaves the document marked as modified.
    document.resetModified();
}

Layout& ModelRig::addLayout(const QString& name, float width, float height) {
    auto added = std::make_unique<Layout>(context, name, LayoutVariant{1, 1, 1, width, height});
    added->setNewLayout(true);
    return document.addLayout(std::move(added));
}

// The id goes into the document's folder tree as well as into the layout. The screen joins
// whichever layout the `layout` member points to, so that member must be set first, and a test can
// redirect it.
Screen& ModelRig::addScreen(int id) {
    document.folderTree().insertScreen(id);
    return layout->addScreen(std::make_unique<Screen>(*layout, id, QStringLiteral("screen%1").arg(id)));
}

Scene& ModelRig::addScene(Screen& parent, int id) {
    return parent.addScene(std::make_unique<Scene>(context, id, QStringLiteral("scene%1").arg(id)));
}

SceneObject& ModelRig::addObject(SceneObject& parent, int id, const QString& type, const PropertyList& values) {
    auto object = std::make_unique<SceneObject>(context, id, type, QStringLiteral("o%1").arg(id));
    // The values are set while the object has no parent yet.
    for (const Property& pair : values)
        object->setPropertyValueSilently(pair.id, pair.value);
    return parent.addChild(std::move(object), false);
}

// Gives one line for each owner that the walk visits: type, name, properties, then added
// properties. An image with id 5 from `addObject` starts its line with "image o5". Only scene
// objects have a pivot, hence the cast.
QString describe(const PropertyOwner& item) {
    QString text;
    walkOwners(item, true, [&](const PropertyOwner& owner) {
        text += owner.type() + ' ' + owner.getName() + describe(owner.properties()) + describe(owner.addedProperties());
        if (const auto* object = qobject_cast<const SceneObject*>(&owner))
            text += QStringLiteral(" pivot %1 %2").arg(object->getPivotX()).arg(object->getPivotY());
        text += '\n';
    });
    return text;
}

} // namespace tessarine::test
