/*
 * Feeds one fuzz input to the code that reads resource indexes and resource packs. `resources`
 * writes the input as "art.vova" beside valid companion files and passes the folder to three
 * programs' readers in turn. `pack` does the opposite: the index is fixed and the input becomes
 * "res.dat", which is drawn and then copied slot by slot into a second pack. Both go through
 * `showInViewer`, so "art.vova" must be written before it is called. Results are mostly thrown
 * away, because the calls themselves are the test.
 */
#include "assetcomposer/base/TProject.h"
#include "assetcomposer/base/TRootBase.h"
#include "common/formats/ResourcePack.h"
#include "project/storage/resources/ProjectResources.h"
#include "tests/fuzz/targets/Targets.h"
#include "tests/support/media/FakeMedia.h"
#include "tests/support/media/TestFiles.h"
#include "tests/support/qt/Fakes.h"
#include "tests/support/qt/QtTesting.h"
#include "tests/support/viewer/EngineFakes.h"

#include <numeric>

namespace tessarine::fuzz {
namespace {

/// The resource and file ids that are tried.
constexpr int kIds = 16;

/// An atlas of each format that the Viewer decodes, in the slots 0 to 2 and 5, with an alpha plane and a hit mask.
constexpr std::string_view kPackIndex = R"(<resources max_int_id="3" max_int_fid="5"><files>
    <alphas><alpha fid="3" nm="a.png"/></alphas><hitmasks><msk fid="4" nm="a.msk"/></hitmasks>
    <atlases><atl fid="0" nm="a.png" rw="4" rh="4"/><atl fid="1" nm="a.jpg" aid="3" rw="4" rh="4"/>
    <atl fid="2" nm="a.bc3" rw="4" rh="4"/><atl fid="5" nm="a.pvr_8888" rw="4" rh="4"/></atlases></files>
    <images><img id="0" fid="0" cw="4" ch="4" hid="4"/><img id="1" fid="1" cw="3" ch="2" tx="1" r="1"/>
    <img id="2" fid="2" cw="4" ch="4"/><img id="3" fid="5" cw="4" ch="4"/></images></resources>)";

/// Loads, measures, hits and draws the images of "art.vova".
void showInViewer(const std::filesystem::path& folder) {
    const test::RecordingEngineLog log;
    test::FakeMedia media;
    const std::string base = folder.string() + '/';
    std::vector<std::string> errors;
    media.res.open(base, base, "res.dat");
    media.res.loadDB(base, "art.vova", &media.sounds, media.images, errors);

    std::vector<int> ids(kIds);
    std::iota(ids.begin(), ids.end(), 0);
    // The same numbers serve for both lists, and for the unloading below. Ids that the index
    // doesn't define are included: `kPackIndex` has the images 0 to 3, so 4 to 15 ask for unknown
    // ones.
    media.images.loadResources(ids, ids);
    // Loading goes on in steps, and drawing waits until none is pending. An input that kept a load
    // pending for ever would show as a hang.
    while (media.images.hasPendingLoads())
        media.images.loadStep();

    media.render.startFrame();
    for (const int id : ids) {
        // A frame count of 0 gives -1 here, so `draw` and `hitTest` are then asked for a frame
        // before the first.
        const int lastFrame = media.images.frameCount(id) - 1;
        media.images.draw(id, lastFrame, media.render);
        media.images.drawEx(id, 0, media.render, {1, 1, 2, 2}, 0, 0);
        std::ignore = std::tuple(media.images.hitTest(id, lastFrame, 1, 1), media.images.getTexture(id));
    }
    media.render.endFrame();
    std::ignore = media.images.writeRenderInfo();
    media.images.unloadResources(ids, ids);
    // The console's lines outlive this call. Without this, they would pile up from one input to
    // the next.
    viewer::consoleLines().clear();
}

void readInLevelComposer(const QString& folder) {
    test::RecordingPrompts prompts;
    level::ProjectResources resources;
    resources.resourceLocation = {folder, "art"};
    // An index that is refused is a valid outcome for arbitrary input, so the target ends here
    // without a failure.
    if (!resources.loadResourceBase(prompts, level::ProjectResources::Reload::Always, "ios"))
        return;
    for (int id = 0; id < kIds; ++id)
        std::ignore = std::tuple(resources.shownImagePath(id), resources.imageGeometry(id), resources.textureSizes(id));
}

/// A base that AssetComposer could change, it must be able to open again once it has saved it.
void saveInAssetComposer(const QString& folder) {
    test::RecordingPrompts prompts;
    test::ManualClock clock;
    assets::BaseContext context{prompts, clock};
    // The first pass opens and saves the base; the second has a new `TProject`, so it must read
    // from the disk what the first has written.
    for (const bool again : {false, true}) {
        assets::TProject project(context);
        ASSERT_TRUE(project.open(folder));
        assets::TRootBase& base = *project.firstBase();
        // A read-only base is accepted in the first pass and ends the test below. In the second it
        // means that the saved file can't be edited any more, and the collected prompts tell why.
        ASSERT_FALSE(again && base.readOnly()) << prompts.texts().join('\n');
        if (again || base.readOnly())
            return;
        std::ignore = std::tuple(base.fontIds(), base.nextId());
        project.saveBases();
    }
}

} // namespace

void resources(std::string_view input) {
    // Encoded once per process, since the picture is the same for each input.
    static const std::string picture = test::encodePng(test::filledBitmap(8, 8, viewer::kWhite));
    const test::TemporaryFolder folder;
    folder.write("project.resproj", R"(<project><bases><base nm="art"/></bases></project>)");
    folder.write("art/a.png", picture);
    folder.write("art/a.msk", "12345678");
    folder.write("art/art.vova", input);

    showInViewer(folder / "art");
    readInLevelComposer(fromPath(folder / "art"));
    // This one takes the parent folder, where "project.resproj" lies. It saves into "art", so it
    // runs after the two readers that need the input as it was written.
    saveInAssetComposer(fromPath(folder.path()));
}

void pack(std::string_view input) {
    const test::TemporaryFolder folder;
    folder.write("art.vova", kPackIndex);
    Result<ResourcePackReader> reader = ResourcePackReader::open(folder.write("res.dat", input));
    // Opening has to succeed whatever the bytes are. What can't be read from a slot shows later,
    // as an empty optional from `read`.
    ASSERT_TRUE(reader);
    showInViewer(folder.path());

    ResourcePackWriter writer(folder / "again.dat", kIds);
    for (int slot = 0; slot < kIds; ++slot) {
        if (const std::optional<std::string> bytes = reader->read(slot)) {
            ASSERT_TRUE(writer.add(slot, *bytes));
        }
    }
    ASSERT_TRUE(writer.commit());
    Result<ResourcePackReader> again = ResourcePackReader::open(folder / "again.dat");
    // Slots that were skipped above must be missing in the copy too: two empty optionals are
    // equal, an empty one and a filled one are not.
    for (int slot = 0; slot < kIds; ++slot)
        EXPECT_EQ(again->read(slot), reader->read(slot));
}

} // namespace tessarine::fuzz
