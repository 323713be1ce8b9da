/*
 * Loads three sample games with the classes behind the level, asset and text editors, saves them
 * and compares the result with what was shipped. The editors work on a copy, and expectUnchanged
 * holds a file of it against the shipped one of the same name. The asset and text tests pass in
 * the fixture's prompts, and the fixture's destructor fails the test if any text was recorded
 * there. The level test has a TestEditor with prompts of its own and checks those itself.
 */
#include "tests/journeys/sample/SampleCopy.h"

#include "assetcomposer/base/TProject.h"
#include "assetcomposer/base/resources/TFontResource.h"
#include "project/model/items/Scene.h"
#include "tests/support/project/TestEditor.h"
#include "tests/support/texts/TextsSamples.h"
#include "textcomposer/base/storage/TTextsDB.h"

#include <QDir>
#include <QRegularExpression>

namespace tessarine::test {
namespace {

struct Sample {
    const char* name;
    /// Of its Russian texts.
    const char* word;
};

void PrintTo(const Sample& sample, std::ostream* out) {
    *out << sample.name;
}

/// Each editor opens a sample without a warning and saves it as it was.
struct SampleGame : testing::TestWithParam<Sample>, SampleCopy {
    SampleGame() : SampleCopy(GetParam().name) {}
    ~SampleGame() override { EXPECT_THAT(prompts.texts(), testing::IsEmpty()); }

    void expectUnchanged(const QString& file) const {
        // The timeStamp attributes are cut from both sides, so timeStamp="1" and timeStamp="2"
        // count as equal, while any other difference in the text fails.
        const auto withoutTimeOfSave = [](const QByteArray& bytes) {
            return QString::fromUtf8(bytes).remove(QRegularExpression(R"(timeStamp="[^"]*")")).toStdString();
        };
        EXPECT_EQ(withoutTimeOfSave(folder.read(name + '/' + file)),
                  withoutTimeOfSave(*readFile(fromPath(shipped) + '/' + file)))
            << file;
    }

    RecordingPrompts prompts;
    ManualClock clock;
};

TEST_P(SampleGame, IsKeptByLevelComposer) {
    TestEditor editor;
    ASSERT_TRUE(editor.storage.openProject(project));
    ASSERT_TRUE(editor.storage.saveProject());

    EXPECT_THAT(editor.prompts.texts(), testing::IsEmpty());
    for (const QString& file : QDir(fromPath(shipped)).entryList(QDir::Files))
        expectUnchanged(file);
    // Equal files do not tell whether the editor understood an attribute or merely carried it
    // along, so each one left in unknownXml is a failure of its own.
    QVector<level::SceneObject*> objects;
    for (level::Scene* scene : editor.layout().getScenes())
        scene->collectObjects(objects);
    for (const level::SceneObject* object : objects) {
        for (const auto& unknown : object->unknownXml().attributes)
            ADD_FAILURE() << object->type() << ' ' << object->id() << " has no parameter " << unknown.id;
    }
}

TEST_P(SampleGame, IsKeptByAssetComposer) {
    assets::BaseContext context{prompts, clock};
    assets::TProject resources(context);
    ASSERT_TRUE(resources.open(copy));
    // With the file gone, the comparison below passes only if saveBases writes it anew; a save
    // that did nothing would otherwise go unnoticed.
    ASSERT_TRUE(std::filesystem::remove(toPath(copy + "/art/art.vova")));
    ASSERT_TRUE(resources.saveBases());

    expectUnchanged("art/art.vova");
    // The window alerts at every start unless it finds these two.
    for (const int id : {0, 1})
        EXPECT_EQ(std::ranges::count(resources.all<assets::TFontResource>(), id, &assets::TFontResource::fontId), 1);
}

TEST_P(SampleGame, IsKeptByTextComposer) {
    const QString path = copy + "/text.xml";
    const QString database = texts::TTextsDB::databasePath(path);
    const char* const query = "SELECT * FROM Text_LangLocalization";
    // Read before the save, which writes to the same database. Looking for the Russian word keeps
    // the last comparison from passing on two empty lists.
    const QStringList shippedRows = rowsOf(database, query);
    ASSERT_THAT(shippedRows.join(' ').toStdString(), testing::HasSubstr(GetParam().word));

    const auto base = texts::TTextsFile::load(path, prompts, clock);
    ASSERT_TRUE(base) << base.reason();
    ASSERT_TRUE((*base)->save(path));
    ASSERT_TRUE(texts::TTextsDB::save(**base));

    expectUnchanged("text.xml");
    EXPECT_EQ(rowsOf(database, query), shippedRows);
}

INSTANTIATE_TEST_SUITE_P(Of, SampleGame,
                         testing::Values(Sample{"Fireflies", "Светлячки"}, Sample{"Arcade", "Аркада"},
                                         Sample{"Lighthouse", "Маяк"}),
                         testing::PrintToStringParamName());

} // namespace
} // namespace tessarine::test
