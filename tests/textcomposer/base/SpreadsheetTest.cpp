/*
 * Sends exported texts through imitations of spreadsheets and translators and checks what the
 * import makes of them. opened() reads the export as a spreadsheet would, the tests then shuffle
 * and edit the cells, and saved() writes the file that goes to importCsv(). Meanwhile translate()
 * or the test itself works out which texts the base should hold afterwards, and expectTexts()
 * compares. One test uses stored samples; the others draw their choices from a seeded generator,
 * so a seed fixes a run and an added draw shifts those after it.
 */
#include "tests/support/files/TestFolders.h"
#include "tests/support/random/Seeds.h"
#include "tests/support/texts/TextsSamples.h"
#include "textcomposer/base/exchange/TextsExport.h"
#include "textcomposer/base/exchange/TextsImport.h"

#include <QDir>
#include <QTextCodec>

#include <numeric>
#include <random>

namespace tessarine::texts {
namespace {

using namespace test;

/// Goes on with every import, and decides about texts that are newer here.
struct Translators : Prompts {
    bool agreesAboutNewer = false;
    bool askedAboutNewer = false;
    QString refused;

    // Prompts are told apart by pieces of their wording, so these have to match the messages. A
    // question about newer texts gets the cautious answer until agreesAboutNewer is set; other
    // questions get "Yes" if that is on offer.
    Answer ask(const Prompt& prompt) override {
        const bool isAboutNewer = prompt.text.contains("imported here since");
        askedAboutNewer = askedAboutNewer || isAboutNewer;
        refused += prompt.text.contains("have come back") ? prompt.informativeText : QString();
        const bool agrees = prompt.answers.testFlag(Answer::Yes) && (!isAboutNewer || agreesAboutNewer);
        return agrees ? Answer::Yes : prompt.cautiousAnswer();
    }
};

struct Spreadsheets : TextsBaseTest {
    /// Record, language and field
    using Place = std::tuple<int, int, int>;

    Translators user;

    [[nodiscard]] std::map<Place, QString> texts() const {
        std::map<Place, QString> all;
        for (const TRecord* record : base->records()) {
            const auto* text = dynamic_cast<const TTextRecord*>(record);
            // The cast gives null for a record that is no text. The empty map then stands in, and
            // the record adds no places.
            for (const auto& [language, texts] : text ? text->languages : std::map<int, LanguageTexts>()) {
                for (const int field : kWrittenFields)
                    all[{record->id, language, field}] = texts.fields[field].text();
            }
        }
        return all;
    }

    // The map is a copy because operator[] inserts missing places. A place that nobody expected
    // thus has to be empty.
    void expectTexts(std::map<Place, QString> expected, const QString& traveller) const {
        for (const auto& [place, text] : texts()) {
            const auto [id, language, field] = place;
            EXPECT_EQ(text, expected[place])
                << traveller << ": " << id << ' ' << languageCodes()[language] << ' ' << field;
        }
    }
};

// Calc has opened an export of "texts.xml" with the settings of its import window that the files are named after, and
// has saved it again.
TEST_F(Spreadsheets, WhatCalcHasOnlyOpenedAndSavedChangesNothing) {
    const QDir samples(fromPath(sourceFolder() / "tests/textcomposer/base/calc"));
    const QStringList files = samples.entryList({"*.csv"});
    ASSERT_FALSE(files.isEmpty());
    for (const QString& file : files) {
        load(samples.filePath("texts.xml"));
        const auto before = texts();
        EXPECT_TRUE(importCsv(*base, samples.filePath(file), base->enabledLanguages(), user)) << file;
        expectTexts(before, file);
    }
    EXPECT_FALSE(user.askedAboutNewer);
}

using Sheet = std::vector<QStringList>;

/// What a spreadsheet makes of a file whose lines it divides at tabs, commas and semicolons.
Sheet opened(const QString& text) {
    Sheet sheet{{QString()}};
    bool isQuoted = false;
    for (int i = 0; i < text.size(); ++i) {
        QString& cell = sheet.back().back();
        // Inside quotes, a doubled quote stands for one. Outside, a quote opens only an empty
        // cell: 5" nails keeps its quote when it stands bare, and "5"" nails" reads as the same
        // text.
        if (text[i] == '"' && isQuoted && text.mid(i + 1, 1) == "\"")
            cell += text[++i];
        else if (text[i] == '"' && (isQuoted || cell.isEmpty()))
            isQuoted = !isQuoted;
        else if (isQuoted || !QString("\t,;\n").contains(text[i]))
            cell += text[i];
        else if (text[i] != '\n')
            sheet.back() << QString();
        else if (i + 1 < text.size())
            sheet.push_back({QString()});
    }
    return sheet;
}

/// What it shows for a text that it takes for a value.
QString shownFor(const QString& text) {
    static const QMap<QString, QString> values{
        {"007", "7"}, {"+50", "50"}, {"=)", "Err:508"}, {"true", "TRUE"}, {"3,50", "3,5"}};
    return values.value(text, text);
}

bool isInQuotes(const QString& text) {
    return text.size() > 1 && text.startsWith('"') && text.endsWith('"');
}

struct RandomTravels : Spreadsheets, testing::WithParamInterface<unsigned> {
    static constexpr int kRecords = 6;

    // Has to be declared before isOnTheWeb, whose initial value is the first number drawn.
    std::mt19937 random{GetParam()};
    /// Spreadsheets on the web save tab-separated texts without quotes around them, and without their line breaks.
    const bool isOnTheWeb = below(4) == 0;

    int below(int count) { return static_cast<int>(random() % count); }
    // Returns a copy, so the list may be a temporary. It must not be empty, as below(0) would
    // divide by zero.
    template <typename List>
    auto oneOf(const List& list) {
        return *std::next(std::begin(list), below(static_cast<int>(std::size(list))));
    }

    void changeTexts(int times, int firstId) {
        static const std::map<int, QStringList> texts{
            {kEnglish,
             {"Play", "Hello, sailor", "\"Now\"", "\"Light it,", "quickly!\" he said", "two\nlines",
              "two\nmore; \"lines\"", "Well: \"done\"", "007", "+50", "=)", "true", "5\" nails", "To be,\tor",
              "cosy caf\u00E9", ""}},
            {kGerman,
             {"Sch\u00F6ne Gr\u00FC\u00DFe", "\u201EJetzt\u201C", "\"Erst das \u00D6l,", "dann der Docht.\"",
              "\u00C4h\nja", "Los", "3,50", "M\u00FChe; Not", ""}},
            {kRussian,
             {"\u0418\u0433\u0440\u0430\u0442\u044C", "\u042F", "\u00AB\u0414\u0430\u00BB, \u043D\u0435\u0442",
              "\u0415\u0451", "\u0434\u0432\u0435\n\u0441\u0442\u0440\u043E\u043A\u0438", ""}}};
        for (; times > 0; --times) {
            const auto& [language, samples] = oneOf(texts);
            const int id = firstId + below(kRecords - firstId);
            text(id).setText(language, oneOf(kWrittenFields), oneOf(samples), base->now());
        }
    }

    /// Loses lines and moves the others. The first text stays: it tells which encoding the file was taken for.
    void shuffleLines(Sheet& sheet) {
        const auto first =
            std::ranges::find_if(sheet, [](const QStringList& row) { return row[0] == "0" && row[3] == "de"; });
        // Puts the German line of record 0 behind the heading, out of reach of the cut. Of 19
        // rows, 2 to 19 are kept, these two among them; the last shuffle then mixes the line in
        // with the others.
        std::iter_swap(sheet.begin() + 1, first);
        std::shuffle(sheet.begin() + 2, sheet.end(), random);
        if (below(2) > 0)
            sheet.resize(2 + below(static_cast<int>(sheet.size()) - 1));
        std::shuffle(sheet.begin() + 1, sheet.end(), random);
    }

    void shuffleColumns(Sheet& sheet) {
        // One order serves all rows, so each heading stays above its cells. translate() finds
        // columns by number and has to run before this.
        std::vector<int> order(sheet[0].size());
        std::iota(order.begin(), order.end(), 0);
        std::shuffle(order.begin(), order.end(), random);
        for (QStringList& row : sheet) {
            const QStringList former = row;
            std::ranges::transform(order, row.begin(), [&](int column) { return former[column]; });
        }
    }

    /// Types new texts into a few cells. Gives what the import has to make of the sheet once all questions are answered
    /// with "Yes".
    std::map<Place, QString> translate(Sheet& sheet, std::map<Place, QString> exported) {
        std::map<Place, QString> current = texts();
        std::map<Place, QString> expected = current;
        for (std::size_t i = 1; i < sheet.size(); ++i) {
            for (std::size_t column = 0; column < kWrittenFields.size(); ++column) {
                QString& cell = sheet[i][5 + static_cast<int>(column)];
                const Place place{sheet[i][0].toInt(), *languageOf(sheet[i][3]), kWrittenFields[column]};
                const QString old = exported[place];
                const bool isMisread = cell != old;
                cell = shownFor(cell);
                if (isOnTheWeb)
                    cell.replace('\n', ' ').replace('\t', ' ');
                QString& text = expected[place];
                // A cell that is not retyped counts only if the text here has changed since the
                // export. Exported as 007 and unchanged here, a text stays 007 though the cell
                // shows 7; changed here to Play, it becomes 7. Misread, empty and error cells
                // leave the newer text alone. On the web the cell also loses quotes around it, so
                // "Now" becomes Now, unless the text here has them too. The German word of record
                // 0 is not retyped, because it has to show the encoding.
                if (place != Place(0, kGerman, Word) && below(10) == 0)
                    text = cell = QString("%1 neue Z\u00FCge").arg(random());
                else if (text != old && !isMisread && cell != "Err:508" && !cell.isEmpty())
                    text = isOnTheWeb && isInQuotes(cell) && !isInQuotes(text) ? cell.mid(1, cell.size() - 2) : cell;
            }
            // A letter that could not be read may have taken the separator behind it along.
            if (!sheet[i].join("").contains(QChar::ReplacementCharacter))
                continue;
            // Takes back what the loop above expected for this row, new texts included: the import
            // has to leave the whole line alone.
            for (const int field : kWrittenFields) {
                const Place place{sheet[i][0].toInt(), *languageOf(sheet[i][3]), field};
                expected[place] = current[place];
            }
        }
        return expected;
    }

    QByteArray saved(const Sheet& sheet) {
        // One separator serves the whole file, and a cell is quoted for a separator only if it
        // contains this one: between tabs, Hello, sailor stays bare.
        const QChar separator = isOnTheWeb ? QChar('\t') : oneOf(QString("\t,;"));
        QStringList lines;
        for (QStringList row : sheet) {
            for (QString& cell : row) {
                if (!isOnTheWeb && (cell.contains('"') || cell.contains('\n') || cell.contains(separator)))
                    cell = '"' + cell.replace("\"", "\"\"") + '"';
            }
            lines << row.join(separator);
        }
        return lines.join(isOnTheWeb ? "\r\n" : "\n").toUtf8();
    }
};

TEST_P(RandomTravels, ChangeOnlyWhatTheTranslatorHasChanged) {
    QByteArray records;
    for (int id = 0; id < kRecords; ++id)
        records += QString(R"(<t n="n%1" d="texts.xml/" iid="%1"/>)").arg(id).toUtf8();
    loadRecords(records);
    changeTexts(60, 0);
    // Provides the German line that shuffleLines() looks for, with letters outside ASCII that show
    // how the file was read. The random changes alone guarantee neither.
    text(0).setText(kGerman, Word, "Sch\u00F6ne Gr\u00FC\u00DFe", base->now());
    const QStringList codes{"en", "de", "ru"};
    ASSERT_TRUE(exportTxt(*base, folder / "out.csv", codes, below(2) > 0, user));
    const auto exported = texts();
    // Makes the changes that follow later than the export, and so newer than what comes back.
    clock.time = clock.time.addSecs(60);
    const int newer = below(4);
    changeTexts(newer, 1);

    const QByteArray encoding =
        oneOf(std::array{"UTF-8", "UTF-8", "UTF-8", "UTF-8", "windows-1251", "windows-1252", "IBM850", "IBM866",
                         "macintosh", "KOI8-U", "ISO-8859-2", "GBK", "Shift_JIS"});
    // Whoever has saved the damage may open it again.
    QString read = QString::fromUtf8(folder.read("out.csv"));
    // Each pass reads UTF-8 bytes in the drawn encoding, so a second one garbles the garbled text
    // again. Drawn as UTF-8, the text comes through unchanged.
    for (int times = below(4) == 0 ? 2 : 1; times > 0; --times)
        read = QTextCodec::codecForName(encoding)->toUnicode(read.toUtf8());
    Sheet sheet = opened(read);
    shuffleLines(sheet);
    const auto expected = translate(sheet, exported);
    shuffleColumns(sheet);
    const QString returned = folder.write("in.csv", saved(sheet));

    const auto before = texts();
    // An import may stop only over newer texts, and then it must not have changed anything. The
    // same file goes through once the user agrees.
    if (!importCsv(*base, returned, codes, user)) {
        EXPECT_TRUE(user.askedAboutNewer && newer > 0);
        expectTexts(before, "stopped");
        user.agreesAboutNewer = true;
        ASSERT_TRUE(importCsv(*base, returned, codes, user));
    }
    expectTexts(expected, encoding + (isOnTheWeb ? " on the web" : ""));
}

struct HonestEdits : RandomTravels {
    /// By language
    std::map<int, QStringList> sentences;
    /// The letters of each language, without others that they may be mistaken for.
    std::map<int, QString> letters;

    HonestEdits() {
        const QByteArray lines =
            readFile(fromPath(sourceFolder() / "tests/textcomposer/base/sentences.txt")).valueOr({});
        for (const QString& line : QString::fromUtf8(lines).split('\n', Qt::SkipEmptyParts)) {
            const int language = *languageOf(line.section('\t', 0, 0));
            sentences[language] << line.section('\t', 1);
            letters[language] += line.section('\t', 1).remove(QRegularExpression("\\P{L}"));
        }
    }

    static QChar withoutMark(QChar letter) { return QString(letter).normalized(QString::NormalizationForm_D).front(); }

    /// Puts a mark on a letter, takes it away or changes it.
    QString withAnotherMark(QString text, int language) {
        // The text must not be empty. From é, a drawn è gives è, while a drawn a gives plain e; a
        // letter without a mark may stay as it was.
        const int place = below(text.size());
        const QChar plain = withoutMark(text[place]);
        const QChar other = oneOf(letters[language]);
        return text.replace(place, 1, withoutMark(other) == plain ? other : plain);
    }

    /// What a translator may make of a text.
    QString edited(const QString& text, int language) {
        static const QRegularExpression price("^\\d+([.,]\\d+)?$");
        // The maximum keeps below() from dividing by zero. An empty text can only become a whole
        // sentence, since below(1) is 0.
        const int place = below(std::max(text.size(), 1));
        // A price only gains zeros: 3,50 becomes 3,500, and 12 becomes 12.00 or 12,00.
        if (text.contains(price))
            return text + (text.contains(QRegularExpression("[.,]")) ? "0" : below(2) > 0 ? ".00" : ",00");
        switch (below(text.isEmpty() ? 1 : 7)) {
        case 0:
            return oneOf(sentences[language]);
        case 1:
            return QString(text).remove(place, 1 + below(3));
        case 2:
            return QString(text).insert(place, oneOf(letters[language]));
        case 3:
            return QString(text).remove(QRegularExpression("\\p{Po}+$")) + '?';
        case 4:
            return QString(text).replace(QChar(0xFF1F), "?").replace(QChar(0x2026), "?");
        case 5:
            return text.toUpper();
        default:
            return withAnotherMark(text, language);
        }
    }
};

TEST_P(HonestEdits, AreNeverRefused) {
    const QStringList codes = languageCodes().mid(0, 13);
    QByteArray records;
    for (int id = 0; id < 60; ++id)
        records += QString(R"(<t n="n%1" d="texts.xml/" iid="%1"/>)").arg(id).toUtf8();
    loadRecords(records);
    // Each text is filled with a chance of 0 to 3 in 4; at 0 the base has only empty texts.
    const int filled = below(4);
    for (int id = 0; id < 60; ++id) {
        for (const auto& [language, texts] : sentences)
            text(id).setText(language, Word, below(4) < filled ? oneOf(texts) : QString(), base->now());
    }
    ASSERT_TRUE(exportTxt(*base, folder / "out.csv", codes.mid(below(13), 1 + below(3)), true, user));
    Sheet sheet = opened(folder.read("out.csv"));
    const Sheet header{sheet.front()};
    sheet.erase(sheet.begin());
    std::shuffle(sheet.begin(), sheet.end(), random);
    const bool isWhole = below(2) > 0;
    const std::size_t count = 1 + below(below(2) > 0 ? 5 : static_cast<int>(sheet.size()));

    std::map<Place, QString> expected = texts();
    for (std::size_t i = 0; i < count; ++i) {
        const int language = *languageOf(sheet[i][3]);
        sheet[i][5] = edited(sheet[i][5], language);
        expected[{sheet[i][0].toInt(), language, Word}] = sheet[i][5];
    }
    // About half of the runs return the edited lines alone, the others all lines of the export.
    if (!isWhole)
        sheet.resize(count);
    sheet.insert(sheet.begin(), header.front());
    ASSERT_TRUE(importCsv(*base, folder.write("in.csv", saved(sheet)), codes, user));
    EXPECT_EQ(user.refused, "");
    expectTexts(expected, "edited");
}

// Each suite needs its own line: HonestEdits inherits the parameter from RandomTravels, but not
// its seeds.
INSTANTIATE_TEST_SUITE_P(Seeds, HonestEdits, testing::ValuesIn(seedsOr({1, 2, 3, 4, 5, 6, 7, 8})));
INSTANTIATE_TEST_SUITE_P(Seeds, RandomTravels, testing::ValuesIn(seedsOr({1, 2, 3, 4, 5, 6, 7, 8})));

} // namespace
} // namespace tessarine::texts
