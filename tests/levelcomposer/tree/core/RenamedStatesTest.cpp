#include "project/model/scans/StateReferences.h"
#include "tests/support/tree/TreeRig.h"

#include <gtest/gtest.h>

namespace tessarine::level {
namespace {

using namespace test;

struct RenamedStates : TreeRig, testing::Test {
    RenamedStates() : TreeRig("Ann", Types::Shipped) {
        createSample();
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
        ModelEdit::asOneStep(document.context(), [&] {
            left = renameState(door(), *door().states()[state], name, [](const SceneObject&) { return true; });
        });
        return left;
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
    const Case cases[] = {{"door", "state", "wide"},      {"timer", "st", "wide"},    {"door", "word", "open"},
                          {"timer", "paramName", "open"}, {"lever", "state", "open"}, {"doors", "state", "open", true},
                          {"doors", "nothing", "open"}};
    for (const auto& [object, parameter, value, isLeft] : cases) {
        const PropertyList command =
            SpecialBlock{"set", {{"obj", idOf(object)}, {"par", parameter}, {"val", "open"}}}.toPairs();
        lever().states()[0]->setAddedProperties(command);
        EXPECT_EQ(!rename(1, "wide").isEmpty(), isLeft) << object << parameter;
        EXPECT_EQ(lever().states()[0]->addedProperties().value("val"), value) << object << parameter;
        project.undo();
        EXPECT_EQ(lever().states()[0]->addedProperties(), command);
    }
    lever().states()[0]->setAddedProperties(SpecialBlock{"set", {{"obj", idOf("doors")}, {"st", "open"}}}.toPairs());
    EXPECT_EQ(rename(1, "wide").join(' '), "back/lever");
}

} // namespace
} // namespace tessarine::level
