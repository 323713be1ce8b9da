/*
 * Loads a model of one triangle from a database and a resource list, then checks how it is drawn
 * and that its hit area turns with it. Everything the model needs is written to the project folder
 * before the scene loads. Presses are judged by the console line they leave.
 */
#include "tests/support/media/TestFiles.h"
#include "tests/support/viewer/SceneRig.h"
#include "viewer/widgets/motion/GObject3D.h"

#include <gmock/gmock.h>

namespace tessarine::viewer {
namespace {

TEST(Object3D, ShowsItsModelAndHitsItWhereADragHasTurnedIt) {
    test::SceneRig rig;
    // One triangle, whose bounds reach 100 to the right, 20 down and 10 deep.
    ASSERT_TRUE(sql::Database::open(rig.project / "viewer.db", sql::Database::Mode::Create)->execute(R"(
        CREATE TABLE Model AS SELECT 2 ResID, 1 ModelID;
        CREATE TABLE Mesh AS SELECT 1 ModelID, 1 MeshID;
        CREATE TABLE Surface AS SELECT 1 MeshID, 1 SurfaceID, 1 FID;
        CREATE TABLE Quads(SurfaceID, A_Vert, B_Vert, C_Vert, D_Vert, A_UV, B_UV, C_UV, D_UV);
        CREATE TABLE Tris AS SELECT 1 SurfaceID, 1 A_Vert, 2 B_Vert, 3 C_Vert, 1 A_UV, 1 B_UV, 1 C_UV;
        CREATE TABLE UVs AS SELECT 1 UVsID, 0.5 X, 0.5 Y;
        CREATE TABLE Verts(VertsID, X, Y, Z);
        INSERT INTO Verts VALUES (1, 0, 0, 10), (2, 100, 0, 0), (3, 0, 20, 0);)"));
    rig.project.write("skin.png", test::encodePng(test::filledBitmap(8, 8, kWhite)));
    rig.project.write("imgs.vova", R"(<resources max_int_id="2" max_int_fid="1"><files><atlases>
        <atl fid="1" nm="skin.png"/></atlases></files><models><mdl id="2"><img fid="1"/></mdl></models></resources>)");
    rig.load(R"(<obj id="1" type="object3d" mdl="2" x="400" y="300"/>)");
    ASSERT_TRUE(rig.start());
    rig.step();
    EXPECT_EQ(rig.media.device.batches.at(0).vertices.size(), 3U);
    EXPECT_EQ(rig.media.device.batches[0].cullMode, CullMode::Back);

    const auto pressAt = [&](float x, float y) { return rig.click(x, y), consoleLines().back(); };
    // The first point is 90 right and 10 down of the object, inside the bounds though beside the
    // triangle itself. The second is 30 down, past the 20.
    EXPECT_EQ(pressAt(490, 310), "inside\n");
    EXPECT_EQ(pressAt(450, 330), "outside\n");

    rig.press(100, 100);
    // A way of 180 turns the model by 180 degrees. Its bounds then reach left, from 400 to 300, so
    // 490 is outside and 310 inside.
    for (const float x : {100.0F, 280.0F})
        rig.dragTo(x, 100);
    rig.release(280, 100);
    EXPECT_EQ(rig.object<GObject3D>(1).rotation, (IGVector3{0, -180, 0}));
    EXPECT_EQ(pressAt(490, 310), "outside\n");
    EXPECT_EQ(pressAt(310, 310), "inside\n");
}

} // namespace
} // namespace tessarine::viewer
