/*
 * Takes a model through the asset tools and into the viewer. The input becomes a mesh, its
 * material and a group file; the geometry is read and put into a model database, and the viewer
 * must then load the model from the same folder. Unreadable geometry ends the run quietly, but
 * once it was read, a failure of the database or of the viewer counts as an error.
 */
#include "assetcomposer/base/models/ModelDatabase.h"
#include "assetcomposer/base/models/ModelFiles.h"
#include "tests/fuzz/targets/InputFiles.h"
#include "tests/fuzz/targets/Targets.h"
#include "tests/support/media/FakeMedia.h"
#include "tests/support/qt/Fakes.h"
#include "tests/support/qt/QtTesting.h"
#include "tests/support/viewer/EngineFakes.h"

namespace tessarine::fuzz {
namespace {

using namespace assets;

constexpr int kModelId = 1;

void loadInViewer(const test::TemporaryFolder& folder) {
    const test::RecordingEngineLog log;
    const std::string base = folder.path().string() + '/';
    test::FakeMedia media;
    media.res.open(base, base, "res.dat");
    viewer::IGResModelManager& models = media.images.models();
    models.addModel(kModelId);
    EXPECT_TRUE(models.loadModel(0));
    // Something the engine logged as an error fails the test, even if the load reported success.
    EXPECT_EQ(log.errors, "");
}

void importModel(const test::TemporaryFolder& folder, const QString& path, ModelFormat format) {
    test::RecordingPrompts prompts;
    prompts.answers = {Answer::Apply};
    // Comes before the geometry is read, so the material is tried even when the mesh turns out to
    // be unreadable.
    std::ignore = textureOf(materialOf(path, format), format);
    const std::optional<ModelGeometry> geometry = readGeometry(path, format, prompts);
    if (!geometry)
        return;

    std::optional<ModelDatabase> database = ModelDatabase::open(fromPath(folder.path()), prompts);
    ASSERT_TRUE(database);
    // A broken mesh is written in part; only the database may fail.
    const Result<bool> inserted = database->insertModel(kModelId, geometry->parts);
    ASSERT_TRUE(inserted) << inserted.reason();
    loadInViewer(folder);
    // Deleted only after the viewer has loaded it, since the viewer reads what the insertion
    // wrote.
    database->deleteModel(kModelId);
}

} // namespace

void model(std::string_view input) {
    const test::TemporaryFolder folder;
    // The first byte chooses the format: a "C" makes the first piece a geo file, and other inputs
    // are taken as obj.
    const bool isGeo = input.starts_with('C');
    writeFiles(folder, input, {{isGeo ? "a.geo" : "a.obj"}, {"a.mtl"}, {"a.group", "CIwResGroup\n{\n\"a.geo\"\n}\n"}});
    // A geo file is reached through its group, and the fallback group names "a.geo" for inputs
    // that bring none of their own.
    const QString path = fromPath(folder / (isGeo ? "a.group" : "a.obj"));
    std::ignore = readObjPivot(path);
    importModel(folder, path, isGeo ? ModelFormat::Group : ModelFormat::Obj);
}

} // namespace tessarine::fuzz
