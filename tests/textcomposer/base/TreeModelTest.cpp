/*
 * Drives the item model of a text base through drops, renames, removals and searches, and checks
 * the outcome in the base, its saved XML or a reloaded copy. The fixture turns folder paths into
 * indexes and record ids into drags. The sample base holds records 0 (Play), 1 (Quit) and 2
 * (Site), so those a test adds count from 3.
 */
#include "tests/support/qt/QtTesting.h"

#include "common/formats/drag/DragPayload.h"
#include "tests/support/texts/TextsSamples.h"

#include <QAbstractItemModelTester>

namespace tessarine::texts {
namespace {

using namespace test;
using testing::ElementsAre;

struct TreeModel : TextsBaseTest {
    TTreeModel& model = base->model();
    // Fatal makes a broken model contract, such as rows moved without their signals, abort at
    // once.
    QAbstractItemModelTester tester{&model, QAbstractItemModelTester::FailureReportingMode::Fatal};

    QModelIndex at(const QString& path) { return model.indexForItem(&base->folderByPath(base->rootFolder(), path)); }
    // Row and column -1 mean a drop on the target itself, not between its children; an invalid
    // target is the top level.
    bool drop(const QList<qint32>& ids, const QModelIndex& target) {
        return model.dropMimeData(dragMimeData(encodeDrag(TextsDrag{"", "", ids})).get(), Qt::MoveAction, -1, -1,
                                  target);
    }
};

TEST_F(TreeModel, ADropMovesExactlyTheDraggedRecords) {
    // A persistent index follows its record only if the model reports moves properly.
    const QPersistentModelIndex site = model.indexForItem(base->recordsById()[2]);
    // 77 belongs to no record, yet the drop succeeds. So does dropping 0 again on the folder that
    // already holds it.
    EXPECT_TRUE(drop({2, 0, 77}, at("menu")));
    EXPECT_TRUE(drop({0}, at("menu")));
    EXPECT_TRUE(drop({1}, {}));
    EXPECT_THAT(outlineOf(*base), ElementsAre("0 texts.xml/menu/Play", "2 texts.xml/menu/Site", "1 texts.xml/Quit"));
    EXPECT_EQ(site.data(), "Site");
    EXPECT_TRUE(saved().contains(R"(d="texts.xml/menu/" iid="2" t="url"><l n="ios"><c n="0" v="itms://a"/>)"));
}

TEST_F(TreeModel, AsksBeforeADropCostsTheTranslations) {
    // With no answer scripted the drop is refused and German stays; after Ok it goes through,
    // clearing German but keeping English.
    EXPECT_FALSE(drop({0}, at("Untranslatable")));
    EXPECT_EQ(text(0).text(kGerman, Word), "Los");
    prompts.answers = {Answer::Ok};
    EXPECT_TRUE(drop({0}, at("Untranslatable")));
    EXPECT_EQ(text(0).text(kGerman, Word), "");
    EXPECT_EQ(text(0).text(kEnglish, Word), "Go");
    text(0).setText(kGerman, Word, "Los", base->now());
    EXPECT_EQ(text(0).text(kGerman, Word), "");
}

TEST_F(TreeModel, ProtectsTheTopAndTheSpecialFolders) {
    TTextDirectory& system = base->addDirectory("System", base->rootFolder(), ItemKind::SystemFolder);
    TTextRecord& message = base->addTextRecord("m", system);
    message.systemId = 4;
    const TTextRecord& mine = base->addTextRecord("mine", system);
    int announced = 0;
    // removeRow returns true even for protected rows, so only the count of announced removals
    // shows that they stay.
    QObject::connect(&model, &TTreeModel::rowsAboutToBeRemoved, [&] { ++announced; });
    for (const QModelIndex& index : {at(""), at("Untranslatable"), at("System"), model.indexForItem(&message)})
        EXPECT_TRUE(model.removeRow(index.row(), index.parent()));
    EXPECT_EQ(announced, 0);
    EXPECT_FALSE(drop({0}, at("System")));
    EXPECT_FALSE(model.setData(at("System"), "x", Qt::EditRole));
    EXPECT_TRUE(model.removeItem(mine)) << "a writer has added it";
    EXPECT_TRUE(model.removeItem(base->addDirectory("inner", *base->rootFolder().folder("Untranslatable"))));
    EXPECT_TRUE(model.removeItem(base->folderByPath(*base, "beside the top"))) << "as an older import left it";
}

TEST_F(TreeModel, RenamingAFolderMovesThePathsBelowIt) {
    base->addTextRecord("a", *base->rootFolder().folder("menu"));
    // The slash separates folders in saved paths such as texts.xml/main/, so Yes/No would read as
    // two levels.
    for (const char* refused : {"", "Yes/No"})
        EXPECT_FALSE(model.setData(at("menu"), refused, Qt::EditRole)) << refused;
    EXPECT_TRUE(prompts.said("without \"/\""));
    EXPECT_TRUE(model.setData(at("menu"), "main", Qt::EditRole));
    EXPECT_TRUE(saved().contains(R"(<t n="a" d="texts.xml/main/" iid="3"/>)"));
}

TEST_F(TreeModel, NoFolderMergesWithTheUntranslatableOneAtTheNextLoad) {
    const auto rename = [&](const QString& from, const QString& to) { model.setData(at(from), to, Qt::EditRole); };
    const auto addTranslated = [&](TTextDirectory& parent) {
        base->addTextRecord("t", parent).setText(kGerman, Word, "Ja", base->now());
    };
    addTranslated(*base->rootFolder().folder("menu"));
    addTranslated(base->addDirectory("Untranslatable", base->rootFolder()));
    addTranslated(base->addDirectory("Untranslatable", base->rootFolder()));
    // Together with the special folder and the two added ones, four folders now want the same
    // name.
    rename("menu", "Untranslatable");
    saved();

    const auto loaded = TTextsFile::load(base->fileName(), prompts, clock);
    ASSERT_TRUE(loaded);
    // The three ordinary folders come back as Untranslatable_1, apart from the special one, so
    // their German texts survive.
    for (const int id : {3, 4, 5}) {
        EXPECT_EQ(textRecord(**loaded, id).path(), "texts.xml/Untranslatable_1/");
        EXPECT_EQ(textRecord(**loaded, id).text(kGerman, Word), "Ja");
    }
    rename("Untranslatable", "Untranslatable_1");
    EXPECT_EQ(base->rootFolder().folder("Untranslatable_2")->kind(), ItemKind::UntranslatableFolder);
}

TEST_F(TreeModel, FindsRecordsButNoFolders) {
    // An empty name means that nothing was found. The search begins behind .start and does not
    // wrap: "o" after record 0 gives Quit, after record 1 nothing.
    const std::pair<FindRequest, QString> cases[] = {
        {{FindMode::Text, "dre"}, "Play"},
        {{FindMode::Text, "itms"}, "Site"},
        {{.text = "dre", .caseSensitive = true}, ""},
        {{.text = "dre", .wholeText = true}, ""},
        {{.text = "o", .forward = false}, "Quit"},
        {{.text = "o", .start = &text(0)}, "Quit"},
        {{.text = "o", .start = &text(1)}, ""},
        {{FindMode::Id, "2"}, "Site"},
        {{FindMode::Name, "menu"}, ""},
    };
    for (const auto& [request, name] : cases)
        EXPECT_EQ(model.findNext(request).data().toString(), name) << request.text;
}

} // namespace
} // namespace tessarine::texts
