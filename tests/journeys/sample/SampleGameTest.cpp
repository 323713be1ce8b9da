#include "tests/journeys/sample/SampleCopy.h"

#include "assetcomposer/base/TProject.h"
#include "assetcomposer/base/resources/TFontResource.h"
#include "tests/support/project/TestEditor.h"
#include "tests/support/texts/TextsSamples.h"
#include "textcomposer/base/storage/TTextsDB.h"

#include <QRegularExpression>

namespace tessarine::test {
namespace {

/// Each editor opens the sample without a warning and saves it as it was.
struct SampleGame : SampleCopy {
    ~SampleGame() override { EXPECT_THAT(prompts.texts(), testing::IsEmpty()); }

    void expectUnchanged(const QString& name) const {
        const auto withoutTimeOfSave = [](const QByteArray& bytes) {
            return QString::fromUtf8(bytes).remove(QRegularExpression(R"(timeStamp="[^"]*")")).toStdString();
        };
        EXPECT_EQ(withoutTimeOfSave(folder.read("Fireflies/" + name)),
                  withoutTimeOfSave(*readFile(fromPath(shipped) + '/' + name)))
            << name;
    }

    RecordingPrompts prompts;
    ManualClock clock;
};

TEST_F(SampleGame, IsKeptByLevelComposer) {
    TestEditor editor;
    ASSERT_TRUE(editor.storage.openProject(project));
    ASSERT_TRUE(editor.storage.saveProject());

    EXPECT_THAT(editor.prompts.texts(), testing::IsEmpty());
    for (const char* name : {"Fireflies.ridova", "Fireflies_Tablet_Global_Free.xml",
                             "Fireflies_Tablet_Global_Free.json", "project.ridova", "viewer.xml", "app.icf"})
        expectUnchanged(name);
}

TEST_F(SampleGame, IsKeptByAssetComposer) {
    assets::BaseContext context{prompts, clock};
    assets::TProject resources(context);
    ASSERT_TRUE(resources.open(folder / "Fireflies"));
    ASSERT_TRUE(std::filesystem::remove(toPath(folder / "Fireflies/art/art.vova")));
    ASSERT_TRUE(resources.saveBases());

    expectUnchanged("art/art.vova");
    // The window alerts at every start unless it finds these two.
    for (const int id : {0, 1})
        EXPECT_EQ(std::ranges::count(resources.all<assets::TFontResource>(), id, &assets::TFontResource::fontId), 1);
}

TEST_F(SampleGame, IsKeptByTextComposer) {
    const QString path = folder / "Fireflies/text.xml";
    const QString database = texts::TTextsDB::databasePath(path);
    const char* const query = "SELECT * FROM Text_LangLocalization";
    const QStringList shippedRows = rowsOf(database, query);
    ASSERT_THAT(shippedRows.join(' ').toStdString(), testing::HasSubstr("Светлячки"));

    const auto base = texts::TTextsFile::load(path, prompts, clock);
    ASSERT_TRUE(base) << base.reason();
    ASSERT_TRUE((*base)->save(path));
    ASSERT_TRUE(texts::TTextsDB(prompts).save(**base));

    expectUnchanged("text.xml");
    EXPECT_EQ(rowsOf(database, query), shippedRows);
}

} // namespace
} // namespace tessarine::test
