/*
 * Checks the blocks of special data that some object types carry: addressing and moving them,
 * their flat form as property pairs, their XML form and undoable edits. Each test makes an object
 * in the rig's scene and works on the data that object owns, mostly through read, which parses a
 * fragment, and written, which gives it back as one line to compare. ObjectStat and ObjectIsomap
 * are wrappers over the same blocks, so changes made through the map show up in the data of its
 * object.
 */
#include "common/formats/xml/XmlText.h"
#include "project/model/special/ObjectStat.h"
#include "project/objects/ObjectIsomap.h"
#include "project/objects/SpecialXml.h"
#include "tests/support/model/ModelRig.h"

namespace tessarine::level {
namespace {

using testing::ElementsAre;

struct SpecialDataTest : testing::Test, test::ModelRig {
    // Each call adds another object to the scene, so data from an earlier call stays separate. The
    // first one made is scene->child(0).
    SpecialData& dataOf(const QString& type) { return *addObject(*scene, context.createID(), type).specialData(); }

    SpecialData& read(const QString& type, const QByteArray& xml) {
        // The wrapper gives a fragment with several elements a single root. It also owns the
        // elements whose pointers are collected below, so these are valid only until this function
        // returns.
        const auto object = parseXml("<obj>" + xml + "</obj>");
        std::vector<const XmlElement*> elements;
        for (const auto& child : object->children())
            elements.push_back(child.get());
        SpecialData& data = dataOf(type);
        readSpecialData(data, elements);
        return data;
    }

    static QByteArray written(const SpecialData& data, SpecialXmlOptions options = {}) {
        QByteArray xml;
        for (const auto& element : writeSpecialData(data, options))
            xml += toXml(*element, {.indent = -1, .declaration = false}).trimmed();
        return xml;
    }
};

TEST_F(SpecialDataTest, BlocksAreBuiltFromTheCatalogueAndCountedByKind) {
    SpecialData& data = dataOf("effect");
    data.add({}, "C");
    const SpecialAddress first = *data.add({}, "A");
    data.add(first, "unknown");
    // The index counts blocks of the same kind under the same parent, so A has index 0 although C
    // was added before it.
    EXPECT_EQ(first, (SpecialAddress{{"A", 0}}));
    // A known kind starts with the defaults of the catalogue. An unknown one is accepted too, but
    // gets only the name "undefined". A value of "b" opens a block and "e" closes it.
    EXPECT_EQ(data.block(first)->toPairs(), (PropertyList{{"A", "b"},
                                                          {"nm", "First"},
                                                          {"p", "0"},
                                                          {"on", "1"},
                                                          {"q", ""},
                                                          {"unknown", "b"},
                                                          {"nm", "undefined"},
                                                          {"unknown", "e"},
                                                          {"A", "e"}}));

    const PropertyList before = data.addedProperties();
    // The three addresses are an index past the end, a negative one and a child that does not
    // exist. Since every call must return false, the || never stops early and all four are tried.
    for (const SpecialAddress& nowhere :
         {SpecialAddress{{"A", 1}}, SpecialAddress{{"A", -1}}, first + SpecialAddress{{"B", 0}}}) {
        EXPECT_FALSE(data.add(nowhere, "B") || data.remove(nowhere) || data.move(nowhere, 0) ||
                     data.rename(nowhere, "x"));
        EXPECT_EQ(data.value(nowhere, "p"), "");
    }
    EXPECT_FALSE(data.setValue({{"C", 0}}, "p", "1"));
    EXPECT_EQ(data.addedProperties(), before);
    // Neither the refused calls nor the successful add calls above are recorded for undo.
    EXPECT_TRUE(history.edits.empty());
}

TEST_F(SpecialDataTest, BlocksMoveBeforeARowOfTheOldOrder) {
    // The target is the row, counted before the move, that the block goes in front of. Moving x
    // from 0 to 2 puts it before z and gives "yxz", 3 means the end, and 1 to 1 or 1 to 2 changes
    // nothing. Row 4 lies past the end and is refused.
    const std::tuple<int, int, const char*> cases[] = {{0, 3, "yzx"}, {2, 0, "zxy"}, {0, 2, "yxz"},
                                                       {1, 1, "xyz"}, {1, 2, "xyz"}, {0, 4, "xyz"}};
    for (const auto& [from, to, expected] : cases) {
        SpecialData& data = dataOf("effect");
        // Every block is inserted at the front, so naming them z, y, x gives the starting order x,
        // y, z.
        for (const char* name : {"z", "y", "x"})
            data.rename(*data.add({}, "A", 0), name);
        data.move({{"A", from}}, to);
        QString names;
        for (int index = 0; index < 3; ++index)
            names += data.blockName({{"A", index}});
        EXPECT_EQ(names, expected) << from << " to " << to;
    }
}

TEST_F(SpecialDataTest, ValuesThatLookLikeMarkersSurviveTheFlatForm) {
    // In the flat form "b" and "e" also mark where a block begins and ends. Only the definitions
    // passed to fromPairs can tell that q="b" is a value here.
    SpecialData& data = read("effect", R"(<A nm="b" q="b"><B nm="e" q="e"/></A><A q="e"/>)");
    EXPECT_EQ(SpecialBlock::fromPairs(data.addedProperties(), data.definitions()), data.blocks());
}

TEST_F(SpecialDataTest, XmlKeepsWhatItDoesNotKnowAndOmitsOnlySafeDefaults) {
    const QByteArray xml = R"(<A nm="n" on="1" later="7"><B nm="Second" img="3"/><novel k="v"><deep/></novel></A>)";
    SpecialData& data = read("effect", xml);
    EXPECT_FALSE(document.isModified());
    // The XML has no "p", so it reads as the default 0 and is left out again on writing. "on" is
    // written although 1 is its default.
    EXPECT_EQ(data.value({{"A", 0}}, "p"), "0");
    EXPECT_EQ(written(data), xml);

    // An empty value or name differs from the defaults "0" and "First". It must be written, or
    // reading would bring the default back.
    data.setValue({{"A", 0}}, "p", "");
    data.rename({{"A", 0}}, "");
    EXPECT_EQ(read("effect", written(data)).blocks(), data.blocks());
}

TEST_F(SpecialDataTest, ASalesManagerGetsBackItsMissingGroups) {
    SpecialData& data =
        read("salesmanager", R"(<users_group _nm_="Mine" _gr_id_="cheating" t_days_min="2"/><users_group/>)");
    // Two groups are read and five are added behind them. The second element has no id and becomes
    // "default_group".
    ASSERT_EQ(data.blocks().size(), 7u);
    EXPECT_EQ(data.value({{"users_group", 1}}, "_gr_id_"), "default_group");
    EXPECT_EQ(data.value({{"users_group", 6}}, "_gr_id_"), "paying_playing");
    EXPECT_TRUE(written(data).contains(R"(_nm_="Mine")"));
    EXPECT_TRUE(written(data, {.forExport = true}).startsWith(R"(<users_group _gr_id_="cheating" t_days_min="2"/>)"));
}

TEST_F(SpecialDataTest, StatisticsLieInOneElementAndKeepTheirNamesApart) {
    const QByteArray xml =
        R"(<events><event name="a" folder="4"><param param_name="p"/></event><event name="c" folder="0"/></events>)";
    const SpecialData& data = read("stat", xml);
    EXPECT_EQ(written(data), xml);

    const ObjectStat stat(data);
    EXPECT_EQ(ObjectStat::groupOf(data.blocks().back()), 1);
    EXPECT_TRUE(stat.isEventNameUnique("a", 0) && stat.isParamNameValid("p", 1));
    // The number is the event left out of the comparison: "a" is unique for event 0, which bears
    // it, but not for event 1. For a parameter it is the event that would receive it, so "p" is
    // refused in 0 and accepted in 1.
    EXPECT_FALSE(stat.isEventNameUnique("a", 1));
    EXPECT_FALSE(stat.isParamNameValid("p", 0) || stat.isParamNameValid("t_log_ses", 1));
}

TEST_F(SpecialDataTest, OnlyProjectFilesKeepTheNameOfAGlobalParameter) {
    const SpecialData& data = read("stat", R"(<events><event _nm_="e"/><globalparam _nm_="Coins"/></events>)");
    // The event loses its _nm_ in the project file already, while the global parameter loses it
    // only on export.
    EXPECT_EQ(written(data), R"(<events><event/><globalparam _nm_="Coins"/></events>)");
    EXPECT_EQ(written(data, {.forExport = true}), "<events><event/><globalparam/></events>");
}

TEST_F(SpecialDataTest, ARecordedEditFollowsItsBlockAndEndsWithIt) {
    SpecialData& data = read("effect", R"(<A p="1"/><A p="2"/>)");
    data.setValueUndoably({{"A", 0}}, "p", "7");
    // The edited block is now second, behind the one with 2. Replacing all properties afterwards
    // rebuilds the data from its flat form, and undo must still find the right block and turn its
    // 7 back into 1.
    data.move({{"A", 0}}, 2);
    PropertyList remapped = data.addedProperties();
    remapped.setValue("q", "new");
    data.setAddedProperties(remapped);

    ASSERT_EQ(history.edits.size(), 1u);
    history.edits.back().undo();
    EXPECT_EQ(data.value({{"A", 0}}, "p") + data.value({{"A", 1}}, "p"), "21");

    // An equal copy takes the place of the edited block. Redo must not touch the copy, so the
    // values remain 2 and 1.
    data.insert({}, *data.block({{"A", 1}}));
    data.remove({{"A", 1}});
    history.edits.back().redo();
    EXPECT_EQ(data.value({{"A", 0}}, "p") + data.value({{"A", 1}}, "p"), "21");
}

TEST_F(SpecialDataTest, CrossroadsFollowTheNodesThatAreDeleted) {
    ObjectIsomap map(read("isomap", R"(<crossroad n="4" nodes="0,1,2,5,"/><crossroad n="1" nodes="0"/>
                                       <crossroad n="0" nodes="3,1"/><crossroad n="2" nodes=" 0,x "/>)"));
    // Without nodes 1 and 3 the later ones move down: 2 becomes 1, 4 becomes 2 and 5 becomes 3, so
    // the first crossroad turns into 2 with "0,1,3,". The second stood on node 1 and the third has
    // no nodes left, so both go. The last only changes its number, and its odd list is kept as
    // written.
    map.followDeletedNodes({1, 3});
    EXPECT_THAT(map.getCrossroads(), ElementsAre(CrossroadInfo{2, "0,1,3,"}, CrossroadInfo{1, " 0,x "}));
}

TEST_F(SpecialDataTest, AnIsometricMapReplacesItsGraphAndKeepsItsCrossroads) {
    ObjectIsomap stored(read("isomap", R"(<node nm="A" x="1.5"/><edge n1="0"/><crossroad n="0" nodes="1,2"/>)"));
    // A missing coordinate reads as 0, but a missing end of an edge as -1, because 0 is a valid
    // node.
    EXPECT_THAT(stored.getNodes(), ElementsAre(GraphNode{"A", 1.5, 0}));
    EXPECT_THAT(stored.getEdges(), ElementsAre(GraphEdgeInfo{0, -1}));

    const QList<GraphNode> nodes = {{"b", 12.5, 10}, {"e", -3, 0}};
    const QList<GraphEdgeInfo> edges = {{0, 1, 2, 3, "12.5,10,4,5,-3,0"}};
    stored.setGraph(nodes, edges);
    // Writing from the object in the scene shows that setGraph changed its data and not a copy.
    // The nodes are called "b" and "e" to look like block markers once more.
    const ObjectIsomap reread(read("isomap", written(*scene->child(0)->specialData())));
    EXPECT_EQ(reread.getNodes(), nodes);
    EXPECT_EQ(reread.getEdges(), edges);
    EXPECT_THAT(reread.getCrossroads(), ElementsAre(CrossroadInfo{0, "1,2"}));
}

} // namespace
} // namespace tessarine::level
