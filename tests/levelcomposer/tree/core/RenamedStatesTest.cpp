/*
 * Checks what renaming a state does to the commands that name it and to the saved list of its
 * former names. The fixture builds a door with the states "shut" and "open" inside a group, and a
 * lever whose state carries the command under test. Each test renames door states by index through
 * rename(), then looks at the lever's command, the names left over or the saved files.
 */
#include "project/model/scans/StateReferences.h"
#include "tests/support/tree/TreeRig.h"

#include <QRegularExpression>

#include <gtest/gtest.h>

namespace tessarine::level {
namespace {

using namespace test;

struct RenamedStates : TreeRig, testing::Test {
    RenamedStates() : TreeRig("Ann", Types::Shipped) {
        createSample(SaveMode::OneFile, 2);
        addObjectRow("menu/back", "group", "doors");
        addObjectRow("menu/back", "machine", "door", {{"gr", idOf("doors")}});
        for (const char* name : {"shut", "open"})
            door().addState().setName(name);
        addObjectRow("menu/back", "machine", "lever");
        lever().addState();
    }
    SceneObject& door() { return objectAt("menu/back/door"); }
    SceneObject& lever() { return objectAt("menu/back/lever"); }
    QString idOf(const QString& name) { return QString::number(objectAt("menu/back/" + name).id()); }
    QStringList rename(int state, const QString& name) {
        QStringList left;
        // The rename and the changes it makes in other objects become one step, so a single undo()
        // takes back both.
        ModelEdit::asOneStep(document.context(), [&] {
            left = renameState(door(), *door().states()[state], name, [](const SceneObject&) { return true; });
        });
        return left;
    }
    /// The files of both layouts.
    QString saved() {
        EXPECT_TRUE(storage.saveProject()) << prompts.texts().join('\n');
        return folder.read("Game/Game_L1_Global_Free.xml") + folder.read("Game/Game_L2_Global_Free.xml");
    }
};

TEST_F(RenamedStates, AreFollowedByWhatIsGivenToAParameterButNotForAWholeGroup) {
    addObjectRow("menu/back", "globaltimer", "timer", {{"obj", idOf("door")}});
    struct Case {
        const char* object;
        const char* parameter;
        const char* value;
        bool isLeft = false;
    };
    // The value is what the command should hold once "open" has become "wide". It follows for the
    // door and for the timer that points to it, but not for the lever's own states; for the group
    // it stays and is reported.
    const Case cases[] = {{"door", "state", "wide"},      {"timer", "st", "wide"},    {"door", "word", "open"},
                          {"timer", "paramName", "open"}, {"lever", "state", "open"}, {"doors", "state", "open", true},
                          {"doors", "nothing", "open"}};
    for (const auto& [object, parameter, value, isLeft] : cases) {
        const PropertyList command =
            SpecialBlock{"set", {{"obj", idOf(object)}, {"par", parameter}, {"val", "open"}}}.toPairs();
        lever().states()[0]->setAddedProperties(command);
        EXPECT_EQ(!rename(1, "wide").isEmpty(), isLeft) << object << parameter;
        EXPECT_EQ(lever().states()[0]->addedProperties().value("val"), value) << object << parameter;
        // Only the rename is undone, so the lever must have its command back as it was set above.
        project.undo();
        EXPECT_EQ(lever().states()[0]->addedProperties(), command);
    }
    lever().states()[0]->setAddedProperties(SpecialBlock{"set", {{"obj", idOf("doors")}, {"st", "open"}}}.toPairs());
    EXPECT_EQ(rename(1, "wide").join(' '), "back/lever");
}

TEST_F(RenamedStates, LeaveTheirFormerNamesToNoNewState) {
    const QString name = door().addState().getName();
    lever().states()[0]->setAddedProperties(SpecialBlock{"set", {{"obj", idOf("door")}, {"st", name}}}.toPairs());
    EXPECT_TRUE(rename(2, "wide").isEmpty());
    EXPECT_NE(door().addState().getName(), name);
    // Index 3 is the state just added; renaming it must leave the former name with index 2.
    EXPECT_TRUE(rename(3, "gone").isEmpty());
    EXPECT_EQ(door().states()[2]->value(kFormerNames), name);
}

TEST_F(RenamedStates, KeepTheNamesThatPlayersMayHaveSaved) {
    lever().states()[0]->setAddedProperties(SpecialBlock{"set", {{"obj", idOf("door")}, {"st", "open"}}}.toPairs());
    for (const char* sync : {"1", "0"}) {
        door().changeProperty("sync", sync);
        const QString before = saved();
        // The steps build on each other. In the third, state 0 takes the name "wide", so "ajar" no
        // longer lists it; in the fourth, state 1 is "open" again and lists only "ajar".
        const std::tuple<int, QString, QString> steps[] = {
            {1, "wide", R"(<st id="shut"/><st id="wide" was="open"/>)"},
            {1, "ajar", R"(<st id="shut"/><st id="ajar" was="open,wide"/>)"},
            // Nothing has named "shut".
            {0, "wide", R"(<st id="wide"/><st id="ajar" was="open"/>)"},
            {1, "open", R"(<st id="wide"/><st id="open" was="ajar"/>)"},
        };
        for (const auto& [state, name, states] : steps) {
            rename(state, name);
            // Line breaks and indentation before a tag are removed so that the states match as one
            // string, expected once for each of the two layouts.
            EXPECT_EQ(saved().remove(QRegularExpression("\\s+(?=<)")).count(states), 2) << sync << name;
        }
        // Four renames were four steps; the change of "sync" came before the first save and stays.
        for (int step = 0; step < 4; ++step)
            project.undo();
        EXPECT_TRUE(saved() == before) << sync;
    }
    rename(1, "wide");
    EXPECT_EQ(door().states()[1]->value(kFormerNames), "open");
    EXPECT_EQ(door().addState(door().states()[1]->clone()).value(kFormerNames), "") << "a copy";

    // The game has what an economy leads to enter states of its own.
    addObjectRow("menu/back", "globaltimer", "timer", {{"obj", idOf("door")}});
    // No command names "shut", and the third step above kept no trace of it; with a timer that
    // points to the door it is kept.
    rename(0, "hidden");
    EXPECT_EQ(door().states()[0]->value(kFormerNames), "shut");
}

} // namespace
} // namespace tessarine::level
