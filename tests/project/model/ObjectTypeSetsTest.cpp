/*
 * Checks how ObjectTypeSets turns an XML catalogue of object types into default property lists and
 * property definitions. The first tests parse small catalogues in memory and hand them to
 * loadTypes, while the version test writes files and goes through loadSets, which finds them in
 * the system folder. Both ways report to the same recording prompts, so a test can compare the
 * messages as well as the result. The last test loads the shipped catalogue and walks each
 * definition tree recursively.
 */
#include "common/environment/Folders.h"
#include "common/formats/xml/XmlText.h"
#include "project/model/scans/PropertyWalk.h"
#include "tests/support/model/ModelRig.h"

namespace tessarine::level {
namespace {

using testing::ElementsAre;

struct Sets : testing::Test {
    test::RecordingPrompts prompts;
    ObjectTypeSets sets;

    static QByteArray typesWith(const QByteArray& objects) {
        return "<types><stages/><screens/><folders/><layouts/><objects>" + objects + "</objects></types>";
    }
    bool load(const QByteArray& objects) { return sets.loadTypes(*parseXml(typesWith(objects)), prompts); }
};

TEST_F(Sets, RoutesDefaultsToTheTypeOrToItsSetupList) {
    // This setup list is pasted into both types, so the same ids stand in T and in U without
    // counting as doubles.
    const QByteArray states = R"(<property type="sm_editor" id="states"><property type="int" id="s" value="2"/>
                                 <property type="add" id="move"><property type="float" id="tx"/></property></property>)";
    ASSERT_TRUE(load(R"(<t name="T"><property type="int" id="a" value="1"/>
                        <property type="group"><property type="string" id="b"/></property>
                        <property type="add" id="more"><property type="int" id="a"/></property>)" +
                     states + R"(<property type="int" id="last"/></t><u name="U">)" + states + "</u>"));

    // Types are looked up by element tag, here "t", not by the name "T". The group is flattened
    // between its "b" and "e" markers, "more" gives no default because it is an "add" block, and
    // "states" leaves only an empty entry, its own defaults being listed under "states".
    EXPECT_EQ(sets.getDefaultProperties("t"),
              (PropertyList{
                  {"type", ""}, {"a", "1"}, {"_G_1", "b"}, {"b", ""}, {"_G_1", "e"}, {"states", ""}, {"last", ""}}));
    EXPECT_THAT(sets.getDefaultProperties("states"), ElementsAre(Property{"s", "2"}));
    EXPECT_EQ(sets.getPropertyDef("t", "b").code, PropertyTypeCode::String);
    // The last argument lists the blocks to search. An unknown one such as "nothing" is passed
    // over, and "tx" is found in "move", which lies inside "states". Without the list, "tx" stays
    // undefined.
    EXPECT_EQ(sets.getPropertyDef("t", "tx", {"nothing", "states", "move"}).code, PropertyTypeCode::Float);
    EXPECT_EQ(sets.getPropertyDef("t", "move", {"states"}).code, PropertyTypeCode::Add);
    EXPECT_TRUE(sets.getPropertyDef("t", "a", {"more"}).isDefined());
    EXPECT_FALSE(sets.getPropertyDef("t", "s", {"more"}).isDefined());
    EXPECT_FALSE(sets.getPropertyDef("t", "tx").isDefined());
    EXPECT_EQ(sets.getPairKey("ErrorObject"), "errorObject");
}

TEST_F(Sets, AChildTypeInheritsWhetherItsParentComesBeforeOrAfter) {
    ASSERT_TRUE(load(R"(<early name="early" parentobj="base"><property type="int" id="e"/></early>
                        <base name="base"><property type="int" id="p"/></base>
                        <late name="late" parentobj="base"><property type="int" id="l"/></late>)"));
    // Inherited properties stand where the parent became known: "early" has its own "e" before
    // "p", while "late" starts with the parent's "p".
    EXPECT_EQ(sets.getDefaultProperties("early"), (PropertyList{{"type", ""}, {"e", ""}, {"p", ""}}));
    EXPECT_EQ(sets.getDefaultProperties("late"), (PropertyList{{"type", ""}, {"p", ""}, {"l", ""}}));
}

TEST_F(Sets, AFaultyCatalogueIsReportedAndLeavesTheOneInUse) {
    ASSERT_TRUE(load(R"(<good name="good"/>)"));
    // Type names are case sensitive, so "Int" is unknown. The property has no id, and the message
    // therefore falls back on its name.
    EXPECT_FALSE(load(R"(<t name="T"><property type="Int" name="Size"/></t>)"));
    // A group shares the id space of its type, so the second "a" is a double. An "add" block has
    // its own, which is why "more" could repeat "a" in the first test.
    EXPECT_FALSE(load(
        R"(<t name="T"><property type="int" id="a"/><property type="group"><property type="int" id="a"/></property></t>)"));
    EXPECT_THAT(prompts.texts(),
                ElementsAre("Property type not found for Size", "Double property id found for T\n  a"));
    EXPECT_TRUE(sets.getObjectTypeInfo("good"));
}

TEST_F(Sets, TakesAnOlderCatalogueOnlyWhenAskedAndNeverANewerOne) {
    const test::QtTemporaryFolder folder;
    const auto write = [&](const QString& name, const QByteArray& version) {
        folder.write(name, "<sets><sets_version>" + version + "</sets_version>" + typesWith("") + "</sets>");
    };
    write("old.sets", "150");
    write("old_150.sets", "150");
    write("old_170.sets", "170");
    // The system folder is shared by the whole process and has to be put back. The checks below
    // use EXPECT, which does not leave the test, so a failure still reaches the last line.
    const QString shipped = systemDir();
    setSystemDir(folder.path());

    // Version 150 is below the current 161 and is refused until the caller asks for 150. Version
    // 170 is above it and is refused even when asked for.
    EXPECT_FALSE(sets.loadSets(prompts, "old"));
    EXPECT_TRUE(prompts.said("Current LevelComposer ver: 161\nCurrent Sets ver: 150"));
    EXPECT_FALSE(sets.loadSets(prompts, "old", "170"));
    EXPECT_EQ(sets.loadedSetsVersion(), "");
    EXPECT_TRUE(sets.loadSets(prompts, "old", "150"));
    EXPECT_EQ(sets.loadedSetsVersion(), "150");
    setSystemDir(shipped);
}

// The path grows with each level, so a failure inside a nested block names every block above it.
void expectSoundDefinitions(const QString& where, const PropertyDefList& definitions) {
    for (const PropertyDef& def : definitions) {
        const QString place = where + '/' + def.id;
        EXPECT_FALSE(def.name.isEmpty()) << place << " has no caption";
        if (referenceTypeOf(def.code).kind != ReferenceKind::None) {
            EXPECT_EQ(def.value, "") << place << " is a reference with a default";
        }
        if (def.code == PropertyTypeCode::Enum) {
            // An enum is a comma-separated list of caption=number: "Off=0,On=-1" passes,
            // "Off,On=1" does not.
            EXPECT_TRUE(QRegExp("[^=,]+=-?\\d+(,[^=,]+=-?\\d+)*").exactMatch(def.regexp)) << place;
        }
        expectSoundDefinitions(place, def.children);
    }
}

TEST_F(Sets, TheShippedCatalogueKeepsItsRules) {
    ASSERT_TRUE(sets.loadSets(prompts)) << prompts.texts().join('\n');
    // These four are not taken from objectTypes(), so they are listed by hand. Starting with them
    // also makes an object type that reuses one of the tags fail as a double.
    QStringList tags = {"layout", "fld", "scr", "stg"};
    for (const ObjectTypeEntry& entry : sets.objectTypes()) {
        EXPECT_TRUE(entry.name == entry.tag || entry.tag == kErrorObjectType) << entry.tag;
        EXPECT_FALSE(tags.contains(entry.tag)) << entry.tag << " is defined twice";
        tags.append(entry.tag);
    }
    for (const QString& tag : tags) {
        const PropertyDefList& definitions = sets.getObjectTypeInfo(tag)->properties;
        EXPECT_TRUE(definitions.find("nm")) << tag;
        for (const char* id : {"id", "vis", "lock", "px", "py"})
            EXPECT_FALSE(definitions.find(id)) << tag << " defines " << id;
        for (const char* id : {"obj", "st", "com"})
            EXPECT_NE(sets.getPropertyDef(tag, id).code, PropertyTypeCode::Add) << tag << " has a block " << id;
        expectSoundDefinitions(tag, definitions);
    }
}

} // namespace
} // namespace tessarine::level
