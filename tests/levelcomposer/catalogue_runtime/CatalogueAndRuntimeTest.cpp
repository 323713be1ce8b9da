/*
 * Builds projects with the editor's own model and writers, then mostly plays them in the real
 * player to check that both sides agree. The first group starts from an empty project and runs in
 * each form a game can be delivered in; the second adds new objects to a copy of a sample.
 * Everything is set up in the editor first, because play() saves the project, copies it to the
 * game's folder and starts it there. After that the tests drive the game by steps, clicks and
 * object states and read its objects, log or pixels. A few tests of new objects stop at the
 * editor's model.
 */
#include "tests/support/qt/QtTesting.h"

#include "common/formats/xml/XmlText.h"
#include "project/model/items/ObjectState.h"
#include "project/model/scans/ReferenceScans.h"
#include "project/model/special/SpecialData.h"
#include "project/model/types/BuiltInStates.h"
#include "project/storage/elements/ElementReader.h"
#include "tests/support/files/TestFolders.h"
#include "tests/support/opengl/OffscreenGl.h"
#include "tests/support/project/TestEditor.h"
#include "tests/support/viewer/GameRig.h"
#include "viewer/games/match3/battle/GMatchBattle.h"
#include "viewer/games/puzzles/pipes/GPipes.h"

namespace tessarine::level {
namespace {

// OneFile and Split differ in how the project is saved. Build is saved as one file too, and then
// exported as well.
enum class Form { OneFile, Split, Build };

// The player has no objects for these types. It reports each as not found and goes on, which is
// why the test of default objects leaves them out.
const QStringList kDataOnlyTypes{"animation", "builder", "pet", "stat"};

/// The shipped catalogue and the editor's writers on one side, the real player on the other.
class CatalogueAndRuntime : public testing::TestWithParam<Form> {
protected:
    /// Gives the game the project in the form under test, and starts it.
    void play() {
        // The order matters: the project is saved, its folder is copied over the game's, and for a
        // build the export is written into that copy before the game starts. A failed ASSERT only
        // leaves this method, so callers wrap it in ASSERT_NO_FATAL_FAILURE to stop the test as
        // well.
        const QString folder = fromPath(game.project.path());
        const SaveMode mode = GetParam() == Form::Split ? SaveMode::Split : SaveMode::OneFile;
        ASSERT_TRUE(editor.storage.saveProject(editor.storage.getProjectFilePath(), mode));
        ASSERT_TRUE(copyFolder(editor.storage.getProjectDir(), folder, IfExists::Replace));
        if (GetParam() == Form::Build) {
            ASSERT_TRUE(saveExportProjectType0(editor.document, editor.layout(), folder, {"res", "text"}));
        }
        ASSERT_TRUE(game.start()) << game.log.errors;
    }

    // The text is there because the tests compare the player's log, where one more complaint would
    // make them fail.
    Scene& firstScene() {
        editor.createProject();
        editor.addText("The player complains of a texts base without a text.");
        return editor.addScene(editor.addScreen("first", &editor.addFolder("screens")), "scene");
    }

    test::TestEditor editor;
    test::GameRig game;
};

TEST_P(CatalogueAndRuntime, EveryClassHasATypeAndADefaultObjectOfEveryTypeLoads) {
    Scene& scene = firstScene();
    QMap<QString, int> ids;
    for (const ObjectTypeEntry& type : editor.sets.objectTypes()) {
        // Ids are kept by type, so that after the start each object can be looked up in the game
        // and a failure can name its type.
        if (type.tag != kErrorObjectType && !kDataOnlyTypes.contains(type.tag))
            ids[type.tag] = editor.addObject(scene, type.tag, type.tag).id();
    }
    ASSERT_NO_FATAL_FAILURE(play());
    game.step(100);

    // This is the opposite direction: it begins with the classes the player can create and asks
    // the catalogue for each of them, so a class added only to the player is noticed here.
    for (const std::string& tag : game.engine().factory.tags()) {
        EXPECT_TRUE(editor.sets.getObjectTypeInfo(QString::fromStdString(tag))) << tag << " is not in the catalogue";
        const QList<BuiltInState> states = builtInStates(QString::fromStdString(tag));
        EXPECT_FALSE(states.isEmpty()) << tag;
        for (const BuiltInState& state : states)
            EXPECT_FALSE(state.hint.isEmpty()) << tag << ' ' << state.name.toStdString();
    }
    for (auto id = ids.cbegin(); id != ids.cend(); ++id) {
        const viewer::GObject* object = game.engine().objects.at(*id);
        // ASSERT rather than EXPECT, since the next line reads through the pointer. That line
        // checks that editor and player agree on which types may have children.
        ASSERT_TRUE(object) << id.key() << " did not load\n" << game.log.errors;
        EXPECT_EQ(object->carriesChildren, carriesChildren(id.key())) << id.key();
    }
    // A new wallet names no economy yet and a new word game no levels, and they say so.
    EXPECT_THAT(game.log.alerts, testing::Each(testing::StartsWith("GWallet::init")));
    // The whole log is compared, so any other error from any default object fails the test.
    EXPECT_EQ(game.log.errors, "The level file \"\" cannot be read: none is named\n");
}

TEST_P(CatalogueAndRuntime, TypesThatOnlyHoldDataAreSkipped) {
    Scene& scene = firstScene();
    for (const QString& type : kDataOnlyTypes)
        editor.addObject(scene, type, type);
    // The image comes after the skipped objects and shows that loading goes on past them.
    const int imageId = editor.addObject(scene, "image", "after").id();
    ASSERT_NO_FATAL_FAILURE(play());

    EXPECT_TRUE(game.engine().objects.at(imageId));
    // One complaint for each skipped type, four in all, and none of them an alert.
    EXPECT_EQ(QString::fromStdString(game.log.errors).count("not found"), kDataOnlyTypes.size());
    EXPECT_THAT(game.log.alerts, testing::IsEmpty());
}

TEST_P(CatalogueAndRuntime, TextsFlagsAndTheOrderOfAScriptReachTheGame) {
    Scene& scene = firstScene();
    // Holds what a writer or reader could spoil: XML markup characters, both kinds of quotes, a
    // backslash, a line break, a Cyrillic letter and a character outside the basic Unicode plane.
    const QString text = "<a> & \"b\" \\ 'я'\n😀";
    const int labelId = editor.addObject(scene, "text", "label", {{"txt", text}}).id();
    SceneObject& hidden = editor.addObject(scene, "image", "hidden", {{"x", "-12.5"}});
    hidden.setHiddenInGame(true);
    SceneObject& machine = editor.addObject(scene, "machine", "walker");
    ObjectState& state = machine.addState();
    // The innermost call runs first and each outer call takes its result, so the commands are made
    // as wait, move, wait. The name used twice shows that neither the order nor the repetition is
    // lost on the way to the game.
    state.addProperty("wait", state.addProperty("move", state.addProperty("wait")));
    ASSERT_NO_FATAL_FAILURE(play());

    EXPECT_EQ(game.object(labelId).getParam("txt"), text.toStdString());
    EXPECT_FALSE(game.object(hidden.id()).visible);
    // -12.5 has an exact value as a float, so comparing for equality is sound here.
    EXPECT_EQ(game.object(hidden.id()).x, -12.5F);
    std::vector<std::string> commands;
    for (const viewer::GDataPtr& command : game.object(machine.id()).params().findChild("st")->children())
        commands.emplace_back(command->tag());
    EXPECT_THAT(commands, testing::ElementsAre("wait", "move", "wait"));
}

// Each TEST_P above runs once per form, which makes nine runs.
INSTANTIATE_TEST_SUITE_P(Forms, CatalogueAndRuntime, testing::Values(Form::OneFile, Form::Split, Form::Build));

/// Objects as a new designer makes them, with pictures of a sample and nothing else.
class NewObjects : public testing::Test {
protected:
    // The sample is copied first, so saving never touches the source folder. ASSERT cannot be used
    // in a constructor, hence EXPECT. The screen is added last, and NewObjectsInPlay relies on
    // that to find it.
    NewObjects() {
        EXPECT_TRUE(copyFolder(test::sourceFolder() / "samples/Arcade", toPath(editor.folder / "Arcade")));
        EXPECT_TRUE(editor.storage.openProject(editor.folder / "Arcade/Arcade.ridova"));
        scene = &editor.addScene(editor.addScreen("new"), "new_scene");
    }

    /// In the tree every new object is an image at first.
    int make(const QString& type, const PropertyList& values, const PropertyList& inBlocks = {}) {
        SceneObject& object = editor.addObject(*scene, "image", type, {{"w", "0"}, {"h", "0"}});
        object.changeProperty("type", editor.sets.getPairValue(type));
        for (const Property& pair : values)
            object.changeProperty(pair.id, pair.value);
        for (const Property& pair : inBlocks)
            object.changeAddedProperty(pair.id, pair.value);
        return object.id();
    }

    /// A new entry of an object's setup.
    void add(int id, const SpecialAddress& parent, const QString& kind, const PropertyList& values) {
        SpecialData& data = *editor.layout().findObject(id)->specialData();
        const SpecialAddress added = *data.add(parent, kind);
        for (const Property& pair : values)
            EXPECT_TRUE(data.setValue(added, pair.id, pair.value));
    }

    test::TestEditor editor;
    Scene* scene = nullptr;
};

/// The same in the real player.
class NewObjectsInPlay : public NewObjects {
protected:
    // Skipping in SetUp keeps the test body from running at all.
    void SetUp() override {
        if (!test::OffscreenGl::isAvailable())
            GTEST_SKIP() << test::OffscreenGl::kAbsence;
    }
    void play() {
        // The fixture's screen is the last one, so its index is the number of screens less one:
        // with four screens, 3. It has to be set before the game starts.
        game.launch.screen = static_cast<int>(editor.layout().getScreenIds().size()) - 1;
        ASSERT_TRUE(editor.storage.saveProject(editor.storage.getProjectFilePath(), SaveMode::OneFile));
        ASSERT_TRUE(copyFolder(toPath(editor.folder / "Arcade"), game.project.path(), IfExists::Replace));
        ASSERT_TRUE(game.start()) << game.log.errors;
    }

    // The rig is built before SetUp can skip the test, so it must not ask for real pixels where
    // OpenGL is absent.
    test::GameRig game{test::OffscreenGl::isAvailable() ? test::Drawing::RealPixels : test::Drawing::Recorded};
};

TEST_F(NewObjects, AStoredOneKeepsTheMeaningOfWhatItLacks) {
    make("memory", {});
    EXPECT_EQ(scene->child(0)->value("tmOpening"), "250");
    EXPECT_TRUE(scene->child(0)->addedProperties().containsProperty("memoClassicPars"));
    ElementReader reader(editor.document.context());
    // A stored object without the attribute reads as 0, not as the 250 a new one gets, and gains
    // no blocks. Otherwise opening an old project would change how its games play.
    const auto stored = reader.readObject(*parseXml(R"(<obj id="7" type="memory" nm="old"/>)"));
    EXPECT_EQ(stored->value("tmOpening"), "0");
    EXPECT_THAT(stored->addedProperties(), testing::IsEmpty());
}

TEST_F(NewObjects, ALightBeginsWithANightAroundIt) {
    make("effect", {});
    scene->child(0)->addProperty("awl");
    EXPECT_EQ(scene->child(0)->addedProperties().value("r"), "0.2, 0.0, 0.0, 0.0");
}

TEST_F(NewObjects, AnEntryOfASetupHasItsOwnKeyInTheSavedGame) {
    make("salesmanager", {});
    make("splitmanager", {});
    SpecialData& sales = *scene->child(0)->specialData();
    SpecialData& tests = *scene->child(1)->specialData();
    QStringList numbers;
    // Every key goes into one list, whatever its manager, group or kind, so the final check
    // compares all of them with each other.
    const auto add = [&numbers](SpecialData& data, const SpecialAddress& parent, const char* kind, const char* key) {
        const SpecialAddress added = *data.add(parent, kind);
        numbers.append(data.value(added, key));
        return added;
    };
    add(tests, {}, "splitset", "id");
    add(tests, {}, "splitset", "id");
    // Group 0 gets another event after group 1 has had one, so numbering each group by itself
    // would give a key twice.
    for (const int group : {0, 0, 1, 0})
        add(sales, {{"users_group", group}}, "event", "ev_id");
    // Players may still have what was deleted.
    sales.remove(add(sales, {{"users_group", 0}}, "event", "ev_id"));
    const SpecialAddress renumbered = add(sales, {{"users_group", 0}}, "event", "ev_id");
    // The event is renumbered by hand to one above its own key: 12 would become 13. The event
    // added next, in another group, has to avoid that number too.
    numbers.append(QString::number(numbers.last().toInt() + 1));
    sales.setValue(renumbered, "ev_id", numbers.last());
    add(sales, {{"users_group", 1}}, "event", "ev_id");
    // Another clone of the project counts on from the same id.
    const int nextId = editor.document.nextId();
    for (int clone = 0; clone < 2; ++clone) {
        // Both rounds start from the same next id, as two clones would, so a key made from that id
        // alone would come out twice.
        editor.document.setNextId(nextId);
        numbers.append(sales.createBlock({{"users_group", 2}}, "event").pairs.value("ev_id"));
    }
    // removeDuplicates returns how many entries it took out, so 0 means that all keys differ.
    EXPECT_EQ(numbers.removeDuplicates(), 0) << numbers.join(' ').toStdString();
}

TEST_F(NewObjects, WhatSavedGamesKnowByItsIdKeepsThatInAMerge) {
    for (const char* type : {"timer", "progress", "counter", "hidobj"})
        EXPECT_TRUE(editor.layout().findObject(make(type, {}))->isInSavedGames()) << type;
}

TEST_F(NewObjects, WhatShowsTextsHasAFontThatComesAlongWithTheGame) {
    for (const char* type : {"text", "edit", "table"}) {
        IdList fonts;
        // Exactly one font is expected, the one with id 0, though the object was made without
        // naming any.
        getFontIds(*editor.layout().findObject(make(type, {})), fonts);
        EXPECT_THAT(fonts.list(), testing::ElementsAre(0)) << type;
    }
}

TEST_F(NewObjects, NumbersAreWrittenUntilTheyHaveDigits) {
    const auto fontOf = [&](int id) { return editor.layout().findObject(id)->value("fn"); };
    // Without a picture of digits the number is written in font 0. Once the property with the
    // digits is set, the font is empty.
    for (const auto& [type, digits] : {std::pair("counter", "res"), {"timer", "digNorm"}}) {
        EXPECT_EQ(fontOf(make(type, {})), "0");
        EXPECT_EQ(fontOf(make(type, {{digits, "341"}})), "");
    }
}

TEST_F(NewObjects, AnImageThatBecomesAnotherTypeIsThePictureThatThisHas) {
    // Every image starts at x 100. For "bs2" and "progress" x moves left by half the width, 100 -
    // 660 / 2 = -230 and 100 - 640 / 2 = -220, as their pivot is 0. The checkbox stays at 100
    // because its pivot is 320, half of 640.
    for (const auto& [type, property, image, width, x] : {std::tuple("match", "token", "341", 512, -124),
                                                          {"bs2", "res1", "341", 660, -230},
                                                          {"digitz", "cell_res", "341", 0, 100},
                                                          {"progress", "resTail", "341", 640, -220},
                                                          {"memory", "bg", "341", 600, 100},
                                                          {"checkbox", "res1", "341", 640, 100}}) {
        SceneObject& game = editor.addObject(*scene, "image", type, {{"res", "341"}, {"x", "100"}});
        game.changeProperty("type", editor.sets.getPairValue(type));
        // Depending on the type, the picture lands in an own or an added property. Joining both
        // values also fails if it is in both.
        EXPECT_EQ(game.value(property) + game.addedProperties().value(property), image) << type;
        EXPECT_EQ(game.value("res"), "");
        EXPECT_EQ(game.getW(), width);
        EXPECT_EQ(game.getX(), x);
        EXPECT_EQ(game.getPivotX(), type == QLatin1String("checkbox") ? 320 : 0);
    }
    // Tested apart from the others, because here the property keeps the name "res" and only moves
    // into an added block.
    SceneObject& shooter = editor.addObject(*scene, "image", "bs", {{"res", "2"}});
    shooter.changeProperty("type", editor.sets.getPairValue("bs"));
    EXPECT_EQ(shooter.addedProperties().value("res"), "2") << "the first bubble";
}

TEST_F(NewObjectsInPlay, AButtonAndACheckboxNeedNoImage) {
    const int button = make("button", {{"txt", "Play"}});
    const int box = make("checkbox", {{"x", "300"}});
    ASSERT_NO_FATAL_FAILURE(play());
    game.step(1000);
    game.click(645, 310);
    EXPECT_EQ(game.stateOf(box), "on");
    // Pressed and not released, so that the button is still down when its state is read.
    game.press(450, 315);
    EXPECT_EQ(game.stateOf(button), "dn");
}

TEST_F(NewObjectsInPlay, PicturesOfAnySizeFitTheCellsOfAGame) {
    make("bejewelled", {{"token", "341"}});
    make("bs2", {{"res1", "341"}});
    ASSERT_NO_FATAL_FAILURE(play());
    game.step(1000);
    const viewer::Bitmap shown = game.screenshot();
    // Counts the pixels in one column of the screenshot that are not black. In a picture 800 wide,
    // column 400 must meet a game and column 40 must stay empty.
    const auto drawnIn = [&](int column) {
        int count = 0;
        for (int y = 0; y < shown.height; ++y) {
            const std::uint8_t* pixel = shown.pixel(column, y);
            count += pixel[0] + pixel[1] + pixel[2] > 0 ? 1 : 0;
        }
        return count;
    };
    EXPECT_GT(drawnIn(shown.width / 2), 0);
    EXPECT_EQ(drawnIn(shown.width / 20), 0) << "beside both games";
}

TEST_F(NewObjectsInPlay, ButtonsUnderAndInPicturesTextsAndNumbersAct) {
    std::vector<int> buttons;
    for (const QString type : {"image", "ribbon", "text", "counter", "timer", "progress"}) {
        // Two buttons are stored per round, so the rows lie 100 apart: -300, -200, -100 and so on.
        // std::ssize keeps the sum signed; with an unsigned size the negative offset would wrap.
        const PropertyList place{{"x", "-400"}, {"y", QString::number(-300 + 50 * std::ssize(buttons))}};
        buttons.push_back(make("button", place));
        // Made after the button and at the same place, so it lies on top of it. The inner button
        // is moved 400 to the right to keep clear of the one below.
        SceneObject& above = *editor.layout().findObject(make(type, place));
        above.changeProperty(type == "image" || type == "ribbon" ? "res" : "txt", "341");
        SceneObject& inside = editor.addObject(above, "image", "in_" + type, {{"x", "400"}});
        inside.changeProperty("type", editor.sets.getPairValue("button"));
        buttons.push_back(inside.id());
    }
    ASSERT_NO_FATAL_FAILURE(play());
    game.step(1000);
    for (const int button : buttons) {
        const viewer::GVec2f place = game.object(button).localToScreen({10, 3});
        game.press(place.x, place.y);
        EXPECT_EQ(game.stateOf(button), "dn") << editor.layout().findObject(button)->getName();
        // Released before the next round, so that no button is still held when another is pressed.
        game.release(place.x, place.y);
    }
}

TEST_F(NewObjectsInPlay, AWindowCoversTheButtonsBelow) {
    std::vector<int> buttons;
    for (const bool ownPicture : {true, false}) {
        const PropertyList place{{"x", ownPicture ? "-200" : "200"}};
        const int below = make("button", place);
        SceneObject& window = *editor.layout().findObject(make("mwindow", place));
        // The picture belongs either to the window itself or to a child inside it, and both have
        // to cover the button.
        SceneObject& panel = ownPicture ? window : editor.addObject(window, "image", "panel");
        panel.changeProperty("res", "2");
        buttons.push_back(below);
    }
    ASSERT_NO_FATAL_FAILURE(play());
    game.step(1000);
    for (const int button : buttons) {
        const viewer::GVec2f place = game.object(button).localToScreen({10, 10});
        game.click(place.x, place.y);
        EXPECT_EQ(game.stateOf(button), "up");
    }
}

TEST_F(NewObjectsInPlay, ButtonsAndTextsLieInTheCellsOfATable) {
    SceneObject& table = *editor.layout().findObject(make("table", {{"x", "-400"}, {"y", "-300"}}));
    std::vector<int> cells;
    for (const char* type : {"button", "text", "button", "text"}) {
        SceneObject& cell = editor.addObject(table, "image", QString("cell%1").arg(cells.size()));
        cell.changeProperty("type", editor.sets.getPairValue(type));
        cells.push_back(cell.id());
    }
    ASSERT_NO_FATAL_FAILURE(play());
    game.step(1000);
    const viewer::GObject& around = game.object(table.id());
    for (const int id : cells) {
        // Two opposite corners of an area of 200 by 50 in each cell are converted to the table's
        // coordinates and must lie within its box.
        for (const viewer::GVec2f corner : {viewer::GVec2f{0, 0}, {200, 50}}) {
            const viewer::GVec2f inTable = game.object(id).localToParent(corner);
            EXPECT_TRUE(around.box().contains(inTable)) << id << " at " << inTable.x << ", " << inTable.y;
        }
    }
}

TEST_F(NewObjectsInPlay, AMemoShowsItsSecondCard) {
    make("memory", {}, {{"bg", "6"}, {"pict0", "340"}});
    ASSERT_NO_FATAL_FAILURE(play());
    game.step(3000);
    std::vector<viewer::Bitmap> shown;
    // A screenshot follows each click. All three must differ, so the last click may neither do
    // nothing nor bring back the first picture.
    for (const float x : {0.0F, 335.0F, 465.0F}) {
        game.click(x, 300);
        game.step(500);
        shown.push_back(game.screenshot());
    }
    EXPECT_FALSE(shown[0] == shown[1]);
    EXPECT_FALSE(shown[1] == shown[2]);
    EXPECT_FALSE(shown[0] == shown[2]);
}

TEST_F(NewObjectsInPlay, AMemoShowsItsClosedCardsUnderOtherRules) {
    const int memo = make("memory", {{"memoType", "1"}}, {{"bg", "6"}, {"pict0", "340"}});
    SceneObject& object = *scene->child(0);
    object.addProperty("memoFindOwnPars");
    for (const auto& [key, image] : {std::pair("bg", "6"), {"pict", "340"}, {"pictNeutral", "340"}})
        object.changeAddedProperty(key, image);
    ASSERT_NO_FATAL_FAILURE(play());
    game.step(2000);
    const viewer::Bitmap shown = game.screenshot();
    // Hiding the memo has to change the screen, which proves that it was drawing something before.
    game.object(memo).visible = false;
    game.step(100);
    EXPECT_FALSE(shown == game.screenshot());
}

TEST_F(NewObjectsInPlay, ATableScrollsWithinASecond) {
    const int id = make("table", {{"cols", "3"}, {"x", "200"}, {"y", "200"}});
    // The call that sets the text names only the key and not a cell, so each text is set right
    // after its cell is added.
    for (const char* text : {"three", "two", "one"}) {
        scene->child(0)->addProperty("cell");
        scene->child(0)->changeAddedProperty("txt", text);
    }
    ASSERT_NO_FATAL_FAILURE(play());
    game.step(500);
    const viewer::Bitmap before = game.screenshot();
    game.object(id).state("next");
    game.step(1000);
    const viewer::Bitmap after = game.screenshot();
    game.step(1000);
    // The table must have moved after the first 1000, and the next 1000 must change nothing more,
    // so the scrolling had ended by then.
    EXPECT_FALSE(after == before);
    EXPECT_TRUE(after == game.screenshot());
}

TEST_F(NewObjectsInPlay, AMonsterIsOnTheMapAndAnOfferComes) {
    // Makes a machine with two named states, "idle" first, so a test can tell from the state
    // whether something has acted on it.
    const auto machine = [&](const char* state) {
        const int id = make("machine", {});
        for (const char* name : {"idle", state})
            editor.layout().findObject(id)->addState().setName(name);
        return id;
    };
    const int monster = machine("hide");
    const int offer = machine("offer");
    add(make("economics", {}), {}, "monster", {{"ico", QString::number(monster)}});
    const int sales = make("salesmanager", {});
    add(sales, {{"users_group", 0}}, "event", {{"ev_obj", QString::number(offer)}, {"ev_st", "offer"}});
    ASSERT_NO_FATAL_FAILURE(play());
    game.step(500);
    game.object(sales).state("check");
    // The monster has stayed in "idle" and not gone to "hide", while the check has put the other
    // machine into "offer".
    EXPECT_EQ(game.stateOf(monster), "idle");
    EXPECT_EQ(game.stateOf(offer), "offer");
}

TEST_F(NewObjectsInPlay, AMonsterFleesFromAnItemThatThePlayerHasAndATaskWaitsForItsLocation) {
    const int economy = make("economics", {});
    const int items = make("eitems", {{"economics", QString::number(economy)}});
    const int table = make("table", {});
    const int tasks =
        make("taskorganizer", {{"economics", QString::number(economy)}, {"table", QString::number(table)}});
    const int coins = make("counter", {});
    const int needed = make("counter", {});
    SceneObject& rules = *editor.layout().findObject(economy);
    // The items and tasks name the economy and the economy names them, so it is made first and its
    // links are filled in once the others have ids.
    for (const auto& [key, id] :
         {std::pair("items", items), {"tasks", tasks}, {"cntRes1", coins}, {"cntitemn3", needed}})
        rules.changeProperty(key, QString::number(id));
    add(economy, {}, "item", {{"nm", "1"}});
    // Monster 0 names item 1 and monster 1 names none. That is why the counter of needed items
    // shows 1 for the first and 0 for the second.
    add(economy, {}, "monster", {{"item", "1"}});
    add(economy, {}, "monster", {});
    for (const int monster : {0, 1})
        add(economy, {{"monster", monster}}, "slevel", {{"res1", "5"}});
    add(economy, {}, "loc_hid", {{"n", "7"}});
    add(tasks, {}, "task", {{"id", "1"}, {"location", "0"}});
    ASSERT_NO_FATAL_FAILURE(play());
    for (const int monster : {0, 1}) {
        // The index of the monster is passed in "param", so it has to be set before the state is
        // called.
        game.object(economy).setParamInt("param", monster);
        game.object(economy).state("monster");
        EXPECT_EQ(game.object(needed).getParam("val"), monster == 0 ? "1" : "0") << "the second needs no item";
    }
    game.object(economy).setParamInt("param", 0);
    game.object(economy).state("monster_removed");
    game.object(tasks).state("generate");
    game.step(500);
    // The counter for the first resource stays at 0 although the monster's level names 5. No task
    // is counted either: the only one names location 0, while the only location entered has n 7.
    EXPECT_EQ(game.object(coins).getParam("val"), "0");
    EXPECT_EQ(game.object(tasks).getParamInt("tasks_total"), 0);
}

TEST_F(NewObjectsInPlay, EveryColourHurtsTheEnemyOfABattle) {
    const int id = make("matchbattle", {});
    ASSERT_NO_FATAL_FAILURE(play());
    auto& battle = game.object<viewer::GMatchBattle>(id);
    // Three pieces of each colour from 0 to 5 are reported as removed. The total is checked once
    // at the end, so a colour that did no harm would leave more than 440.
    for (int colour = 0; colour < 6; ++colour)
        battle.say(nullptr, viewer::battle::kRemoval, viewer::battle::removalValue(colour, 3));
    EXPECT_EQ(battle.duel().enemy.hitPoints.value, 440);
}

TEST_F(NewObjectsInPlay, PipesCanBeSolvedAlsoWithAnotherExit) {
    const int id = make("pipes", {{"res", "540"}, {"ex_x", "0"}});
    ASSERT_NO_FATAL_FAILURE(play());
    game.object(id).state("skip");
    game.step(1000);
    // The flow is worked out on a temporary board made from the game's, after "skip" has run with
    // the exit moved to 0.
    EXPECT_TRUE(viewer::pipes::PipeBoard(game.object<viewer::pipes::GPipes>(id).board()).updateFlow());
}

TEST_F(NewObjectsInPlay, ASolvedPuzzleStays) {
    const int id = make("puzzle", {{"res", "341"}, {"x", "500"}, {"y", "380"}});
    ASSERT_NO_FATAL_FAILURE(play());
    game.step(1000);
    game.object(id).state("final");
    // Time goes on after the puzzle is solved, to show that nothing takes it out of "final" again.
    game.step(3000);
    EXPECT_EQ(game.stateOf(id), "final");
}

} // namespace
} // namespace tessarine::level
