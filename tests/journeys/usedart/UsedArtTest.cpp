/*
 * Checks that deleting unused art spares whatever a game or its copy still shows. SetUp adds one
 * picture for the loading screen and one that nothing uses, and then saves the copy. deleteUnused
 * has the level side work out what is used and hands its answer to the asset side directly,
 * through recording links. exported lists the resources in a build, and that list has to be the
 * same before and after all deletions.
 */
#include "tests/support/exporting/AssetStage.h"

#include "assetcomposer/app/session/EditorDataTransfer.h"
#include "assetcomposer/base/TRootBase.h"
#include "assetcomposer/base/resources/TImageResource.h"
#include "common/formats/xml/XmlText.h"
#include "export/pipeline/ExportRun.h"
#include "levelcomposer/link/EditorDataTransfer.h"
#include "project/settings/LoadingPictures.h"
#include "tests/support/files/TestFolders.h"
#include "tests/support/programs/RecordingLink.h"

#include <QJsonArray>

namespace tessarine::test {
namespace {

struct Sample {
    const char* folder;
    const char* name;
};

void PrintTo(const Sample& sample, std::ostream* out) {
    *out << sample.name;
}

/// A sample game, whose loading screen has a picture of its own, and a copy that goes on with the art of the first.
class UsedArt : public testing::TestWithParam<Sample> {
protected:
    void SetUp() override {
        ASSERT_TRUE(copyFolder(sourceFolder() / "samples" / GetParam().folder, toPath(folder / "Game")));
        AssetComposer assets(game);
        ASSERT_TRUE(assets.session.project());
        level::LoadingPictures loading = level::LoadingPictures::read(folder / "Game");
        // Only the loading pictures refer to this image and no scene does, so a check of the
        // scenes alone would let it be deleted.
        loading.ids[1] = assets.addImage(folder, "loading");
        ASSERT_TRUE(loading.save(folder / "Game"));
        // Has to be added last, since hasUnused looks at the last image of the base.
        assets.addImage(folder, "unused");
        ASSERT_TRUE(assets.session.save());

        TestEditor editor;
        ASSERT_TRUE(editor.storage.openProject(game) && makeFolder(folder / "Copy") &&
                    editor.storage.saveProject(copy, level::SaveMode::OneFile));
    }

    struct AssetComposer {
        // A project that does not open is only recorded as a failure here; code that needs it has
        // to check session.project() itself, as SetUp does.
        explicit AssetComposer(const QString& file) { EXPECT_TRUE(session.openProjectFile(file)); }

        int addImage(const QtTemporaryFolder& folder, const QString& name) const {
            QImage picture(8, 8, QImage::Format_ARGB32);
            picture.fill(Qt::red);
            const QString path = folder / (name + ".png");
            EXPECT_TRUE(picture.save(path));
            return session.project()->gameBase()->addImage(path)->id();
        }

        // The session is built from the three members above it, and the transfer from the link and
        // the session, so this order of declaration has to stay.
        RecordingPrompts prompts;
        ManualClock clock;
        RecordingLink link{peer::kAssetComposer};
        assets::ProjectSession session{prompts, clock, link};
        assets::EditorDataTransfer transfer{link, session, [] { return false; }};
    };

    /// Has AssetComposer delete all that the game of this project file does not use.
    static void deleteUnused(const QString& file) {
        TestEditor editor;
        ASSERT_TRUE(editor.storage.openProject(file));
        RecordingLink levelComposer(peer::kLevelComposer);
        level::EditorDataTransfer answers(levelComposer, editor.storage);
        // The level side is asked first; what it sends is kept in levelComposer.sent and serves as
        // its answer below.
        levelComposer.receive(peer::kAssetComposer, Command::CheckUsage);

        AssetComposer assets(file);
        // The Yes has to be in place before the question about deleting can come up in the calls
        // that follow.
        assets.prompts.answers = {Answer::Yes};
        assets.transfer.requestResourceUsage(true);
        // The text side answers with an empty list, so whatever is spared is spared on the word of
        // the level side.
        assets.link.receive(peer::kTextComposer, Command::CheckResourceUsage, QJsonArray());
        assets.link.receive(peer::kLevelComposer, Command::CheckResourceUsage, levelComposer.sent.back().params);
        EXPECT_TRUE(assets.prompts.said("Unused resources"));
    }

    /// The pictures, sounds and the like in a build of the game.
    QStringList exported(const QString& file) {
        TestEditor editor;
        EXPECT_TRUE(editor.storage.openProject(file));
        RecordingExportHost host;
        exporting::ExportSettings settings;
        settings.exportRoot = folder / "out";
        // All layouts are checked, so art that only one of them uses is in the build as well.
        settings.checkedLayoutNames = editor.storage.getLayoutNames();
        exporting::ExportRun run(editor.storage, host, settings, exporting::RunKind::Program);
        EXPECT_TRUE(run.exportProject()) << host.boxes.texts().join('\n');

        // The ids come from the index inside the build, not from the editor. If it cannot be
        // parsed, the check fails and the list stays empty.
        const auto index = parseXml(readFile(run.exportFolder() + "common/imgs/imgs.vova").valueOr({}));
        level::ResourceBase base;
        EXPECT_TRUE(index);
        if (index)
            std::ignore = base.read(*index);
        QStringList resources;
        // Ids 1 and 2 of kind "image" become "image 1" and "image 2"; the kind keeps equal ids of
        // different kinds apart.
        const auto list = [&](const char* kind, const QList<int>& ids) {
            for (const int id : ids)
                resources << QString("%1 %2").arg(kind).arg(id);
        };
        list("image", base.images.keys());
        list("animation", base.animations.keys());
        list("model", base.models.keys());
        list("sound", base.sounds.keys());
        list("video", base.videos.keys());
        list("particles", base.particles.keys());
        list("font", base.fonts.keys());
        return resources;
    }

    QtTemporaryFolder folder;
    // Both paths are built from folder, which therefore has to be declared before them.
    const QString game = folder / "Game/" + GetParam().name + ".ridova";
    const QString copy = folder / "Copy/Copy.ridova";
};

TEST_P(UsedArt, StaysWhenTheRestIsDeletedInTheGameOrInACopy) {
    const QStringList shown = exported(game);
    ASSERT_FALSE(shown.isEmpty());
    // Opens the game afresh at each call, so it sees what was saved and not a state still in
    // memory.
    const auto hasUnused = [this] {
        return AssetComposer(game).session.project()->gameBase()->all<assets::TImageResource>().back()->name() ==
               "unused";
    };
    // While both project files exist they share the art, so the picture has to survive whichever
    // of them the deletion starts from.
    for (const QString& file : {copy, game}) {
        deleteUnused(file);
        EXPECT_TRUE(hasUnused()) << file;
    }
    // Without the copy, the art is the game's own.
    const QString aside = copy + ".aside";
    ASSERT_TRUE(QFile::rename(copy, aside));
    deleteUnused(game);
    EXPECT_FALSE(hasUnused());
    // The copy returns so that its build can be compared too: a deletion made in its absence must
    // not have taken art it shows.
    ASSERT_TRUE(QFile::rename(aside, copy));
    for (const QString& file : {game, copy})
        EXPECT_EQ(exported(file), shown) << file;
}

INSTANTIATE_TEST_SUITE_P(Of, UsedArt,
                         testing::Values(Sample{"Arcade", "Arcade"}, Sample{"Fireflies", "Fireflies"},
                                         Sample{"Lighthouse", "Lighthouse"}, Sample{"gallery", "Gallery"}),
                         testing::PrintToStringParamName());

} // namespace
} // namespace tessarine::test
