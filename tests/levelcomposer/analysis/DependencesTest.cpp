/*
 * Checks how the references from and to an object are arranged on rings, listed in trees and drawn
 * as a graph that answers to the mouse. The RadialLayout tests work on nodes built by hand,
 * without a window. The Dependences tests open the dialog on btnPlay, start further searches
 * through its fields, read the trees as one line of text and aim at nodes by their coordinates in
 * the graph.
 */
#include "levelcomposer/analysis/RadialLayout.h"
#include "levelcomposer/analysis/ui/dependences/ObjectDependenceDialog.h"
#include "tests/levelcomposer/analysis/AnalysedProject.h"

#include <QLineEdit>

namespace tessarine::level {
namespace {

using testing::ElementsAre;

// Ids count up from 0 in the order of insertion, so a test can see from them how the layout has
// rearranged the children.
DependenceNode& addChildren(DependenceNode& node, int count) {
    for (int id = 0; id < count; ++id)
        node.children.push_back(std::make_unique<DependenceNode>(DependenceNode{.id = id}));
    return node;
}

// std::invoke accepts both a member pointer and a function such as distanceOf. Rounding lets
// floating-point values be compared as whole numbers.
template <typename Read>
std::vector<int> ofChildren(const DependenceNode& node, Read read) {
    std::vector<int> values;
    for (const auto& child : node.children)
        values.push_back(qRound(static_cast<double>(std::invoke(read, *child))));
    return values;
}

double distanceOf(const DependenceNode& node) {
    return QLineF({}, node.position).length();
}

TEST(RadialLayout, SpreadsTheFirstRingInWholeDegreesForAsLongAsThereAreEnough) {
    DependenceNode seven, forty, crowd;
    layoutRadially(addChildren(seven, 7));
    layoutRadially(addChildren(forty, 40));
    layoutRadially(addChildren(crowd, 720));
    // 360 / 7 is 51.4, cut to 51 whole degrees, so the last of the seven stands at 6 x 51 = 306.
    EXPECT_THAT(ofChildren(seven, &DependenceNode::angle), ElementsAre(0, 51, 102, 153, 204, 255, 306));
    // A ring of radius 381.97 gives 40 nodes 60 units of its length each: 40 x 60 / 2π.
    EXPECT_NEAR(distanceOf(*forty.children[3]), 381.97, 0.01);
    // Whole degrees run out above 360 nodes. With 720 the step is half a degree, and the last
    // stands at 719 x 0.5.
    EXPECT_FLOAT_EQ(crowd.children.back()->angle, 359.5F);
}

TEST(RadialLayout, KeepsHeavyBranchesApartAndStaggersCrowdedOnes) {
    DependenceNode root;
    addChildren(root, 5);
    addChildren(*root.children[3], 3);
    addChildren(*root.children[4], 2);
    layoutRadially(root);
    // The two nodes with children, 3 and 4, are moved apart, with 2 and 0 between them on one side
    // and 1 on the other.
    EXPECT_THAT(ofChildren(root, &DependenceNode::id), ElementsAre(3, 2, 0, 4, 1));
    EXPECT_THAT(ofChildren(root, &DependenceNode::sectorStart), ElementsAre(-45, 54, 126, 171, 270));
    EXPECT_THAT(ofChildren(*root.children[0], &DependenceNode::angle), ElementsAre(-45, 0, 45));
    // The three children of the fuller branch alternate between two distances, while the two of
    // the other branch share one.
    EXPECT_THAT(ofChildren(*root.children[0], distanceOf), ElementsAre(700, 500, 700));
    EXPECT_THAT(ofChildren(*root.children[3], distanceOf), ElementsAre(600, 600));
}

class Dependences : public AnalysedProject {
protected:
    Dependences() {
        // The action looks at the current object, so the selection has to come first.
        project().select(&object("btnPlay"));
        trigger(Action::FindObjectDependences);
    }

    ObjectDependenceGraph& graph() const { return window.findChild<ObjectDependenceDialog*>()->graph(); }
    // treeWidget lists what the object refers to, treeWidget_2 what refers to it.
    QTreeWidget& list(const char* name = "treeWidget") const { return *window.findChild<QTreeWidget*>(name); }
    void search(const QString& id, int depth) {
        shown<QLineEdit>("objectID").setText(id);
        shown<QSpinBox>("searchDepth").setValue(depth);
        click("findDependence");
    }
    // Writes an item's children in brackets after its text. The invisible root has no text, so a
    // tree begins with its bracket, as in "(Objects(sky))", and an empty tree gives an empty
    // string.
    static QString describe(const QTreeWidgetItem& item) {
        QStringList below;
        for (int row = 0; row < item.childCount(); ++row)
            below << describe(*item.child(row));
        return item.text(0) + (below.isEmpty() ? QString() : QString('(' + below.join(' ') + ')'));
    }
    QString rows(const char* name = "treeWidget") const { return describe(*list(name).invisibleRootItem()); }
};

TEST_F(Dependences, AreListedAndDrawnAndLeadToTheirObjects) {
    EXPECT_EQ(rows(), "(Objects(sky) Resources(coin))");
    EXPECT_EQ(rows("treeWidget_2"), "(<none>)");
    ASSERT_EQ(graph().root().children.size(), 2u);
    EXPECT_EQ(graph().root().children[0]->position.toPoint(), QPoint(300, 0));
    EXPECT_EQ(graph().root().children[1]->position.toPoint(), QPoint(-300, 0));

    emit list("treeWidget_2").itemDoubleClicked(list("treeWidget_2").topLevelItem(0), 0);
    emit list().itemDoubleClicked(list().topLevelItem(1)->child(0), 0);
    EXPECT_EQ(currentName(), "btnPlay");
    emit list().itemDoubleClicked(list().topLevelItem(0)->child(0), 0);
    EXPECT_EQ(currentName(), "sky");

    search(idOf("sky"), 1);
    EXPECT_EQ(rows("treeWidget_2"), "(btnPlay)");
    search(idOf("hud"), 1);
    EXPECT_EQ(rows() + rows("treeWidget_2"), "");
    EXPECT_EQ(graph().boundingRect(), QRectF(-7.5, -7.5, 15, 15));

    // No resource has id 70, hence the <unknown> row. The scene hud lists it because the
    // references of the objects in a scene count as its own.
    object("Btn2").setPropertyValueSilently("snd", "70");
    project().select(&object("hud"));
    trigger(Action::FindObjectDependences);
    EXPECT_EQ(rows(), QString("(Resources(coin <unknown>) Texts(text%1))").arg(greeting));
    click("checkBox_fRes");
    search(idOf("btnPlay"), 2);
    EXPECT_EQ(rows(), "(Objects(sky))");
}

TEST_F(Dependences, AGraphLargerThanItsViewIsMadeSmallerUntilSomebodyZooms) {
    // sky lies at -300 in full size, so meeting it at -150 means that the graph is drawn at half
    // size.
    const auto skyIsAt = [this](double x) {
        graph().mouseMove({x, 0});
        return graph().hoveredNode() == graph().root().children[1].get();
    };
    graph().fitInto({100, 100});
    EXPECT_TRUE(skyIsAt(-150));
    // Ten steps bring the graph from half to full size. From then on fitInto() has to leave the
    // chosen zoom alone.
    for (int step = 0; step < 10; ++step)
        graph().zoomEvent(120);
    graph().fitInto({100, 100});
    EXPECT_TRUE(skyIsAt(-300));
}

TEST_F(Dependences, GraphFollowsTheMouseAtAnyZoom) {
    for (int step = 0; step < 30; ++step)
        graph().zoomEvent(120);
    EXPECT_EQ(graph().boundingRect().width(), 3600);
    // At this zoom the nodes lie 600 from the centre but keep their drawn size of 15. 606 is
    // within the half width of 7.5, while 608 is outside; a node that grew with the zoom would
    // still be hit there.
    const QPointF coin(606, 0), sky(-600, 0);
    graph().mouseMove(coin + QPointF(2, 0));
    EXPECT_EQ(graph().hoveredNode(), nullptr);
    // A clicked node holds the hover: the coin does not answer until a click on the empty point
    // (50, 50) lets go.
    graph().mouseClick(sky);
    graph().mouseMove(sky);
    EXPECT_EQ(graph().hoveredNode(), graph().root().children[1].get());
    graph().mouseMove(coin);
    EXPECT_EQ(graph().hoveredNode(), nullptr);
    graph().mouseClick({50, 50});
    graph().mouseMove(coin);
    EXPECT_EQ(graph().hoveredNode(), graph().root().children[0].get());

    // Nothing happens for the coin, which is a resource. For sky a new search starts, and the
    // hovered node of the old graph has to be forgotten.
    graph().mouseDoubleClick(coin);
    graph().mouseDoubleClick(sky);
    EXPECT_EQ(graph().hoveredNode(), nullptr);
    EXPECT_EQ(shown<QLineEdit>("objectID").text(), idOf("sky"));
    EXPECT_EQ(rows() + rows("treeWidget_2"), "(Resources(sky))(<none>)");
}

TEST_F(Dependences, OfObjectsThatAllReferToEachOtherStayManageable) {
    QList<SceneObject*> knot;
    QStringList ids;
    for (int count = 0; count < 10; ++count) {
        knot << &addObject(object("back"), "image", "knot");
        ids << number(knot.last()->id());
    }
    // Each member refers to all ten, itself included, so a complete graph would grow tenfold with
    // every level. The drawing is cut at level 4, as the note says.
    for (SceneObject* member : knot)
        member->setPropertyValueSilently("objs", ids.join(','));
    search(ids.first(), 10);
    EXPECT_TRUE(shown<QLabel>("cutNote").text().contains("level 4"));

    int levels = 0;
    // The lists are not cut. Each level is a group row with object rows below it, and both are
    // expanded before the step down to the next group.
    for (QTreeWidgetItem* group = list().topLevelItem(0); group; group = group->child(0)->child(0)) {
        group->setExpanded(true);
        group->child(0)->setExpanded(true);
        ++levels;
    }
    EXPECT_EQ(levels, 10);
}

} // namespace
} // namespace tessarine::level
