/*
 * Runs the scans that collect, report and renumber references over one object whose references
 * stand in four different places: its own properties, its added properties, a state, or nested
 * special data. The parameterised fixture builds the same scene for each place, so nearly all
 * expectations are shared, and the few that differ ask isIn. Some references are indirect, since
 * text 5 brings in an image and a sound of its own. The last two tests build their own rigs for
 * values given to other objects and for dependency cycles.
 */
#include "project/model/scans/ReferenceScans.h"
#include "project/model/scans/ReferenceRemap.h"
#include "project/model/scans/ReferenceReports.h"
#include "tests/support/model/ModelRig.h"

namespace tessarine::level {
namespace {

using testing::ElementsAre;

// The lists hold an empty entry, repeats and -1 on purpose. Most ids occur under one kind only, so
// a result shows which parameter it came from.
const PropertyList kReferences = {{"img", "1"},       {"imgs", "2,,1,-1"}, {"snd", "3"},    {"vid", "4"},
                                  {"txt", "5"},       {"txts", "5,6"},     {"scr", "7"},    {"obj", "8"},
                                  {"objs", "8,-1,9"}, {"fn", "10"},        {"magic", "11"}, {"cfg", "12"}};

/// A place where references can stand, with the usage lines of "img" and "cfg" there.
struct Place {
    const char* name;
    const char* imageLine;
    const char* configLine;
};

// The lines are compared whole, so the double space after "img" in the first one counts. For a
// state and for special data, the "cfg" line names neither the object nor its id.
const Place kPlaces[] = {
    {"main", "refs o20->img  objid = 20", "refs o20->cfg objid = 20"},
    {"added", "refs o20->img objid = 20", "refs o20->cfg objid = 20"},
    {"state", "machine o20 states new_state->img objid = 20", "states new_state->cfg"},
    {"data", "effect o20 effect_setup effect->img objid = 20", "effect_setup effect->cfg"},
};

struct Scans : testing::TestWithParam<Place>, test::ModelRig {
    Scans() {
        // Text 5 uses image 30 and sound 31, which stand in no property of the scene and can only
        // be found through the text. Text 6 has no entry.
        resources.texts[5] = {{30}, {31}};
        // The object with the references is a grandchild of the scene, so a scan that stops at
        // direct children finds nothing.
        SceneObject& parent = addObject(*scene, 19);
        if (isIn("main")) {
            addObject(parent, 20, "refs", kReferences);
        } else if (isIn("added")) {
            addObject(parent, 20, "refs").setAddedProperties(SpecialBlock{"chr", kReferences}.toPairs());
        } else if (isIn("state")) {
            addObject(parent, 20, "machine").addState().setAddedProperties(SpecialBlock{"set", kReferences}.toPairs());
        } else {
            addObject(parent, 20, "effect").specialData()->setBlocks({{"A", {}, {{"B", kReferences}}}});
        }
    }

    static bool isIn(const QString& place) { return place == GetParam().name; }
};

INSTANTIATE_TEST_SUITE_P(In, Scans, testing::ValuesIn(kPlaces), [](const auto& place) { return place.param.name; });

TEST_P(Scans, CollectEveryKindOfReference) {
    ResIds ids;
    getResIds(*scene, ids);
    // "img" gives 1, "imgs" adds 2, its second 1 is dropped, as are the empty entry and -1, and
    // text 5 adds 30.
    EXPECT_THAT(ids.images.list(), ElementsAre(1, 2, 30));
    EXPECT_THAT(ids.sounds.list(), ElementsAre(3, 31));
    EXPECT_THAT(ids.texts.list(), ElementsAre(5, 6));
    EXPECT_THAT(ids.videos.list() + ids.screens.list() + ids.particles.list() + ids.configs.list(),
                ElementsAre(4, 7, 11, 12));

    // A list in a "chr" block still counts, so there image 1 is only found later.
    EXPECT_EQ(resIdsOf(*screen, {.excludeChrImages = true}).images.list(),
              isIn("added") ? QList<int>({2, 1, 30}) : ids.images.list());

    ResIds uses;
    getResIds(*scene, uses, {.withRepeats = true});
    // With repeats, "imgs" adds 1 again, and image 30 counts once for "txt" and once for "txts",
    // as both name text 5.
    EXPECT_THAT(uses.images.list(), ElementsAre(1, 2, 1, 30, 30));
    EXPECT_THAT(uses.texts.list(), ElementsAre(5, 5, 6));

    IdList fonts;
    // The mapped scan turns font 10 into 40 in all four places. The plain scan that follows finds
    // 10 only among the object's own properties, so elsewhere the list ends after 40.
    getFontIdsMapped(*scene, fonts, {{10, 40}});
    getFontIds(*scene, fonts);
    EXPECT_EQ(fonts.list(), QList<int>({40, 10}).mid(0, isIn("main") ? 2 : 1));

    QList<int> objects;
    // Without children the scan adds nothing, because the references lie deeper. The four ids all
    // come from the second call, and here both -1 and the repeated 8 are kept.
    getObjectIds(*scene, objects, {.withChildren = false});
    getObjectIds(*scene, objects);
    EXPECT_THAT(objects, ElementsAre(8, 8, -1, 9));
}

TEST_P(Scans, GiveEachResourceItsSmallestPackEvenThroughAKnownText) {
    screen->setPackId(3);
    ResIds ids;
    IdList fonts;
    // The key 3 is sound 3, which already has pack 0. It must keep it, since a later scan may only
    // lower a number.
    PackIdMap packs{{3, 0}};
    getResIdsByPack(*scene, ids, packs);
    Screen& early = addScreen(50);
    early.setPackId(1);
    early.addScene(*scene);
    // The first pass left text 5 in ids with its resources in pack 3. This pass must still go
    // through the known text, or 30 and 31 would not drop to 1.
    getResIdsByPack(*scene, ids, packs);
    getFontIdsByPack(*scene, fonts, {{10, 40}}, packs);
    EXPECT_EQ(packs, (PackIdMap{{1, 1}, {2, 1}, {3, 0}, {4, 1}, {11, 1}, {12, 1}, {30, 1}, {31, 1}, {40, 1}}));
}

TEST_P(Scans, ReportEachUseOnce) {
    const auto usage = [this](UsageKind kind) { return getUsageById(*scene, kind, [](int) { return true; }); };
    const QHash<int, QStringList> resourceLines = usage(UsageKind::Resource);
    // Texts 5 and 6, screen 7, objects 8 and 9 and font 10 are not reported as resources.
    EXPECT_THAT(resourceLines.keys(), testing::UnorderedElementsAre(1, 2, 3, 4, 11, 12, 30, 31));
    EXPECT_THAT(resourceLines[1], ElementsAre(GetParam().imageLine, testing::_));
    EXPECT_THAT(resourceLines[12], ElementsAre(GetParam().configLine));

    // Text 5 is named by "txt" and "txts". Sound 31 is reached only through that text, so it has
    // the same two lines.
    const QStringList texts = usage(UsageKind::Text)[5];
    EXPECT_EQ(texts.size(), 2);
    EXPECT_EQ(resourceLines[31], texts);
    EXPECT_EQ(usage(UsageKind::Object)[9].filter("->objs objid = 20").size(), 1);
}

TEST_P(Scans, FindTheScenesAndScreensThatUseAResource) {
    // The second screen is empty and must not turn up in the results.
    addScreen(50);
    for (const auto& [kind, id] : {std::pair(UsageKind::Resource, 31), {UsageKind::Text, 6}}) {
        EXPECT_THAT(getScenesUsingResource(*layout, kind, id), ElementsAre(scene));
        EXPECT_THAT(getScreensUsingResource(*layout, kind, id), ElementsAre(screen));
        // The id 7 is used, but as a screen, which matches neither kind.
        EXPECT_TRUE(getScreensUsingResource(*layout, kind, 7).isEmpty());
    }
}

TEST_P(Scans, FollowNewIdsWithoutMarkingAnything) {
    document.resetModified();
    const QString before = test::describe(*scene);
    // Although -1 stands in "objs", it means no object and is never replaced. The id 1 is an image
    // here, which this function leaves alone.
    EXPECT_FALSE(updateRefIdProps(*scene, {{-1, 5}, {1, 2}}));
    // Image 30 stands only in text 5, so the call reports a change while the description of the
    // scene stays the same.
    EXPECT_TRUE(updateResIdProps(*scene, {{30, 60}}, {}));
    EXPECT_EQ(test::describe(*scene), before);

    EXPECT_TRUE(updateRefIdProps(*scene, {{7, 8}, {8, 9}}));
    // Each id is replaced once: image 1 becomes 2 and does not go on to 3. Texts take their ids
    // from the second map, so 5 to 99 in the first one leaves "txt" at 5, while 6 becomes 16. The
    // empty entry of "imgs" disappears on rewriting.
    EXPECT_TRUE(updateResIdProps(*scene, {{1, 2}, {2, 3}, {5, 99}, {10, 20}, {11, 21}, {12, 22}}, {{6, 16}}));
    EXPECT_THAT(test::describe(*scene).toStdString(),
                testing::HasSubstr(
                    "img=2 imgs=3,2,-1 snd=3 vid=4 txt=5 txts=5,16 scr=8 obj=9 objs=9,-1,9 fn=20 magic=21 cfg=22"));
    EXPECT_FALSE(document.isModified());
}

// A "give" block puts a value into a parameter of another object, so the kind of reference follows
// from "par", not from "val". The receiving object 10 stands in a different scene from the
// machine.
TEST(GivenValues, AreWhatTheParameterRefersTo) {
    test::ModelRig rig;
    rig.resources.texts[5] = {{}, {31}};
    Scene& far = rig.addScene(*rig.screen, 3);
    rig.addObject(far, 10, "refs");
    SceneObject& machine = rig.addObject(*rig.scene, 11, "machine");
    rig.addObject(*rig.scene, 12, "group");
    const auto give = [&](const char* object, const char* parameter, const char* value) {
        machine.addState().setAddedProperties(
            SpecialBlock{"give", {{"obj", object}, {"par", parameter}, {"op", "="}, {"val", value}}}.toPairs());
    };
    give("10", "snd", "66");
    give("10", "vid", "67");
    give("10", "txt", "5");
    give("10", "imgs", "68,69");
    give("10", "obj", "70");
    give("10", "x", "71");
    give("-2", "snd", "72");
    give("99", "snd", "73");
    give("-3", "snd", "74");
    give("12", "snd", "75");
    ResIds found;
    getResIds(machine, found);
    // Sound 66 is given directly and 31 comes through text 5. The targets -2 and 99 add nothing,
    // while -3 and the object 12 of type "group" do count, with 74 and 75.
    EXPECT_THAT(found.sounds.list(), ElementsAre(66, 31, 74, 75));
    EXPECT_THAT(found.videos.list(), ElementsAre(67));
    EXPECT_THAT(found.texts.list(), ElementsAre(5));
    EXPECT_THAT(found.images.list(), ElementsAre(68, 69));

    // The 71 was given to "x", which refers to no resource, so it stays as it is although the map
    // has an entry for it.
    EXPECT_TRUE(updateResIdProps(machine, {{66, 166}, {71, 171}}, {{5, 105}}));
    const std::string renumbered = test::describe(machine).toStdString();
    for (const char* value : {"val=166", "val=105", "val=71"})
        EXPECT_THAT(renumbered, testing::HasSubstr(value));
}

TEST(Dependencies, AreFollowedToTheGivenDepthThroughCycles) {
    test::ModelRig rig;
    // The object names itself twice and an object that does not exist. The map keeps one entry for
    // itself and none for 99, and the depth of 2 ends the cycle.
    SceneObject& object = rig.addObject(*rig.scene, 10, "refs", {Property{"objs", "10,10,99"}, Property{"img", "3"}});
    const Dependencies map =
        buildDependencyMap(object, {.depth = 2}, [&](int id) { return rig.layout->findObject(id); });
    ASSERT_EQ(map.objects.size(), 1u);
    ASSERT_EQ(map.objects[0]->objects.size(), 1u);
    EXPECT_TRUE(map.objects[0]->objects[0]->objects.empty());
    EXPECT_THAT(map.objects[0]->images, ElementsAre(3));

    QVector<SceneObject*> users;
    // The search compares ids only, so the user is found even though there is no object 99.
    findObjectsReferencing(*rig.scene, 99, users);
    EXPECT_THAT(users, ElementsAre(&object));
}

} // namespace
} // namespace tessarine::level
