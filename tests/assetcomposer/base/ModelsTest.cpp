/*
 * Imports OBJ, geo and group files into a scratch project and checks the three places that hold a
 * model: its node in the base, the texture in the base folder and the rows in the project's
 * viewer.db. Sources are written with artFile, picture or objModel, handed to add3DModel and read
 * back through attributesOf, baseFiles and rows. Row ids run on through the whole database, so
 * expected numbers depend on the order of the imports. Rows of a removed model stay until
 * saveBases. Answers must be queued in prompts.answers before the call that asks.
 */
#include "assetcomposer/base/models/TGeoParser.h"
#include "common/formats/models/ModelTables.h"
#include "tests/support/assets/AssetProject.h"

namespace tessarine::assets {
namespace {

using test::attributesOf;
using testing::ElementsAre;
using testing::IsEmpty;

struct Models : testing::Test, test::AssetProject {};

// The name holds an apostrophe, which would end a string literal if it were pasted into SQL. In a
// corner of CTris the first number is the vertex and the fifth the colour, both counted from 0,
// and -1 means that there is none.
constexpr char kMesh[] = "CIwModel\r\n{\r\n\tname \"it's\"\r\n\tCMesh\r\n\t{\r\n\t\tscale 1.5\r\n"
                         "\t\tCVerts\r\n\t\t{\r\n\t\t\tnumVerts 2\r\n\t\t\tv {1,2,3}\r\n\t\t\tv {4,5,6}\r\n\t\t}\r\n"
                         "\t\tCVertCols\r\n\t\t{\r\n\t\t\tnumVertCols 1\r\n\t\t\tcol {1,0,0,0.5}\r\n\t\t}\r\n"
                         "\t\tCSurface\r\n\t\t{\r\n\t\t\tCTris\r\n\t\t\t{\r\n\t\t\t\tnumTris 1\r\n"
                         "\t\t\t\tt {0,-1,-1,0,0} {1,-1,-1,0,-1} {1,-1,-1,0,0}\r\n\t\t\t}\r\n\t\t}\r\n\t}\r\n}\r\n";

TEST_F(Models, TheFilesOfAnObjModelMayHaveBlanksInTheirNames) {
    picture("my skin.png", {256, 128});
    // The second form has options before the path, a Windows folder in it and a blank at its end.
    // The blank inside the name must survive, the one at the end must not, and the picture is
    // still found beside the material file.
    for (const char* texture : {"my skin.png", "-s 1 1.5 1 -clamp on C:\\work\\my skin.png "}) {
        // The first material names a picture that was not made, so taking the first map_Kd instead
        // of the one under "my paint" would fail.
        artFile("my box.mtl",
                QByteArray("newmtl other\nmap_Kd other.png\nnewmtl my paint\n\tmap_Kd ") + texture + "\r\n");
        const T3DModelResource* model = base().add3DModel(
            artFile("my box.obj",
                    "mtllib my box.mtl\nusemtl my paint\nv 10 20 30\nv 60 70 80\nv 0 0 100\nvt 0 0\nf 1/1 2/1 3/1\n"));
        ASSERT_TRUE(model) << texture;
        EXPECT_EQ(attributesOf(*model->node().child("img"), "cw ch"), "cw=256 ch=128") << texture;
    }
}

TEST_F(Models, AnObjModelLivesInThreePlacesAndLeavesThemAll) {
    T3DModelResource* other = base().addFolder("other")->add3DModel(objModel("other.obj"));
    T3DModelResource* model = base().add3DModel(objModel("box.obj", {}, {256, 128}));
    ASSERT_TRUE(model);
    EXPECT_EQ(attributesOf(*model->node().child("img"), "src cw ch bs"), "src=skin.png cw=256 ch=128 bs=0");
    EXPECT_THAT(rows("SELECT X, Y FROM UVs WHERE UVsID = 2"), ElementsAre("0.25 0.25"));
    // Ids count on from the model in the other folder: its three vertices took 1 to 3 and its
    // normal 1, so this one starts at vertex 4 and normal 2. The -1 for a missing colour is not
    // shifted.
    EXPECT_THAT(rows("SELECT A_Vert, B_Vert, C_Vert, A_Norm, A_Col FROM Tris"),
                ElementsAre("1 3 2 1 -1", "4 6 5 2 -1"));

    model->setPivots(60, 52, 53);
    EXPECT_EQ(model->readPivots(), (ModelPivot{60, 52, 53}));
    // Vertex 1 belongs to the other model and must not move. Vertex 4 is the same corner under the
    // new pivots: x and y are lower by 10 and 2, while z is higher by 3, so the pivot counts the
    // other way on that axis.
    EXPECT_THAT(rows("SELECT X, Y, Z FROM Verts WHERE VertsID IN (1, 4)"),
                ElementsAre("-40.0 -20.0 30.0", "-50.0 -22.0 33.0"));
    // Saving numbers the files, and the surfaces take over those numbers. The two models lie in
    // different folders, so each has a texture file and a number of its own.
    project->saveBases();
    EXPECT_THAT(rows("SELECT FID FROM Surface"), ElementsAre("1", "2"));

    // Nothing that somebody else has put there runs.
    ASSERT_TRUE(
        openViewerDatabase(toPath(folder / "project"))
            ->execute("CREATE TRIGGER other AFTER DELETE ON Model BEGIN INSERT INTO Verts VALUES (99, 0, 0, 0); "
                      "END"));
    base().removeChild(*model);
    // The stored base still names it.
    EXPECT_THAT(rows("SELECT count(*) FROM Verts"), ElementsAre("6"));
    // This save drops the model from the base file, and its rows may go with it.
    project->saveBases();
    // The three vertices of the other model are left. Had the trigger run, its vertex 99 would
    // make them four.
    EXPECT_THAT(rows("SELECT count(*) FROM Verts"), ElementsAre("3"));
    other->parent()->removeChild(*other);
    project->saveBases();
    for (const char* table : {"Model", "Mesh", "Surface", "Tris", "Verts", "UVs", "VertNorms"})
        EXPECT_THAT(rows((std::string("SELECT * FROM ") + table).c_str()), IsEmpty()) << table;
    EXPECT_THAT(baseFiles(), IsEmpty());
    EXPECT_THAT(prompts.texts(), IsEmpty());
}

TEST_F(Models, TexturesOfOneNameAreSharedOnlyWhenTheyAreEqual) {
    base().add3DModel(objModel("a.obj"));
    base().add3DModel(objModel("b.obj"));
    // The same file name with a picture of another size must not replace the skin.png that the
    // first two models share, so it gets a number.
    const T3DModelResource* other = base().add3DModel(objModel("c.obj", {}, {16, 4}));
    EXPECT_EQ(attributesOf(*other->node().child("img"), "src cw"), "src=skin_1.png cw=16");
    EXPECT_THAT(baseFiles(), ElementsAre("skin.png", "skin_1.png"));
    EXPECT_THAT(prompts.texts(), IsEmpty());
}

TEST_F(Models, ASmallModelIsScaledWhenTheUserAgrees) {
    prompts.answers = {Answer::Apply};
    ASSERT_TRUE(base().add3DModel(
        objModel("a.obj", "g box\nv -1 -1 -1\nv 1 1 1\nv 0 0 0\nv 1 0 0\nvt 0 0\nf 1/1 2/1 3/1 -1/-1/-1\n")));
    // The model is 2 wide and becomes 100 wide, a factor of 50: -1 turns into -50 and 1 into 50.
    EXPECT_THAT(rows("SELECT X FROM Verts"), ElementsAre("-50.0", "50.0", "0.0", "50.0"));
    // The corner -1 counts back from the last vertex read, here 4. The face 1 2 3 4 is stored as 1
    // 4 3 2: the first corner stays and the others are reversed, which turns the winding round.
    EXPECT_THAT(rows("SELECT A_Vert, B_Vert, C_Vert, D_Vert, Material FROM Quads, Surface"),
                ElementsAre("1 4 3 2 box"));
}

TEST_F(Models, OneThatCannotBeConvertedLeavesNothingBehind) {
    // Each case breaks one rule: a side of 100 pixels, a face with five corners, corners without
    // texture coordinates, and a lone vertex that cannot be scaled.
    const struct {
        const char* geometry;
        QSize texture;
        const char* message;
    } cases[] = {
        {"", {256, 100}, "power of 2"},
        {"v 0 0 50\nf 1/1 1/1 1/1 1/1 1/1\n", {1, 1}, "Vertix number more than 4"},
        {"v 0 0 50\nf 1//1 1//1 1//1\n", {1, 1}, "without texture coordinates"},
        {"v 0 0 1\n", {1, 1}, "Normalization of this object is broken"},
    };
    for (const auto& [geometry, texture, message] : cases) {
        prompts.shown.clear();
        EXPECT_EQ(base().add3DModel(objModel("a.obj", geometry, texture)), nullptr);
        EXPECT_EQ(prompts.shown.size(), 1);
        EXPECT_TRUE(prompts.said(message)) << message;
    }
    // Checked after the loop, so a leftover of any of the four attempts shows up here.
    EXPECT_THAT(baseFiles(), IsEmpty());
    EXPECT_THAT(rows("SELECT * FROM Model"), IsEmpty());
}

TEST_F(Models, ACornerCannotNameAnotherModelsVertex) {
    base().addFolder("first")->add3DModel(objModel("a.obj"));
    // This file has a single vertex, so -3 points before its start. Counted over the whole
    // database it would be 4 + 1 - 3 = 2, a vertex of the first model. The import reports this but
    // still returns a model.
    T3DModelResource* broken = base().add3DModel(objModel("b.obj", "v 0 0 50\nvt 0 0\nf 1/1 -3/1 1/1\n"));
    EXPECT_TRUE(prompts.said("is incomplete"));
    base().removeChild(*broken);
    project->saveBases();
    // Removing the incomplete model must leave the three vertices of the first one.
    EXPECT_THAT(rows("SELECT count(*) FROM Verts WHERE VertsID <= 3"), ElementsAre("3"));
}

TEST_F(Models, TheFilesOfAGroupBecomeOneModel) {
    artFile("a.geo", kMesh);
    // The same mesh with bare line feeds, so both kinds of line end have to be read.
    artFile("b.geo", QByteArray(kMesh).replace("\r\n", "\n"));
    artFile("a.mtl", "CIwMaterial\r\n{\r\n\ttexture0 \"./skin.png\"\r\n}\r\n");
    picture("skin.png");
    ASSERT_TRUE(
        base().add3DModel(artFile("g.group", "CIwResGroup\n{\n\t\"./a.geo\"\n\t\"./b.geo\"\n\t\"./a.mtl\"\n}")));
    EXPECT_THAT(rows("SELECT Model.Name, Scale FROM Model JOIN Mesh USING(ModelID)"),
                ElementsAre("it's 1.5", "it's 1.5"));
    // The first mesh has two vertices and one colour, so vertex 0 of the second becomes 3 and its
    // colour 0 becomes 2.
    EXPECT_THAT(rows("SELECT ShapeIndex, A_Vert, A_UV, A_Col, B_Col FROM Tris"),
                ElementsAre("0 1 -1 1 -1", "0 3 -1 2 -1"));
    EXPECT_THAT(prompts.texts(), IsEmpty());
}

TEST_F(Models, APartFromElsewhereComesAlongOnlyWhenTheUserAgrees) {
    artFile("../private/me.geo", kMesh);
    artFile("tree/leaf.geo", kMesh);
    artFile("tree/leaf.mtl", "CIwMaterial\n{\n\ttexture0 \"skin.png\"\n}\n");
    picture("tree/skin.png");
    // The group names just the two geo files; leaf.mtl lies beside leaf.geo under the same base
    // name. The second path climbs out of the folder with the art.
    const QString group = artFile("tree/g.group", "CIwResGroup\n{\n\t\"leaf.geo\"\n\t\"../../private/me.geo\"\n}");
    // No answer is queued, which counts as a refusal. The whole import stops then, and the leaf
    // that lies in place is not stored either.
    EXPECT_FALSE(base().add3DModel(group));
    EXPECT_TRUE(prompts.said("other folders:\n" + folder / "private/me.geo\n"));
    EXPECT_THAT(rows("SELECT * FROM Model"), IsEmpty());
    prompts.answers = {Answer::Yes};
    EXPECT_TRUE(base().add3DModel(group));
    EXPECT_EQ(prompts.shown.size(), 2);
}

TEST(GeoParser, RefusesAFileThatIsCutShortOrGoesOn) {
    const QByteArray whole = QByteArray(kMesh).trimmed();
    ASSERT_TRUE(TGeoParser::parse(whole));
    // Trimming made the closing brace the last byte, so every shorter piece, the empty one
    // included, lacks something.
    for (int length = 0; length < whole.size(); ++length)
        EXPECT_FALSE(TGeoParser::parse(whole.left(length))) << length;
    EXPECT_FALSE(TGeoParser::parse(whole + "\r\n\r\n"));
    // Blocks nested 100,000 deep must end in a refusal; a parser that calls itself for each block
    // could run out of stack.
    EXPECT_FALSE(TGeoParser::parse(QByteArray("C{").repeated(100'000)));
}

TEST_F(Models, ASharedTextureStaysWhileAModelNeedsIt) {
    T3DModelResource* first = base().add3DModel(objModel("a.obj"));
    T3DModelResource* second = base().add3DModel(objModel("b.obj"));
    T3DModelResource* third = base().add3DModel(objModel("c.obj"));
    // The moved model takes a copy along, because two others still use skin.png in the old place.
    ASSERT_TRUE(base().addFolder("moved")->moveHere(*first));
    base().removeChild(*second);
    EXPECT_THAT(baseFiles(), ElementsAre("moved/skin.png", "skin.png"));
    // With the last user gone, the save may delete the shared file; the moved copy is not
    // affected.
    base().removeChild(*third);
    project->saveBases();
    EXPECT_THAT(baseFiles(), ElementsAre("moved/skin.png"));
}

TEST_F(Models, AModelTakesAnotherTexture) {
    T3DModelResource* model = base().add3DModel(objModel("box.obj"));
    // A side of 5 is not a power of 2, so the old texture stays.
    EXPECT_FALSE(model->replaceFile(picture("odd.png", {5, 4})));
    ASSERT_TRUE(model->replaceFile(picture("wood.png", {16, 8})));
    EXPECT_EQ(attributesOf(model->node(), "nm"), "nm=wood");
    EXPECT_THAT(baseFiles(), ElementsAre("wood.png"));

    base().addImage(picture("a.png"));
    // The base already has an a.png that belongs to an image, so the new picture is stored under
    // the model's present name, wood.png.
    ASSERT_TRUE(model->replaceFile(picture("a.png", {2, 2})));
    EXPECT_EQ(attributesOf(*model->node().child("img"), "src cw ch"), "src=wood.png cw=2 ch=2");
}

TEST_F(Models, OneOfVeryManyPartsIsDeletedSoon) {
    base().add3DModel(objModel("a.obj"));
    // Adds 20,000 surfaces and a triangle for each. Searching all triangles once per surface would
    // mean 400 million steps, so the delete needs a quicker way to find them.
    ASSERT_TRUE(openViewerDatabase(toPath(folder / "project"))->execute(R"(
        WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 20000)
            INSERT INTO Surface SELECT i + 1, 1, 0, '', 0 FROM n;
        INSERT INTO Tris SELECT NULL, SurfaceID, 0, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1 FROM Surface WHERE FID = 0;
        )"));
    base().removeChild(*base().all<T3DModelResource>().front());
    project->saveBases();
    EXPECT_THAT(rows("SELECT * FROM Tris"), IsEmpty());
    EXPECT_THAT(prompts.texts(), IsEmpty());
}

TEST_F(Models, TwoBasesDoNotShareRows) {
    base().add3DModel(objModel("a.obj"));
    ASSERT_TRUE(project->addBase("more")->add3DModel(objModel("b.obj")));
    // Both bases write into one viewer.db, so the model of the second base gets 2 there although
    // it is the first in its own base.
    EXPECT_THAT(rows("SELECT ResID FROM Model"), ElementsAre("1", "2"));
}

TEST_F(Models, ABrokenDatabaseDoesNotCostTheSave) {
    base().add3DModel(objModel("a.obj"));
    // These bytes are no database. The save reports that and still succeeds, since the base file
    // does not depend on the viewer's tables.
    folder.write("project/viewer.db", QByteArray(4096, 'x'));
    EXPECT_TRUE(project->saveBases());
    EXPECT_TRUE(prompts.said("Can't open database"));
    EXPECT_EQ(storedBase()->child("models")->children().size(), 1);
}

} // namespace
} // namespace tessarine::assets
