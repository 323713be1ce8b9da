/*
 * Runs fuzz input through the readers, importers and exporters of text bases. `texts` takes the
 * input as a whole base, which the Viewer and LevelComposer read before TextComposer changes,
 * exports and saves it. `csv` starts from a valid sample base and takes the input as the file to
 * import. `Composer` holds the folder, prompts and clock that both share, and its check by saving
 * and loading again ends both targets.
 */
#include "project/storage/resources/ProjectResources.h"
#include "tests/fuzz/targets/Targets.h"
#include "tests/support/texts/TextsSamples.h"
#include "textcomposer/base/exchange/TextsExport.h"
#include "textcomposer/base/exchange/TextsImport.h"
#include "viewer/base/Random.h"
#include "viewer/media/GameConfig.h"
#include "viewer/media/resources/GResTxt.h"

namespace tessarine::fuzz {
namespace {

using namespace tessarine::texts;

/// The text ids that are tried.
constexpr int kIds = 8;
const QStringList kLanguages{"en", "de", "ar"};

/// TextComposer without its window, and a user who goes on whatever is asked.
struct Composer {
    // Yes wins wherever it is offered; otherwise the answer is Ok. A question therefore never
    // stops an import or a save by being declined.
    struct GoOn : Prompts {
        Answer ask(const Prompt& prompt) override {
            return prompt.answers.testFlag(Answer::Yes) ? Answer::Yes : Answer::Ok;
        }
    };

    // Folds a failed load and a missing base into a null pointer, so callers have one thing to
    // test.
    [[nodiscard]] std::unique_ptr<TTextsFile> load(const QString& path) {
        auto base = TTextsFile::load(path, prompts, clock);
        return base ? *std::move(base) : nullptr;
    }

    // A save that is refused counts as fine. One that reports success must leave a file that loads
    // again with as many records; their contents are not compared.
    void expectNoRecordLostBySaving(TTextsFile& base) {
        const QString path = folder / "saved.xml";
        if (!base.save(path))
            return;
        const auto again = load(path);
        ASSERT_TRUE(again);
        EXPECT_EQ(again->records().size(), base.records().size());
    }

    test::QtTemporaryFolder folder;
    GoOn prompts;
    test::ManualClock clock;
};

QByteArray bytesOf(std::string_view input) {
    return {input.data(), static_cast<int>(input.size())};
}

void readInViewer(const QString& path) {
    const viewer::GameConfig config;
    viewer::Random random;
    viewer::GResTxt base(config, random);
    if (!base.load(path.toStdString()))
        return;
    for (const char* language : {"en", "de"}) {
        base.setLanguage(language, true);
        // The rows are tried whether or not the file has them, so short and empty bases are asked
        // for rows beyond their end.
        for (int row = 0; row < kIds; ++row)
            std::ignore = std::tuple(base.getText(row), base.getText(row, 1, true), base.getFirstText(row),
                                     base.textIndex(row, 0), base.getVariantId(row, -1));
    }
}

void readInLevelComposer(const QString& path, Prompts& prompts) {
    level::ProjectResources resources;
    if (!resources.setTextBaseFile(path, {}, prompts))
        return;
    for (int id = 0; id < kIds; ++id)
        std::ignore = resources.textAttachments(id);
}

} // namespace

void texts(std::string_view input) {
    Composer composer;
    const QString path = composer.folder.write("texts.xml", bytesOf(input));
    readInViewer(path);
    readInLevelComposer(path, composer.prompts);

    const auto base = composer.load(path);
    if (!base)
        return;
    base->convertArabic();
    // From here on the base has a record of its own, even if the input brought none, so the export
    // and the saving have something to write.
    base->addTextRecord("new", base->rootFolder());
    std::ignore = base->categories();
    // The base takes in the very file it was loaded from, so the import meets ids that it already
    // has.
    importXml(*base, path, kLanguages, composer.prompts);
    exportTxt(*base, composer.folder / "export.txt", kLanguages, true, composer.prompts);
    composer.expectNoRecordLostBySaving(*base);
}

void csv(std::string_view input) {
    Composer composer;
    const auto base = composer.load(composer.folder.write("texts.xml", test::textsFileWith(test::kSampleRecords)));
    ASSERT_TRUE(base);
    const QString path = composer.folder.write("import.csv", bytesOf(input));
    // Kept in a variable so that both imports run on the same base, whatever the first returns.
    // The target gives up only if both fail; a single success is enough to go on to the saving.
    const bool merged = importCsv(*base, path, kLanguages, composer.prompts);
    if (!importCsvAsNew(*base, path, kLanguages, composer.prompts) && !merged)
        return;
    base->convertArabic();
    composer.expectNoRecordLostBySaving(*base);
}

} // namespace tessarine::fuzz
