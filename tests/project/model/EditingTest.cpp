/*
 * Edits objects, states and scenes of a small model and checks the stored values, the changed
 * flags and the recorded history. Each case starts from the rig's layout with one screen and one
 * scene, to which it adds what it needs. Edits go through the items themselves, which record them
 * for undo and flag the scene that holds them. The random case ties these together by walking the
 * whole history back and forth.
 */
#include "project/model/NameDictionary.h"
#include "project/model/scans/PropertyWalk.h"
#include "tests/support/model/ModelRig.h"
#include "tests/support/random/Seeds.h"

#include <random>

namespace tessarine::level {
namespace {

using testing::ElementsAre;

struct Editing : testing::Test, test::ModelRig {
    Editing() {
        // Width, height and then the pivot: image 7 is 100 by 50 with its pivot at 50, 25.
        resources.images[7] = {100, 50, 50, 25};
        resources.images[8] = {30, 20, 3, 2};
    }
};

TEST_F(Editing, AnEditFlagsTheSceneThatHoldsTheItemNotTheCurrentOne) {
    Scene& other = addScene(addScreen(3), 4);
    SceneObject& machine = addObject(other, 10, "machine");
    ObjectState& state = machine.addState();
    machine.addState();
    SpecialData& data = *addObject(other, 11, "effect").specialData();
    document.setCurrentScreen(screen);
    document.setCurrentScene(scene);

    // The order matters: the value that is changed and the block that is deleted come from the
    // addProperty before them.
    const std::vector<std::function<void()>> edits = {
        [&] { machine.changeProperty("x", "5"); }, [&] { machine.setName("renamed"); },
        [&] { state.addProperty("set"); },         [&] { state.changeAddedProperty("val", "2"); },
        [&] { state.deleteAddedProperty(0); },     [&] { state.setName("idle"); },
        [&] { machine.moveStateRight(0); },        [&] { data.add({}, "A"); },
        [&] { other.changeProperty("z", "3"); }};
    for (std::size_t index = 0; index < edits.size(); ++index) {
        // Cleared before each edit, so that none passes on the flags of an earlier one.
        document.resetModified();
        edits[index]();
        EXPECT_TRUE(document.isModified() && other.isChanged() && layout->getScreenById(3)->isChanged()) << index;
        EXPECT_FALSE(scene->isChanged()) << index;
    }
}

TEST_F(Editing, WhatChangesNothingRecordsAndMarksNothing) {
    SceneObject& object = addObject(*scene, 10);
    object.changeProperty("x", "0");
    object.changeProperty("missing", "1");
    object.changeProperty(999, "1");
    object.changeProperty("type", "no such type");
    object.setX(0);
    object.addProperty("x");
    object.deleteAddedProperty(0);
    object.moveStateLeft(0);
    screen->changeProperty("nm", "ERROR_SCREEN");
    EXPECT_FALSE(screen->setName("ERROR_SCREEN"));

    EXPECT_EQ(screen->value("nm"), "screen1");
    EXPECT_FALSE(document.isModified());
    EXPECT_TRUE(history.edits.empty());
    // The name is refused for a screen but not for a scene. It comes last because it does change
    // something.
    EXPECT_TRUE(scene->setName("ERROR_SCREEN"));
}

TEST_F(Editing, TheMainImageGivesThePivotAndUnlessTiledTheSize) {
    SceneObject& object = addObject(*scene, 10);
    // Packs four numbers into a QRect for comparison: the pivot as its position, w and h as its
    // size.
    const auto geometry = [&] {
        return QRect(object.getPivotX(), object.getPivotY(), object.value("w").toInt(), object.value("h").toInt());
    };
    object.changeProperty("res", "7");
    object.changeProperty("bg", "8");
    // Image 8 is set later and stands first in the image list, yet pivot and size come from res.
    EXPECT_EQ(geometry(), QRect(50, 25, 100, 50));
    EXPECT_EQ(object.imageList().front().propertyId, "bg");

    object.changeProperty("useVertex", "1");
    // Corners are measured from the pivot: the left edge is 0 - 50 = -50 and the lower one 50 - 25
    // = 25.
    EXPECT_EQ(object.value("vertex_x1") + ' ' + object.value("vertex_y3"), "-50 25");

    object.changeProperty("tile", "1");
    object.changeProperty("res", "8");
    object.changeProperty("w", "300");
    // While tiled, a new image brings its pivot of 3, 2 but leaves the size alone, so w takes the
    // 300 and h is still 50 from image 7. Without tiling the image's 30 by 20 return, and the 300
    // for h does not hold.
    EXPECT_EQ(geometry(), QRect(3, 2, 300, 50));
    object.changeProperty("tile", "0");
    object.changeProperty("h", "300");
    EXPECT_EQ(geometry(), QRect(3, 2, 30, 20));

    object.changeProperty("res", "99");
    EXPECT_THAT(prompts.texts(), ElementsAre("Image resource (id=99) not found!"));
    object.changeProperty("type", "refs");
    EXPECT_TRUE(object.imageList().empty());
}

TEST_F(Editing, SettersWriteSixDigitsAndChildrenAreDrawnByDepth) {
    SceneObject& a = addObject(*scene, 10);
    SceneObject& b = addObject(*scene, 11);
    SceneObject& c = addObject(*scene, 12);
    EXPECT_THAT(scene->drawList(), ElementsAre(&a, &b, &c));
    a.setZ(123.456789f);
    EXPECT_EQ(a.value("z"), "123.457");
    // The greatest z comes last, and objects of equal depth keep the order in which they were
    // added.
    EXPECT_THAT(scene->drawList(), ElementsAre(&b, &c, &a));

    b.setGlobalPos(1000050, 70);
    // The global position is stored relative to the parent, which turns 70 into 20. Six digits
    // cannot hold every x of a million or more, so it is written as 1e+06.
    EXPECT_EQ(b.value("x") + ' ' + b.value("y"), "1e+06 20");
}

TEST_F(Editing, BlocksGoOnTopOrAfterTheChosenOneAndStatesGetFreeNames) {
    SceneObject& machine = addObject(*scene, 10, "machine");
    ObjectState& state = machine.addState();
    EXPECT_EQ(machine.addState().getName(), "new_state_1");
    // Row 99 lies past the end and is accepted. The clone brings a name that is already taken and
    // gets the next free one.
    EXPECT_EQ(machine.insertState(99, state.clone()).value("id"), "new_state_2");

    state.addProperty("set");
    state.changeAddedProperty("val", "b");
    // Index 0 lies in the block of pairs 0 to 2, so the new block starts after it, at 3. Without
    // an index the block goes on top and the others move down by three; index 6 is then the start
    // of the one added here.
    EXPECT_EQ(state.addProperty("set", 0), 3);
    EXPECT_EQ(state.addProperty("set"), 0);
    state.deleteAddedProperty(6);
    EXPECT_EQ(state.addedProperties(),
              (PropertyList{{"set", "b"}, {"val", "1"}, {"set", "e"}, {"set", "b"}, {"val", "b"}, {"set", "e"}}));
    QList<int> values;
    walkOwnValues(state, [&](const WalkedValue& found) {
        if (found.list == PropertyListKind::Added)
            values << found.index;
    });
    EXPECT_THAT(values, ElementsAre(1, 4)) << "a value that reads like a marker is none";
    EXPECT_THAT(history.actionNumbers(), ElementsAre(18, 18, 18, 22, 25, 22, 22, 23));

    const PropertyList block = state.addedProperties().getPropertyBlock(3);
    const QByteArray bytes = serializeProperties(block);
    EXPECT_EQ(deserializeProperties(bytes), block);
    // Damaged bytes give an empty list, not the part that could be read.
    EXPECT_TRUE(deserializeProperties(bytes.chopped(1)).isEmpty());
    EXPECT_TRUE(deserializeProperties("\xff\xff\xff\xff").isEmpty());
}

// In the first block the second pair has the block's own name. With the value b it reads like a
// start and with e like an end, yet the block has to close at pair 3 in each case. Pairs 4 and 5
// are a block without content.
TEST(PropertyList, ABlockMayHoldAValueOfItsOwnNameThatReadsLikeAMarker) {
    for (const char* pack : {"extra", "b", "e"}) {
        const PropertyList pairs{{"content", "b"}, {"content", pack}, {"obj", "1"},
                                 {"content", "e"}, {"content", "b"},  {"content", "e"}};
        EXPECT_EQ(pairs.getPropertyBlock(0).size(), 4) << pack;
        EXPECT_EQ(pairs.findBlockEnd(3), 3) << pack;
        EXPECT_EQ(pairs.getPropertyBlock(4).size(), 2) << pack;
    }
}

TEST_F(Editing, ATypeChangeKeepsTheCommonValuesAndItsUndoBringsBackTheSameStates) {
    SceneObject& object = addObject(*scene, 10, "machine", {Property{"x", "4"}});
    const ObjectState* state = &object.addState();
    // Cleared so that the last edit recorded below is the change of type.
    history.edits.clear();

    object.changeProperty("type", "salesmanager");
    EXPECT_EQ(object.value("x") + object.getName() + object.value("type"), "4o10salesmanager");
    EXPECT_TRUE(object.states().empty());
    EXPECT_EQ(object.specialData()->children({}, "users_group").size(), 6u);

    history.edits.back().undo();
    // The very same state object returns, not an equal copy, so pointers to it hold again after
    // the undo.
    EXPECT_EQ(object.indexOfState(state), 0);
    EXPECT_FALSE(object.specialData());

    object.changeProperty("type", "mwindow");
    EXPECT_EQ(object.value("iswindow"), "1");
    EXPECT_THAT(history.actionNumbers(), ElementsAre(13, 13, 18, 18));
}

// Makes one random edit. Block edits go to a random state if the object has one, otherwise to the
// object itself. Some choices do nothing, such as deleting no state or a block that is not there,
// and the values b and e are picked because they read like block markers.
void editAtRandom(SceneObject& object, std::mt19937& random) {
    const auto pick = [&](const QStringList& values) { return values[static_cast<int>(random() % values.size())]; };
    ObjectState* state = object.states().empty() ? nullptr : object.states()[random() % object.states().size()].get();
    PropertyOwner& holder = state ? static_cast<PropertyOwner&>(*state) : object;
    const std::function<void()> edits[] = {
        [&] {
            object.changeProperty("type", pick({"image", "refs", "State machine", "mwindow", "salesmanager"}));
        },
        [&] {
            object.changeProperty(pick({"x", "y", "nm", "sync", "useVertex"}), pick({"0", "1"}));
        },
        [&] {
            object.changeProperty("res", pick({"7", "8", ""}));
        },
        [&] { object.setFloatProperty("vertex_x1", static_cast<float>(random() % 9)); },
        [&] { object.insertState(0); },
        [&] { object.deleteState(state); },
        [&] {
            holder.addProperty(pick({"set", "chr"}), static_cast<int>(random() % 2) - 1);
        },
        [&] {
            holder.changeAddedProperty("val", pick({"b", "e", "3"}));
        },
        [&] {
            holder.setBlockContent(0, {Property{"val", pick({"4", "5"})}, Property{"snd", "1"}});
        },
        [&] { holder.deleteAddedProperty(0); }};
    edits[random() % std::size(edits)]();
}

class RandomEditing : public Editing, public testing::WithParamInterface<unsigned> {};

TEST_P(RandomEditing, IsUndoneThroughEveryEarlierState) {
    SceneObject& parent = addObject(*scene, 10);
    SceneObject* objects[] = {&parent, &addObject(parent, 11), &addObject(parent, 12, "machine")};
    std::mt19937 random(GetParam());
    // Keyed by the number of recorded edits. A step that records nothing writes to the same key
    // again, and one that records several leaves out the numbers between, which is why the loops
    // below undo and redo until the count fits.
    std::map<std::size_t, QString> afterEdits{{0, test::describe(*scene)}};
    for (int step = 0; step < 1500; ++step) {
        editAtRandom(*objects[random() % std::size(objects)], random);
        afterEdits[history.edits.size()] = test::describe(*scene);
    }

    std::size_t done = history.edits.size();
    const std::size_t recorded = done;
    for (auto expected = afterEdits.rbegin(); expected != afterEdits.rend(); ++expected) {
        while (done > expected->first)
            history.edits[--done].undo();
        ASSERT_EQ(test::describe(*scene), expected->second) << "undone to " << done;
    }
    for (const auto& [count, expected] : afterEdits) {
        while (done < count)
            history.edits[done++].redo();
        ASSERT_EQ(test::describe(*scene), expected) << "redone to " << done;
    }
    // Undo and redo must not record edits of their own.
    EXPECT_EQ(history.edits.size(), recorded);
}

INSTANTIATE_TEST_SUITE_P(Seed, RandomEditing, testing::ValuesIn(test::seedsOr({5})), testing::PrintToStringParamName());

TEST_F(Editing, ACopyIsIndependentAndFailsWholeWithoutIds) {
    SceneObject& effect = addObject(*scene, 10, "effect");
    effect.specialData()->add({}, "A");
    addObject(effect, 11, "machine").addState();

    CopyIds ids;
    const auto copy = effect.cloneTree(ids);
    EXPECT_EQ(ids.copiedIdMap, (IdMap{{10, 100}, {11, 101}}));
    EXPECT_EQ(test::describe(*copy), test::describe(effect));
    // The copied state belongs to the copied object, not to the original.
    EXPECT_EQ(copy->child(0)->states()[0]->ownerObject(), copy->child(0));
    copy->specialData()->setValue({{"A", 0}}, "p", "9");
    EXPECT_EQ(effect.specialData()->value({{"A", 0}}, "p"), "0");

    // Hands out 0 and then -1. The tree has two objects, so the second gets no usable id and the
    // whole copy is given up.
    struct OneId : IdSource {
        int next = 0;
        int createID() override { return next--; }
    } source;
    context.setIdSource(&source);
    EXPECT_FALSE(effect.cloneTree(ids));
}

TEST_F(Editing, ANameFindsItsItemOnlyWhenItIsUnique) {
    addObject(*scene, 10).setName("twin");
    addObject(*scene, 11).setName("twin");
    NameDictionary names(*layout);
    EXPECT_EQ(names.getObjectIdByName("twin", prompts), -1);
    EXPECT_EQ(names.getObjectIdByName("o10", prompts), -1);
    EXPECT_TRUE(prompts.said("more then one object with name = twin") && prompts.said("name = o10 was not found"));
    // Id 10 now goes by another name, which leaves 11 as the only twin.
    names.addPairNameIdToDictionary("other", 10);
    EXPECT_EQ(names.getObjectIdByName("twin", prompts), 11);
}

} // namespace
} // namespace tessarine::level
