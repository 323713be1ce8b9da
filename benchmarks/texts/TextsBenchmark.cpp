// A texts base in ten languages, each with a word and a sentence. The goals for 20,000 records: open in 1.5 s, save
// with the database in 2 s, import them all from CSV in 2 s, all within 300 MiB; and at most twelve times the time of
// 2,000.

#include "tests/support/qt/Fakes.h"
#include "tests/support/qt/QtTesting.h"
#include "textcomposer/base/exchange/TextsExport.h"
#include "textcomposer/base/exchange/TextsImport.h"
#include "textcomposer/base/storage/TTextsDB.h"

#include <benchmark/benchmark.h>
#include <sys/resource.h>

namespace tessarine::texts {

namespace {

// With a word and a sentence in each, 20,000 records hold 400,000 texts.
constexpr int kLanguages = 10;
constexpr int kRecordsPerFolder = 100;

// The order of the members matters: `path` needs `folder`, and `base` is made with `prompts` and
// `clock`. They are destroyed in reverse, so `base` goes before what it was given.
struct LargeBase {
    test::QtTemporaryFolder folder;
    test::RecordingPrompts prompts;
    SystemClock clock;
    QString path = folder / "texts.xml";
    QStringList codes = languageCodes().mid(0, kLanguages);
    std::unique_ptr<TTextsFile> base = TTextsFile::newFile(prompts, clock);

    // The languages are set before `fill`, which writes to them by their index. The saved file is
    // what `openBase` loads. After an error the loop in `measure` does not run.
    explicit LargeBase(benchmark::State& state) {
        base->setLanguages(codes);
        fill(static_cast<int>(state.range()));
        if (!base->save(path))
            state.SkipWithError("The base was not saved");
    }

    void fill(int count) const {
        // Lives until the end of `fill`, so that it spans all the additions.
        const TTreeModel::Batch batch(base->model());
        const QString date = base->now();
        for (int id = 0; id < count; ++id) {
            // Whole division groups the records: 0 to 99 go to "chapter 0", 100 to 199 to "chapter
            // 1". 20,000 records make 200 chapters.
            TTextDirectory& chapter =
                base->folderByPath(base->rootFolder(), QString("chapter %1").arg(id / kRecordsPerFolder));
            TTextRecord& record = base->addTextRecord(QString("text %1").arg(id), chapter);
            for (int language = 0; language < kLanguages; ++language) {
                record.setText(language, Word, QString("Word %1").arg(id), date);
                record.setText(language, Sentence1, QString("Find the key of room %1 and open it.").arg(id), date);
            }
        }
    }
};

void measure(benchmark::State& state, const std::function<bool()>& work) {
    for ([[maybe_unused]] auto _ : state) {
        if (!work())
            return state.SkipWithError("The work failed");
    }
    // Linux gives the peak in KiB, and for the whole life of the process. It includes building the
    // base and never falls, so a benchmark that runs after a larger one reports at least that
    // one's peak. To compare peaks, run each alone.
    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    state.counters["peak_MiB"] = static_cast<double>(usage.ru_maxrss) / 1024;
}

void openBase(benchmark::State& state) {
    LargeBase large(state);
    // Only the base in memory goes; its file stays. Otherwise two bases would be in memory while
    // loading.
    large.base.reset();
    measure(state, [&] { return TTextsFile::load(large.path, large.prompts, large.clock).ok(); });
}

void saveWithDatabase(benchmark::State& state) {
    LargeBase large(state);
    // The database is written only when the file was saved.
    measure(state, [&] { return large.base->save(large.path) && TTextsDB::save(*large.base); });
}

void importAllFromCsv(benchmark::State& state) {
    LargeBase large(state);
    // Exported once and outside the timing. Every round then imports the same lines into the base
    // that they came from.
    exportTxt(*large.base, large.folder / "all.csv", large.codes, true, large.prompts);
    measure(state, [&] { return importCsv(*large.base, large.folder / "all.csv", large.codes, large.prompts); });
}

void importFirstTranslations(benchmark::State& state) {
    LargeBase large(state);
    exportTxt(*large.base, large.folder / "en.csv", {"en"}, true, large.prompts);
    // The tabs keep the replacement to the language column, as "en" also stands in "open". The
    // sentence of record 7 becomes "Najdi klíč od pokoje 7 a otevři jej."
    const QByteArray lines = large.folder.read("en.csv")
                                 .replace("\ten\t", "\tcz\t")
                                 .replace("Find the key of room", "Najdi klíč od pokoje")
                                 .replace("and open it", "a otevři jej");
    const QString path = large.folder.write("cz.csv", lines);
    measure(state, [&] { return importCsv(*large.base, path, {"cz"}, large.prompts); });
}

void sizes(benchmark::internal::Benchmark* benchmark) {
    // Ten times the records, for the goal that compares the two times.
    benchmark->Arg(2'000)->Arg(20'000)->Unit(benchmark::kMillisecond);
}

BENCHMARK(openBase)->Apply(sizes);
BENCHMARK(saveWithDatabase)->Apply(sizes);
BENCHMARK(importAllFromCsv)->Apply(sizes);
// One round only: after it the base has the translations, and a second would no longer import
// first ones.
BENCHMARK(importFirstTranslations)->Apply(sizes)->Iterations(1);

} // namespace

} // namespace tessarine::texts
