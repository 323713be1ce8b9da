#include "levelcomposer/history/LogHistoryManager.h"
#include "tests/support/model/ModelRig.h"

namespace tessarine::level {
namespace {

class History : public testing::Test, public test::ModelRig {
protected:
    History() {
        document.folderTree().matchScreens({screen->id()});
        manager.log().setFolder(folder / "logs");
        manager.startLog("Demo");
    }

    /// On Windows its lines end as those of other logs there.
    [[nodiscard]] QString logText() const {
        return QString(folder.read("logs/Demo__20200305-140709.log")).remove('\r');
    }
    void remove(PropertyOwner& item, PropertyOwner& parent) {
        const TreePlace place{&parent, structure.rowOf(item, parent)};
        manager.addEntry(TreeEdit::deleted(structure.take(item, parent), place));
    }

    test::QtTemporaryFolder folder;
    test::ManualClock clock;
    ProjectStructure structure{document};
    LogHistoryManager manager{structure, clock, 3};
    SceneObject& object = addObject(*scene, 17, "image", {{"x", "100"}, {"y", "200"}});
};

TEST_F(History, ARunOfChangesToOneValueIsOneStep) {
    object.setX(150);
    object.setY(250);
    object.setZ(10);
    object.setZ(20);
    ASSERT_EQ(manager.undoList().size(), 2U);

    ASSERT_TRUE(manager.undoAction() && manager.undoAction());
    EXPECT_FALSE(manager.undoAction());
    EXPECT_EQ(QPointF(object.getX(), object.getY()), QPointF(100, 200));
    ASSERT_TRUE(manager.redoAction() && manager.redoAction());
    EXPECT_EQ(QPointF(object.getX(), object.getY()), QPointF(150, 250));
    EXPECT_EQ(object.getZ(), 20);

    document.resetModified();
    object.setZ(30);
    object.setZ(40);
    ASSERT_TRUE(manager.undoAction());
    EXPECT_EQ(object.getZ(), 20) << "what was saved";
}

TEST_F(History, AGestureIsOneStepHoweverLongAndMergesWithNothing) {
    object.setX(110);
    manager.recordAsOneStep([&] {
        for (int step = 1; step <= 3; ++step) {
            object.setX(static_cast<float>(110 + step));
            object.setZ(static_cast<float>(step));
        }
    });
    ASSERT_TRUE(manager.undoAction());
    EXPECT_EQ(QPointF(object.getX(), object.getZ()), QPointF(110, 0));
    ASSERT_TRUE(manager.redoAction());
    object.setZ(9);
    ASSERT_TRUE(manager.undoAction());
    EXPECT_EQ(QPointF(object.getX(), object.getZ()), QPointF(113, 3));
}

TEST_F(History, WhatIsTakenBackLeavesNoStep) {
    manager.recordAsOneStep([&] {
        object.setX(110);
        object.setY(210);
    });
    object.setZ(1);
    manager.recordAsOneStep([&] { object.setX(120); });
    manager.takeBack([&] { object.changeProperty("x", "110"); });
    EXPECT_EQ(manager.undoList().size(), 2U);
    manager.takeBack([&] {
        object.setX(100);
        object.setY(200);
    });
    ASSERT_TRUE(manager.undoAction());
    EXPECT_EQ(object.getZ(), 0);
    EXPECT_TRUE(manager.undoList().empty());
}

TEST_F(History, WhatIsTriedOutAndTakenBackLeavesTheRedoListAsItWas) {
    const auto tryOut = [&] { manager.tryOut([&] { object.setX(110); }, false); };
    const auto takeBack = [&] { manager.recordAsOneStep([&] { manager.takeBack([&] { object.setX(100); }); }); };
    object.setZ(1);
    manager.undoAction();
    tryOut();
    EXPECT_TRUE(manager.redoList().empty());
    takeBack();
    ASSERT_TRUE(manager.redoAction());
    EXPECT_EQ(object.getZ(), 1);

    manager.undoAction();
    tryOut();
    object.setY(11);
    takeBack();
    EXPECT_TRUE(manager.redoList().empty());
    ASSERT_TRUE(manager.undoAction() && manager.undoAction() && manager.undoAction());
    EXPECT_EQ(QPointF(object.getX(), object.getY()), QPointF(100, 200));
}

TEST_F(History, OnlyANewEditEmptiesTheRedoList) {
    object.changeProperty("x", "150");
    manager.undoAction();
    manager.record({&object, ObjectMoved{{"150", "200"}, {"100", "200"}}});
    {
        const LogHistoryManager::Pause pause(manager);
        object.setZ(5);
    }
    EXPECT_EQ(manager.redoList().size(), 1U);
    EXPECT_TRUE(manager.undoList().empty());
    object.setZ(6);
    EXPECT_TRUE(manager.redoList().empty());
}

TEST_F(History, TrimmingFreesWhatTheOldestEntryDeletedAndKeepsTheOthers) {
    const QPointer<SceneObject> deleted = &addObject(*scene, 18);
    deleted->setZ(1);
    remove(*deleted, *scene);
    for (const char* id : {"x", "z", "w"})
        object.changeProperty(id, "7");
    EXPECT_TRUE(deleted);
    object.changeProperty("h", "7");
    EXPECT_FALSE(deleted);
    EXPECT_EQ(manager.undoList().size(), 4U);
}

TEST_F(History, AllThatWasUndoneCanBeRedone) {
    const QStringList ids{"x", "z", "w", "h"};
    for (const QString& id : ids)
        object.changeProperty(id, "7");
    const std::size_t steps = manager.undoList().size();
    while (manager.undoAction()) {
    }
    while (manager.redoAction()) {
    }
    EXPECT_EQ(manager.undoList().size(), steps);
    EXPECT_EQ(object.value(ids.last()), "7");
}

TEST_F(History, ACommandIsOneStepAndKeptWholeHoweverLarge) {
    object.setZ(1);
    manager.recordAsOneStep([&] {
        for (int id = 20; id < 30; ++id)
            remove(addObject(*scene, id), *scene);
    });
    object.setZ(2);
    ASSERT_EQ(manager.undoList().size(), 3U);
    ASSERT_TRUE(manager.undoAction() && manager.undoAction() && manager.undoAction());
    EXPECT_EQ(scene->childCount(), 11);
    EXPECT_EQ(object.getZ(), 0);
    ASSERT_TRUE(manager.redoAction() && manager.redoAction());
    EXPECT_EQ(scene->childCount(), 1);
}

TEST_F(History, ForgetsEverythingWhenAnItemIsDestroyedOrTheLayoutChanges) {
    scene->setZ(1);
    object.setZ(1);
    scene->removeChild(&object);
    EXPECT_TRUE(manager.undoList().empty());

    scene->setZ(2);
    document.changeLayout(addLayout("other"));
    EXPECT_TRUE(manager.undoList().empty());
}

TEST_F(History, WhateverAPanelEditsCanBeUndone) {
    SceneObject& machine = addObject(*scene, 18, "machine");
    ObjectState& state = machine.addState();
    for (const auto& [item, id] : {std::pair<PropertyOwner*, QString>{screen, "nm"}, {scene, "w"}, {&state, "id"}}) {
        const QString before = item->value(id);
        item->changeProperty(id, "7");
        ASSERT_TRUE(manager.undo(item == &state ? &machine : nullptr)) << id;
        EXPECT_EQ(item->value(id), before) << id;
    }
    machine.addState();
    machine.moveStateRight(0);
    EXPECT_EQ(machine.indexOfState(&state), 1);
    ASSERT_TRUE(manager.undo(&machine));
    EXPECT_EQ(machine.indexOfState(&state), 0);
}

TEST_F(History, TheStatesEditorPlaysOnlyItsOwnEdits) {
    SceneObject& machine = addObject(*scene, 18, "machine");
    object.setZ(1);
    machine.addState();
    EXPECT_FALSE(manager.undo(&object)) << "whose editor does not show the other's states";
    EXPECT_TRUE(manager.undo(&machine));
    EXPECT_TRUE(machine.states().empty());
    EXPECT_FALSE(manager.undo(&machine));
    EXPECT_EQ(object.getZ(), 1);
    EXPECT_FALSE(manager.redo(&object));
    EXPECT_TRUE(manager.redo(&machine));
    manager.clear();
    object.changeProperty("type", sets.getPairValue("mwindow"));
    ASSERT_EQ(object.states().size(), 2U);
    EXPECT_FALSE(manager.undo(&object)) << "which would take the editor away";
}

TEST_F(History, WhatWasMadeInAnEditorOfSpecialDataGoesOnlyWhenTheUserSaysSo) {
    const auto add = [&](PropertyOwner& item, PropertyOwner& parent) {
        manager.addEntry(TreeEdit::added(item, {&parent, structure.rowOf(item, parent)}));
    };
    const std::pair<const char*, std::function<SceneObject&()>> cases[] = {
        {"type",
         [&]() -> SceneObject& {
             object.changeProperty("type", sets.getPairValue("effect"));
             return object;
         }},
        {"object",
         [&]() -> SceneObject& {
             SceneObject& added = addObject(*scene, 20, "effect");
             add(added, *scene);
             return added;
         }},
        {"screen",
         [&]() -> SceneObject& {
             Screen& added = addScreen(21);
             document.folderTree().matchScreens({screen->id(), 21});
             SceneObject& inner = addObject(addObject(addScene(added, 22), 23), 24, "effect");
             add(added, *layout);
             return inner;
         }},
    };
    for (const auto& [name, make] : cases) {
        SceneObject& made = make();
        EXPECT_TRUE(manager.undoAction() && manager.redoAction() && prompts.shown.empty()) << name;
        made.specialData()->add({}, "A");
        EXPECT_FALSE(manager.undoAction()) << name;
        EXPECT_EQ(made.specialData()->blocks().size(), 1U) << name;
        prompts.answers = {Answer::Yes};
        EXPECT_TRUE(manager.undoAction() && manager.redoAction()) << name;
        EXPECT_EQ(made.specialData()->blocks().size(), 1U) << name;
        prompts.shown.clear();
    }
}

TEST_F(History, LogsEachChangeAndClosesOnce) {
    object.setX(150);
    object.setX(160);
    manager.record({&object, BlockContentChanged{4, "move", {Property{"a", "1"}}, {{"a", "2"}, {"b", "%1"}}}});
    remove(object, *scene);
    manager.stopLog();
    manager.stopLog();
    EXPECT_EQ(logText(),
              "LOG IS STARTED AT 14:07:09 05.03.2020  --  HAVE FUN!\n\n"
              "14:07:09 ::  action: 9(moveObject) Object: 17 (o17) - moved from <100:200> to <150:200>\n"
              "14:07:09 ::  action: 9(moveObject) Object: 17 (o17) - moved from <150:200> to <160:200>\n"
              "14:07:09 ::  action: 17(addedPropListChanged) Object: 17 (o17) - added property list changed (4:move)\n"
              " From:\t\tTo:\n5:a=1\t5:a=2\n\t6:b=%1\n"
              "14:07:09 ::  action: 1(deleteObject) Object: 17 (o17) deleted from parent 2 (" +
                  scene->getName() + ")\n14:07:09 ::  LOG IS OVER --  GOOD DAY SIR!\n");
}

TEST_F(History, WorksWithoutALogFile) {
    manager.log().setFolder(folder.write("file", "") + "/logs");
    EXPECT_FALSE(manager.startLog("Demo"));
    object.setX(1);
    EXPECT_TRUE(manager.undoAction());
}

TEST_F(History, LogsABlocksParametersWhenItComesAndAllItsPairsWhenItGoes) {
    const PropertyList block{{"move", "b"}, {"tx", "5"}, {"move", "e"}};
    manager.record({&object, BlockAdded{4, block}});
    manager.record({&object, BlockDeleted{4, block}});
    manager.stopLog();
    const QString log = logText();
    EXPECT_TRUE(log.contains("add new property <4:move> with values:\n   5: tx = 5\n14")) << log;
    EXPECT_TRUE(log.contains("with values:\n   4: move = b\n   4: tx = 5\n   4: move = e\n")) << log;
}

} // namespace
} // namespace tessarine::level
