/*
 * Checks that texts go out to translators and come back unharmed: export to CSV and XML, import of
 * both into the records they came from, and import of CSV as new records. What an import does
 * depends on the columns or attributes of the file, the chosen languages and the answers queued in
 * prompts, where a question without an answer counts as declined. Many expected values rest on the
 * sample records: "Play" with id 0 has "Go", "Los" and "Drei", and "Quit" with id 1 has "Stop".
 * Cases of a loop share one base, so they set its texts anew.
 */
#include "tests/support/qt/QtTesting.h"

#include "tests/support/texts/TextsSamples.h"
#include "textcomposer/base/ArabicShaping.h"
#include "textcomposer/base/exchange/TextsExport.h"
#include "textcomposer/base/exchange/TextsImport.h"

#include <QTextCodec>

namespace tessarine::texts {
namespace {

using namespace test;
using testing::ElementsAre;

struct TranslationExchange : TextsBaseTest {
    // The lines stay in the folder as in.csv, and some tests import that file a second time as new
    // records.
    bool importLines(const QByteArray& lines, const QStringList& codes = {"de"}) {
        return importCsv(*base, folder.write("in.csv", lines), codes, prompts);
    }
};

TEST_F(TranslationExchange, CsvHasALineForEachRecordAndLanguage) {
    text(0).setText(kGerman, Sentence1, "a\tb\nc", "today");
    // A comma is quoted in the export just like a tab or a line break, although only the tab
    // separates the columns.
    text(0).setText(kGerman, Sentence2, "Eins, zwei", "today");
    const QByteArray lines = "id\tpath\tname\tlang\tdate\tword\tsentence1\tsentence2\tsentence3\n0\ttexts.xml/"
                             "\tPlay\tde\ttoday\tLos\t\"a\tb\nc\"\t\"Eins, zwei\"\tDrei\n";
    ASSERT_TRUE(exportTxt(*base, folder / "out.csv", {"de"}, false, prompts));
    EXPECT_EQ(folder.read("out.csv"), lines);
    // With the flag set, "Quit" gets a line too, although it has no German text. Its date is the
    // present one of the clock and its four texts are empty.
    ASSERT_TRUE(exportTxt(*base, folder / "out.csv", {"de"}, true, prompts));
    EXPECT_EQ(folder.read("out.csv"), lines + "1\ttexts.xml/\tQuit\tde\t05.03.20 14:07:09\t\t\t\t\n");

    // A path that leads through texts.xml, which is a file and no folder, cannot be created.
    EXPECT_FALSE(exportTxt(*base, folder / "texts.xml/out.csv", {"de"}, true, prompts));
    EXPECT_TRUE(prompts.said("Export file has not been created."));
}

TEST_F(TranslationExchange, CsvReplacesTheChosenLanguagesButNotTheVoice) {
    // The file has a byte order mark, a column that nobody knows and no column for sentence3, so
    // "Drei" stays. A quote that does not begin a cell is a plain character, as in the text for id
    // 0. The English line is passed over because only "de" is chosen.
    ASSERT_TRUE(
        importLines("\xEF\xBB\xBFnote\tid\tlang\tword\r\n\t0\tde\t5\" \"Auf\"\r\n\t1\ten\tHalt\r\n\t2\tde\tx\r\n"));
    EXPECT_TRUE(prompts.shown.empty());
    EXPECT_TRUE(saved().contains(
        R"(<l n="de" d="05.03.20 14:07:09" r="9" v="los.ogg"><c n="0" v="5&quot; &quot;Auf&quot;"/><c n="4" v="Drei"/></l>)"));
    EXPECT_EQ(text(1).text(kEnglish, Word), "Stop");
}

TEST_F(TranslationExchange, OnlyTextsThatTheFileHasAPlaceForAreReplaced) {
    // An empty cell empties "Drei" only in the third case, where the line has the very date of the
    // record. Without a date, as in the second, the text stays. In the last, each record has a
    // line for one language only, and "Los" is not touched by the English one.
    const std::pair<QByteArray, QString> cases[] = {
        {"id;lang\n0;de", "Go Los Drei"},
        {"id;lang;word;sentence3\n0;de;Auf;", "Go Auf Drei"},
        {"id;lang;date;sentence3\n0;de;01.01.20 10:00:00;", "Go Los "},
        {"id;lang;word\n0;fr;Allez", "Go Los Drei"},
        {"id;lang;word\n0;en;Run\n1;de;Halt", "Run Los Drei"},
    };
    for (const auto& [lines, texts] : cases) {
        loadRecords(kSampleRecords);
        prompts.answers = {Answer::Yes};
        ASSERT_TRUE(importLines(lines, {"en", "de", "fr"}));
        const QStringList found{text(0).text(kEnglish, Word), text(0).text(kGerman, Word),
                                text(0).text(kGerman, Sentence3)};
        EXPECT_EQ(found.join(' '), texts) << lines.toStdString();
    }
    loadRecords(kSampleRecords);
    // The file holds English alone. That German is chosen for the import as well must not empty
    // the German texts.
    ASSERT_TRUE(exportXml(*base, folder / "out.xml", {"en"}, prompts));
    ASSERT_TRUE(importXml(*base, folder / "out.xml", {"en", "de"}, prompts));
    EXPECT_EQ(text(0).text(kGerman, Word), "Los");
}

TEST_F(TranslationExchange, WhatAnotherTranslatorHasFilledIsNotEmptied) {
    // An empty text in the file empties the one here only if the dates agree, and the record has
    // 01.01.20 10:00:00. A date 30 seconds later does not agree, nor does one that cannot be read,
    // but "01.01.2020 10:00" names no seconds and does.
    const std::pair<QByteArray, QString> cases[] = {
        {"31.12.19 10:00:00", "Los"}, {"", "Los"},           {"soon", "Los"},           {"01.01.20 10:00:30", "Los"},
        {"02.01.20 10:00:00", "Los"}, {"02.01.2020", "Los"}, {"01.01.20 10:00:00", ""}, {"01.01.2020 10:00", ""}};
    for (const auto& [date, word] : cases) {
        // The line for id 1 is there because a record that the file lacks would raise a question,
        // and none is expected here.
        const QByteArray csv = "id;lang;date;word\n0;de;" + date + ";\n1;de;" + date + ";Halt";
        // In XML an empty text is one without its c element, so the bare l element says the same
        // as the empty cell of the CSV.
        const QByteArray xml = R"(<t iid="0"><l n="de" d=")" + date + R"("/></t><t iid="1"/><t iid="2"/>)";
        for (const bool isXml : {false, true}) {
            loadRecords(kSampleRecords);
            prompts.shown.clear();
            const QString file = folder.write("in", isXml ? textsFileWith(xml) : csv);
            ASSERT_TRUE((isXml ? importXml : importCsv)(*base, file, {"de"}, prompts));
            EXPECT_EQ(text(0).text(kGerman, Word), word) << date.data() << isXml;
            EXPECT_TRUE(prompts.shown.empty());
        }
    }
}

TEST_F(TranslationExchange, NorIsItWhenTheSameFileComesAgain) {
    // The file has no element for Word and a date other than that of the sample record, so the
    // first pass leaves "Los" alone. The second must do the same, whatever the first has changed
    // in the record.
    const QByteArray german = R"(<t iid="0"><l n="de" d="02.01.20 10:00:00"><c n="1" v="Eins"/></l></t>)";
    const QString path = folder.write("in.xml", textsFileWith(german + R"(<t iid="1"/><t iid="2"/>)"));
    for (int times = 0; times < 2; ++times) {
        ASSERT_TRUE(importXml(*base, path, {"de"}, prompts));
        EXPECT_EQ(text(0).text(kGerman, Word) + text(0).text(kGerman, Sentence1), "LosEins");
    }
}

TEST_F(TranslationExchange, ATextKeepsItsOwnBlanks) {
    // Blanks round column names, ids and language codes are dropped, as in " id" and "de ". Those
    // of a text belong to it, even at the end of a line, as in "Halt ".
    const std::pair<QByteArray, QString> cases[] = {
        {"id\tlang\tword\tsentence1\r\n1\tde\tNew level:  \t\r\n", "New level:  "},
        {" id\tlang\tword \n 1\tde\tHalt ", "Halt "},
        {"word;id;lang\n  Halt;1;de \n", "  Halt"},
    };
    for (const auto& [lines, word] : cases) {
        // The files have no line for id 0, and the question about that needs its Yes.
        prompts.answers = {Answer::Yes};
        ASSERT_TRUE(importLines(lines));
        EXPECT_EQ(text(1).text(kGerman, Word), word);
    }
}

TEST_F(TranslationExchange, ArabicGoesOutAndComesBackAsItIsTyped) {
    // The number at the end shows whether digits keep their order: with "6" added it is 56, and
    // must still be 56 when the display forms have been turned back into typed letters.
    const QString typed = "\u0628\u064A\u062A 5";
    text(0).setText(kArabic, Word, typed, "d");
    ASSERT_TRUE(exportTxt(*base, folder / "out.csv", {"ar"}, true, prompts));
    const QByteArray exported = folder.read("out.csv");
    EXPECT_TRUE(exported.contains(typed.toUtf8()));
    // The second is from an export that had the display forms.
    for (const QString& edited : {typed + "6", shapeArabic(typed + "6")}) {
        // The round before has changed the text, so it is set again to what the exported file
        // holds.
        text(0).setText(kArabic, Word, typed, "d");
        prompts.answers = {Answer::Yes};
        ASSERT_TRUE(importLines(QByteArray(exported).replace(typed.toUtf8(), edited.toUtf8()), {"ar"}));
        EXPECT_EQ(text(0).text(kArabic, Word), typed + "6");
        EXPECT_EQ(text(0).languages[kArabic].fields[Word].shown, shapeArabic(typed + "6"));
    }
}

TEST_F(TranslationExchange, WhatAnotherEncodingHasDamagedStaysAsItWas) {
    const QString typed = "\u00BF\u041F\u0440\u0438\u0432\u0435\u0442, caf\u00E9 \U0001F600?";
    struct Case {
        QByteArray lines;
        QString word;
        const char* told;
    };
    const Case cases[] = {
        {"0;de;???????, caf? ??\?\n1;de;Ja", typed, "1 texts"},
        {"0;de;???????, caf? ?\?\n1;de;Ja", typed, "1 texts"},
        {"0;de;?" + typed.mid(1).toUtf8() + "\n1;de;Ja", typed, "1 texts"},
        {"0;de;Ach was??\n1;de;Ja", "Ach was??", nullptr},
        // Windows-1251
        {"0;de;\xCF\xF0\xE8\n1;de;Ja", typed, "Save the file as \"CSV UTF-8\""},
        // Nobody can tell whose line that was.
        {"xx\n1;de;Ja", typed, "CSV file is broken"},
    };
    for (const auto& [lines, word, told] : cases) {
        text(0).setText(kGerman, Word, typed, "d");
        prompts.shown.clear();
        prompts.answers = {Answer::Yes, Answer::Yes};
        ASSERT_TRUE(importLines("id;lang;word\n" + lines)) << lines.toStdString();
        EXPECT_EQ(text(0).text(kGerman, Word), word) << lines.toStdString();
        // Damage in one line must not hold back the line of another record that is whole.
        EXPECT_EQ(text(1).text(kGerman, Word), "Ja") << lines.toStdString();
        // told is null where no message is looked for. A "1" at its start marks the cases in which
        // the number of damaged texts has to be told, and in the others that message must not
        // appear.
        EXPECT_EQ(prompts.said("texts have come back"), told && told[0] == '1') << lines.toStdString();
        EXPECT_TRUE(!told || prompts.said(told)) << lines.toStdString();
    }
}

/// What is left of a text that was saved as UTF-8 and opened in another encoding, time after time.
QByteArray misread(const QString& text, const std::vector<const char*>& encodings) {
    QByteArray bytes = text.toUtf8();
    // Each round takes the UTF-8 bytes for another encoding and writes the result as UTF-8 again.
    // With windows-1252 the bytes C4 B0 of U+0130 become C3 84 C2 B0. The codec has to be known to
    // Qt, as codecForName returns null for others.
    for (const char* encoding : encodings)
        bytes = QTextCodec::codecForName(encoding)->toUnicode(bytes).toUtf8();
    return bytes;
}

TEST_F(TranslationExchange, TextsStayInALanguageWhoseLettersTheFileHasLost) {
    const QString stored[] = {"\u0130yi", "Hay\u0131r, sa\u011F ol", "+5 para"};
    struct Case {
        QByteArray lines;
        QStringList words;
    };
    // Plain letters count as damage only while nothing else in the language has changed. "Tamam"
    // or "6 para" shows that somebody has worked on the file, and then "Hayir, sag ol" is taken
    // too. In the last case CD B3 happens to be valid UTF-8, for U+0373, and only the bytes CF F0
    // of the next line show that the file has another encoding.
    const Case cases[] = {
        // Windows writes plain letters for those that its encoding has only with other marks.
        {"0;de;Iyi\n1;de;Hayir, sag ol\n3;de;+5 para", {stored[0], stored[1], stored[2]}},
        {"0;de;Iyi\n1;de;Hayir, sag ol\n3;de;+5 para\n0;en;caf\xC3\xA9", {stored[0], stored[1], stored[2]}},
        // A person does, where no encoding has one letter without the others.
        {"0;de;Iyi\n1;de;Hayir, sag ol\n3;de;+5 para\n0;en;\xC4\xB1", {"Iyi", "Hayir, sag ol", stored[2]}},
        {"0;de;Tamam\n1;de;Hayir, sag ol\n3;de;+5 para", {"Tamam", "Hayir, sag ol", stored[2]}},
        {"0;de;Iyi\n1;de;Hayir, sag ol\n3;de;6 para", {"Iyi", "Hayir, sag ol", "6 para"}},
        // What a changed text has lost shows only in others.
        {"0;de;?yi\n1;de;Ne?\n3;de;?", {stored[0], stored[1], stored[2]}},
        // UTF-8 that was opened as Windows-1252 and saved as what it seemed to be.
        {"0;de;\xC3\x84\xC2\xB0yi\n1;de;Hay\xC3\x84\xC2\xB1r\n3;de;Ja", {stored[0], stored[1], "Ja"}},
        // The same, where "\u00E0" has lost the fixed blank that it had become a part of.
        {"0;de;\xC3\x84\xC2\xB0yi\n1;de;Hay\xC3\x84\xC2\xB1r\n3;de;Velocit\xC3\x83  y!",
         {stored[0], stored[1], stored[2]}},
        {"0;de;" + misread(stored[0], {"windows-1252", "windows-1252"}) + "\n1;de;Ja", {stored[0], "Ja", stored[2]}},
        {"0;de;Sch\xC3\xB6n\n1;de;M\xC3\xB6we\n3;de;\xC3\x96l\xC2\xAB", {"Sch\u00F6n", "M\u00F6we", "\u00D6l\u00AB"}},
        // Windows-1251, in which a few words look like letters of Unicode.
        {"0;de;\xCD\xB3\n1;de;\xCF\xF0\xE8\xE2\xB3\xF2\n3;de;Ja", {stored[0], stored[1], "Ja"}},
    };
    // A third record with German text is needed, so that a case can show what one line says about
    // the others.
    loadRecords(kSampleRecords + R"(<t n="New" d="texts.xml/" iid="3"/>)");
    for (const auto& [lines, words] : cases) {
        const int ids[] = {0, 1, 3};
        for (int i = 0; i < 3; ++i)
            text(ids[i]).setText(kGerman, Word, stored[i], "d");
        prompts.answers = {Answer::Yes, Answer::Yes};
        ASSERT_TRUE(importLines("id;lang;word\n" + lines));
        QStringList found;
        for (const int id : ids)
            found << text(id).text(kGerman, Word);
        EXPECT_EQ(found, words) << lines.toStdString();
    }
}

TEST_F(TranslationExchange, FirstTranslationsShowByThemselvesThatTheyHaveLostLetters) {
    // russian is a text that the record already has in another language. There is no German one to
    // compare word with.
    struct Case {
        QByteArray word;
        bool isTaken;
        QString russian = "";
    };
    const Case cases[] = {
        {"Gr??e", false},
        {"? ??? %s!", false},
        {"Gr??e?", false, "Go?"},
        {"?!", true},
        {"\xE8\xA1\x8C?\xE8\xA1\x8C", true},
        {"???", true, "???"},
    };
    for (const auto& [word, isTaken, russian] : cases) {
        loadRecords(kSampleRecords);
        text(1).setText(kRussian, Word, russian, "d");
        // "Was?" ends like any question, and "Now?go!" is English. Both must be taken, even if the
        // text for id 1 is held back.
        ASSERT_TRUE(importLines("id;lang;word\n0;de;Was?\n0;en;Now?go!\n1;de;" + word, {"de", "en"}));
        EXPECT_EQ(text(1).text(kGerman, Word), isTaken ? QString(word) : "") << word.toStdString();
        EXPECT_EQ(text(0).text(kGerman, Word), "Was?") << word.toStdString();
        EXPECT_EQ(text(0).text(kEnglish, Word), "Now?go!");
    }
    // Two are no slip of the translator's.
    loadRecords(kSampleRecords);
    ASSERT_TRUE(importLines("id;lang;word;sentence3\n0;de;Was?;?ber\n1;de;Gr??e;", {"de"}));
    EXPECT_EQ(text(0).text(kGerman, Word), "Los");
}

TEST_F(TranslationExchange, ALanguageThatNobodyImportsShowsHowTheFileWasMisread) {
    // The apostrophe U+2019 is E2 80 99 in UTF-8, which windows-1252 shows as three characters.
    // The German text has no earlier one to be compared with, so only the English line can show
    // what has happened to the file.
    text(0).setText(kEnglish, Word, "The tower\u2019s door", "d");
    ASSERT_TRUE(importLines("id;lang;word\n0;en;The tower\u00E2\u20AC\u2122s door\n1;de;T\u00C3\u00BCr", {"de"}));
    EXPECT_EQ(text(1).text(kGerman, Word), "");
}

TEST_F(TranslationExchange, ATranslatorMayTakeMarksOffCapitals) {
    text(0).setText(kGerman, Word, "\u00C9t\u00E9", "d");
    text(1).setText(kGerman, Word, "\u00C9nergie", "d");
    // The file still has U+00E9, and windows-1252, for one, has the capital U+00C9 as well. The
    // plain "E" is therefore no lost letter but a change, and is taken.
    ASSERT_TRUE(importLines("id;lang;word\n0;en;Go\n0;de;Et\xC3\xA9\n1;de;Energie", {"de", "en"}));
    EXPECT_EQ(text(0).text(kGerman, Word), "Et\u00E9");
    EXPECT_EQ(text(1).text(kGerman, Word), "Energie");
}

TEST_F(TranslationExchange, WhatASpreadsheetMakesOfAValueIsNoTranslation) {
    // typed is what the base holds and shown what the file brings back. isTaken tells whether
    // shown replaces it or is seen as the same value in the dress of a spreadsheet.
    struct Case {
        QString typed;
        QString shown;
        bool isTaken;
    };
    // A value is held back only if typed could have turned into it. "1-2" may become 2 January or
    // 1 February in many spellings, and "1-50" January 1950, but "02/03/2026" has another day or
    // month. Spreadsheets drop a plus sign, leading zeros and final zeros, so "50" for "+50" is
    // held back and "+50" for "50" is taken. Words for true and false turn into capitals, whereas
    // "PLAY" for "Play" is a change.
    const Case cases[] = {
        {"=)", "Err:508", false},
        {"+50", "50", false},
        {"+10%", "10%", false},
        {"007", "7", false},
        {"3.50", "3.5", false},
        {"3,50", "3,5", false},
        {"1,000", "1000", false},
        {"12345678901234567890", "1.23457E+19", false},
        {"true", "TRUE", false},
        {"wahr", "TRUE", false},
        {"\u041B\u043E\u0436\u044C", "\u041B\u041E\u0416\u042C", false},
        {"1-2", "02/01/2026", false},
        {"24/7", "07/24/2026", false},
        {"1.5.", "2026-05-01", false},
        {"3/4", "03/04/26", false},
        {"1-2", "2-Jan", false},
        {"1-3", "01. Mrz", false},
        {"1-2", "01-f\u00E9vr", false},
        {"1-50", "Jan-50", false},
        {"1-2", "1\u67082\u65E5", false},
        {"0:05", "12:05:00 AM", false},
        {"22:30", "22:30:00", false},
        // Somebody may have typed these.
        {"1-2", "02/03/2026", true},
        {"1-2", "2-Mar", true},
        {"1-2", "2 min", true},
        {"1.2", "01.02.03", true},
        {"1-2", "02/01", true},
        {"10:30", "10:30:00 PM", true},
        {"1:02:03", "01:02:03", true},
        {"0:30", "00:30", true},
        {"50", "+50", true},
        {"1.5", "1,5", true},
        {"5", "5.00", true},
        {"10%", "20%", true},
        {"10 %", "10%", true},
        {"4.9", "4,90", true},
        {"1,000", "1 000", true},
        {"007", "8", true},
        {"7", "07", true},
        {"wahr", "FALSE", true},
        {"Play", "PLAY", true},
    };
    for (const auto& [typed, shown, isTaken] : cases) {
        text(0).setText(kGerman, Word, typed, "d");
        prompts.shown.clear();
        // This Yes is for "Quit", which has no line in the file.
        prompts.answers = {Answer::Yes};
        ASSERT_TRUE(importLines("id;lang;word\n0;de;" + shown.toUtf8()));
        EXPECT_EQ(text(0).text(kGerman, Word), isTaken ? shown : typed);
        EXPECT_EQ(prompts.said("1 texts have come back"), !isTaken) << shown.toStdString();
    }
}

TEST_F(TranslationExchange, WhatASpreadsheetMakesOfANameIsStillThatName) {
    // A name tells whether an id still means the same record. If "1" did not count as "01", the
    // line would be taken for that of another record and its text would not arrive.
    for (const auto& [name, shown] : {std::pair("01", "1"), {"1-2", "2-Jan"}, {"+10", "10"}, {"10:30", "10:30:00"}}) {
        text(0).setName(name);
        prompts.answers = {Answer::Yes};
        // The exclamation mark keeps the text itself from looking like a number or a date.
        ASSERT_TRUE(importLines(QByteArray("id;path;name;lang;word\n0;texts.xml/;") + shown + ";de;" + name + '!'));
        EXPECT_EQ(text(0).text(kGerman, Word), QString(name) + '!');
    }
}

TEST_F(TranslationExchange, NewerTextsAreReplacedOnlyOnceTheUserAgrees) {
    // date is that of the file and here that of the record in the base. A question is due only if
    // the file is surely older.
    struct Case {
        QByteArray date;
        bool asks;
        QByteArray here = "01.01.20 10:00:00";
    };
    // A date without seconds or without a time is compared only as far as it goes, so "43831", the
    // first of January 2020 as a day number, is not older than 10:00 of that day. 43830.8543402778
    // is 20:30:15 on the day before and asks. Dates that are empty or cannot be read ask nothing.
    // "12/05/2019" may be the 12th of May or the 5th of December: against 05.12.19 the second is
    // not older, against 06.12.19 both are.
    const Case cases[] = {
        {"31.12.19 23:59:59", true},
        {"01.01.2020 9:59", true},
        {"01.01.20 10:00:00", false},
        {"01.01.20 10:00", false},
        {"02.01.20 09:00:00", false},
        {"", false},
        {"2019-12-31 23:59:59", true},
        {"12/31/2019 11:59:59 PM", true},
        {"31/12/2019 23:59:59", true},
        {"2020-01-02 09:00:00", false},
        {"last year", false},
        {"2019/12/31 20:30", true},
        {"31-12-2019 20:30", true},
        {"31. 12. 2019 20:30", true},
        {"2019. 12. 31. 20:30", true},
        {"31.12.2019 20.30", true},
        {"2019-12-31T20:30:00", true},
        {"31.12.2019", true},
        {"2020-01-01", false},
        {"43830.8543402778", true},
        {"43831,4166666667", false},
        {"43831", false},
        // The fifth of December, also where a spreadsheet has taken the day for the month.
        {"12/05/2019 10:00:00", false, "05.12.19 10:00:00"},
        {"12/05/2019 10:00", false, "05.12.19 10:00:00"},
        {"12/05/2019 10:00:00", true, "06.12.19 10:00:00"},
    };
    // The XML is made from the sample records, so it has all of them. "Los" is replaced with
    // regard to case, which leaves "los.ogg" as it is. The CSV needs its line for id 1 to avoid a
    // question about that record.
    const auto fileWith = [&](bool isXml, const QByteArray& word, const QByteArray& date) {
        if (!isXml)
            return folder.write("in.csv", "id;lang;date;word\n0;de;" + date + ";" + word + "\n1;de;" + date + ";Halt");
        return folder.write(
            "in.xml",
            textsFileWith(QByteArray(kSampleRecords).replace("Los", word).replace("01.01.20 10:00:00", date)));
    };
    for (const auto& [date, asks, here] : cases) {
        for (const bool isXml : {false, true}) {
            loadRecords(QByteArray(kSampleRecords).replace("01.01.20 10:00:00", here));
            // The messages are cleared for each import, so that said() speaks of this call alone.
            const auto import = [&](const QString& path) {
                prompts.shown.clear();
                return (isXml ? importXml : importCsv)(*base, path, {"de"}, prompts);
            };
            const QString path = fileWith(isXml, "Auf", date);
            // No answer is queued yet, so an import that asks is declined and must leave "Los" in
            // place.
            EXPECT_EQ(import(path), !asks) << date.data();
            EXPECT_EQ(prompts.said("imported here since the file was written, and would be replaced:\nPlay (de)\n"),
                      asks);
            EXPECT_EQ(text(0).text(kGerman, Word), asks ? "Los" : "Auf");
            prompts.answers = {Answer::Yes};
            EXPECT_TRUE(import(path));
            EXPECT_EQ(text(0).text(kGerman, Word), "Auf");
            // Nor does the file of another translator undo that.
            prompts.answers.clear();
            // The Yes from above may still be queued where nothing was asked, hence the clearing.
            // This file is older than the import just made, so "Auf" stays unless somebody agrees.
            EXPECT_FALSE(import(fileWith(isXml, "Los", "01.01.20 10:00:00"))) << date.data();
        }
    }
}

TEST_F(TranslationExchange, AQuoteThatStaysOpenTakesNoOtherTexts) {
    // In the first three cases each line has all its four cells, with an id of its own, if the
    // quotes are read as plain characters. In the last, "er." would begin a line without an id, so
    // there the quotes enclose a text with a tab and a line break.
    const std::pair<QByteArray, QString> cases[] = {
        {"id\tlang\tword\tsentence3\n0\tde\t\"Komm,\t\n1\tde\tsagt er.\"\t", "\"Komm,||sagt er.\""},
        {"word\tsentence3\tid\tlang\n\"Komm,\t\t0\tde\nsagt er.\"\t\t1\tde", "\"Komm,||sagt er.\""},
        {"id\tlang\tword\tsentence3\n0\tde\t\"Komm,\tsagt er.\"\n1\tde\tHalt\t", "\"Komm,|sagt er.\"|Halt"},
        {"id\tlang\tword\tsentence3\n0\tde\t\"Komm,\tsagt\ner.\"\t\n1\tde\tHalt\t", "Komm,\tsagt\ner.||Halt"},
    };
    for (const auto& [lines, texts] : cases) {
        // "Drei" is removed from the sample so that sentence3 shows only what the file has put
        // there.
        loadRecords(QByteArray(kSampleRecords).replace("Drei", ""));
        EXPECT_TRUE(importLines(lines));
        const QStringList found{text(0).text(kGerman, Word), text(0).text(kGerman, Sentence3),
                                text(1).text(kGerman, Word)};
        EXPECT_EQ(found.join('|'), texts);
    }
}

TEST_F(TranslationExchange, PlainQuotesMayTakeThePlaceOfOthers) {
    text(0).setText(kEnglish, Word, "\u201CGo\u201D", "d");
    text(1).setText(kEnglish, Word, "Don\u2019t", "d");
    prompts.answers = {Answer::Yes};
    // Plain quotes are what a person types on a keyboard. Unlike plain letters that have lost
    // their marks, they do not count as damage.
    ASSERT_TRUE(importLines("id;lang;word\n0;en;'Go'\n1;en;Don't", {"en"}));
    EXPECT_EQ(text(0).text(kEnglish, Word) + text(1).text(kEnglish, Word), "'Go'Don't");
}

TEST_F(TranslationExchange, UnreadLinesCutNoTextOfSeveral) {
    text(0).setText(kGerman, Word, "zwei\nZeilen", "d");
    prompts.answers = {Answer::Yes, Answer::Yes};
    // Without quotes the text falls apart into "zwei" and a line that cannot be read. Taking
    // "zwei" alone would cut the stored text, so that one stays, while "Halt" is taken.
    ASSERT_TRUE(importLines("id;lang;word\n0;de;zwei\nZeilen\n1;de;Halt"));
    EXPECT_EQ(text(0).text(kGerman, Word) + text(1).text(kGerman, Word), "zwei\nZeilenHalt");
}

TEST_F(TranslationExchange, LinesEndInAnyOfTheThreeWays) {
    for (const char* end : {"\r", "\n", "\r\n"}) {
        // The @ stands for the line end under test, also inside the quoted text, where each of the
        // three has to become "\n".
        const QString lines = QString("id;lang;word@0;de;Auf@1;de;\"zwei@Zeilen\"@").replace('@', end);
        prompts.answers = {Answer::Yes};
        ASSERT_TRUE(importLines(lines.toUtf8()));
        EXPECT_EQ(text(0).text(kGerman, Word) + text(1).text(kGerman, Word), "Aufzwei\nZeilen");
        // Otherwise the "Auf" of this round would hide a failure in the next.
        text(0).setText(kGerman, Word, {}, "d");
    }
}

TEST_F(TranslationExchange, AnUntouchedTextComesBackAsItWas) {
    // The texts have quotes at the start, in the middle and at the end, separators and blanks at
    // the end, since these are what quoting can spoil on the way out or back.
    const QString texts[] = {
        "Catch ten \"fireflies\", quick!", "\"Now\"", "\"Now\" or \"", "a\tb ", "two\n\"lines\"  ", "\""};
    for (const QString& typed : texts) {
        text(1).setText(kEnglish, Word, typed, "d");
        text(1).setText(kEnglish, Sentence1, typed, "d");
        ASSERT_TRUE(exportTxt(*base, folder / "out.csv", {"en"}, true, prompts));
        ASSERT_TRUE(importLines(folder.read("out.csv"), {"en"}));
        EXPECT_TRUE(prompts.shown.empty());
        EXPECT_EQ(text(1).text(kEnglish, Word), typed);
        EXPECT_EQ(text(1).text(kEnglish, Sentence1), typed);
        // "d" is no date of the clock. That it is still there shows that an unchanged text is not
        // marked as imported.
        EXPECT_EQ(text(1).languages.at(kEnglish).date, "d");
    }
}

TEST_F(TranslationExchange, CsvOfASpreadsheetIsReadAsItsCellsWere) {
    prompts.answers = {Answer::Yes};
    // A doubled quote inside a quoted cell stands for one, and a line break in it becomes "\n". In
    // the line for id 0 text follows the closing quote, so the quotes there belong to the text.
    ASSERT_TRUE(importLines("\"id\",\"lang\",\"word\",\"sentence1\"\r\n"
                            "\"1\",\"de\",\"Fang \"\"zehn\"\", schnell!\",\"zwei\r\nZeilen \"\r\n"
                            "0,de,\"Halt\" sagt er,\"\"\r\n"));
    EXPECT_EQ(text(1).text(kGerman, Word), "Fang \"zehn\", schnell!");
    EXPECT_EQ(text(1).text(kGerman, Sentence1), "zwei\nZeilen ");
    EXPECT_EQ(text(0).text(kGerman, Word), "\"Halt\" sagt er");

    // Columns may be moved.
    for (const char* header : {"word;lang;id;", "\"word\";\"lang\";\"id\"", "word;lang;id;width;video"}) {
        text(0).setText(kGerman, Word, {}, "d");
        prompts.answers = {Answer::Yes};
        // "width" and "video" contain "id" and must not be taken for that column. A line may also
        // have fewer cells than the header.
        ASSERT_TRUE(importLines(header + QByteArray("\nAuf;de;0"))) << header;
        EXPECT_EQ(text(0).text(kGerman, Word), "Auf");
    }
    // Some programs write UTF-16 without its mark.
    const QString lines = "video;id;lang;word\n;0;de;\u00DCber";
    text(0).setText(kGerman, Word, {}, "d");
    prompts.answers = {Answer::Yes};
    // The size in bytes is twice the number of UTF-16 units. It has to be given, as every other
    // byte of the plain letters is zero and would end a C string.
    ASSERT_TRUE(importLines({reinterpret_cast<const char*>(lines.utf16()), 2 * lines.size()}));
    EXPECT_EQ(text(0).text(kGerman, Word), "\u00DCber");
}

TEST_F(TranslationExchange, AFlawedCsvThatIsDeclinedChangesNothing) {
    const QByteArray before = saved();
    // Lines are counted from 1 after the header, and an empty one counts as well. "DE" is not
    // accepted for "de". The literal with \xFC is split because the letters "be" would otherwise
    // be read as more hex digits. The last file is sound but lacks a record, which needs consent
    // too.
    const std::pair<QByteArray, QString> cases[] = {
        {"id;lang;word\n0;de;A\n\n1;de;B", "sting number 2 with text: \n"},
        {"id;lang;word\nx;de;A", "sting number 1 with text: x;de;A"},
        {"word;id;lang\nA;0", "sting number 1 with text: A;0"},
        {"id;lang;word\n0;de;A\n1;DE;B", "sting number 2 with text: 1;DE;B"},
        {"id;lang;word\n0;de;\xFC"
         "ber",
         "sting number 1 with text: 0;de;"},
        {"id;lang;word\n0;de;A", "records, whose texts stay as they are: "},
    };
    for (const auto& [lines, complaint] : cases) {
        prompts.shown.clear();
        EXPECT_FALSE(importLines(lines));
        EXPECT_TRUE(prompts.said(complaint)) << complaint;
    }
    // Without the columns for id and language no line can be assigned, so these files are refused
    // with a message of their own.
    for (const char* unusable : {"", "id", "id;word\n0;A"}) {
        prompts.shown.clear();
        EXPECT_FALSE(importLines(unusable));
        EXPECT_TRUE(prompts.said("must name the columns")) << unusable;
    }
    // An .ods or .xlsx file begins like this.
    EXPECT_FALSE(importLines(QByteArray("PK\3\4\24\0", 6)));
    EXPECT_TRUE(prompts.said("in.csv is not a CSV file."));
    EXPECT_FALSE(importCsv(*base, folder.path(), {"de"}, prompts));
    EXPECT_TRUE(prompts.said("Cannot open import file."));
    // One Yes is not enough: the No to the second question drops the whole import, also the sound
    // line for id 0.
    prompts.answers = {Answer::Yes, Answer::No};
    EXPECT_FALSE(importLines("id;lang;word\n0;de;A\n9;de;B"));
    EXPECT_TRUE(prompts.said("with id=9 not found"));
    EXPECT_EQ(saved(), before);
}

TEST_F(TranslationExchange, AQuestionIsNotTakenForAnotherWithTheSameAnswer) {
    loadRecords(kSampleRecords);
    const auto fileWith = [&](const char* line) {
        return folder.write("in.csv", QByteArray("id;path;name;lang;word;sentence1\n") + line);
    };
    // The new record gets id 3, the next one free after the samples, and not the 1 of the file.
    ASSERT_TRUE(importCsvAsNew(*base, fileWith("1;quiz/;mars;en;Mars is red;True"), {"en"}, prompts));
    prompts.answers = {Answer::Yes, Answer::Yes};
    ASSERT_TRUE(importCsv(*base, fileWith("3;quiz/;venus;en;Venus is a planet;True"), {"en"}, prompts));
    // The id and the answer "True" agree, but neither the name nor the question does, so the text
    // for "venus" must not land here.
    EXPECT_EQ(text(3).text(kEnglish, Word), "Mars is red");
    EXPECT_TRUE(prompts.said("Resource \"venus\" with id=3 not found"));
}

TEST_F(TranslationExchange, ALineOfADialogueIsNotTakenForTheOneThatHasItsNumberNow) {
    // "Quit" was named "Play" as the file was written, and has been changed since.
    prompts.answers = {Answer::Yes, Answer::Yes};
    ASSERT_TRUE(importLines("id;path;name;date;lang;word\n"
                            "1;texts.xml/;Play;31.12.19 10:00:00;en;Halt\n1;texts.xml/;Play;;de;Stopp"));
    // The name alone must not send the German line to record 0, which is called "Play" now, nor
    // the id alone to record 1.
    EXPECT_EQ(text(0).text(kGerman, Word), "Los");
    EXPECT_TRUE(prompts.said("Resource \"Play\" with id=1 not found"));
}

TEST_F(TranslationExchange, ARecordIsNotTakenForAnotherThatHadItsNumberInAnotherClone) {
    // A name that the base knows leads to its own record, so "Quit" goes to id 1 although the file
    // says 0. "Start" is unknown, but is still "Play" where the date of the record or its English
    // "Go" agrees. "Gull" has neither and goes nowhere. Without path and name the id decides.
    struct Case {
        const char* folder;
        const char* name;
        const char* date;
        // The German words of "Play" and "Quit" with a bar between them, so that a text in the
        // wrong record shows as well.
        QString words;
        const char* english = "";
    };
    // All have the number of "Play".
    const Case cases[] = {
        {"texts.xml/", "Play", "05.01.20 10:00:00", "Auf|"},
        {"texts.xml/", "Quit", "05.01.20 10:00:00", "Los|Auf"},
        {"texts.xml/", "Gull", "05.01.20 10:00:00", "Los|"},
        // It was moved, or renamed, after the file had been written.
        {"texts.xml/menu/", "Play", "05.01.20 10:00:00", "Auf|"},
        {"texts.xml/", "Start", "01.01.20 10:00:00", "Auf|"},
        {"texts.xml/", "Start", "", "Auf|", "Go"},
        {"texts.xml/", "Quit", "", "Los|Auf", "Go"},
        {"", "", "", "Auf|"},
    };
    for (const auto& [path, name, date, words, english] : cases) {
        // The English line is not imported, as only "de" is chosen. It is there to help in
        // recognizing the record.
        const QString csv =
            QString("id;path;name;date;lang;word\n0;%1;%2;%3;de;Auf\n0;%1;%2;;en;%4").arg(path, name, date, english);
        const QString xml = QString(R"(<t iid="0" d="%1" n="%2"><l n="en"><c n="0" v="%4"/></l>)"
                                    R"(<l n="de" d="%3"><c n="0" v="Auf"/></l></t>)");
        for (const bool isXml : {false, true}) {
            loadRecords(kSampleRecords);
            prompts.shown.clear();
            prompts.answers = {Answer::Yes, Answer::Yes};
            const QString file =
                folder.write("in", isXml ? textsFileWith(xml.arg(path, name, date, english).toUtf8()) : csv.toUtf8());
            ASSERT_TRUE((isXml ? importXml : importCsv)(*base, file, {"de"}, prompts));
            EXPECT_EQ(text(0).text(kGerman, Word) + '|' + text(1).text(kGerman, Word), words) << path << name;
            // Only the case of "Gull" expects "Los|", so the message must appear there and in no
            // other.
            EXPECT_EQ(prompts.said("Resource \"Gull\" with id=0 not found"), words == "Los|");
        }
    }
}

TEST_F(TranslationExchange, ACopiedLineBecomesATextOfItsOwnOrNone) {
    // Both lines have id 1 and the same language, so they cannot be one text, and only the name
    // tells which of them is "Quit".
    const QByteArray lines = "id;path;name;date;lang;word\n1;texts.xml/;Quit;01.01.20 10:00:00;en;Stop\n"
                             "1;texts.xml/;Options;01.01.20 10:00:00;en;Options\n";
    prompts.answers = {Answer::Yes, Answer::Yes};
    ASSERT_TRUE(importLines(lines, {"en"}));
    EXPECT_EQ(text(1).text(kEnglish, Word), "Stop");
    EXPECT_TRUE(prompts.said("Resource \"Options\" with id=1 not found"));
    ASSERT_TRUE(importCsvAsNew(*base, folder / "in.csv", {"en"}, prompts));
    // As new records, the two lines get an id each, 3 and 4, although they share one in the file.
    EXPECT_THAT(outlineOf(*base), testing::IsSupersetOf({"3 texts.xml/Options", "4 texts.xml/Quit"}));
}

TEST_F(TranslationExchange, LinesOfOneIdInDifferentLanguagesAreOneText) {
    // The German line lacks its path or name, or has other ones, perhaps translated. As it shares
    // the id with an English line and differs in language, it still belongs to the same text.
    for (const char* place : {";", ";Play", "texts.xml/;", "texts.xml/;Spielen", "menu/;Auf"}) {
        const QByteArray lines = "id;path;name;lang;word\n0;texts.xml/;Play;en;Now\n0;" + QByteArray(place) +
                                 ";de;Auf\n1;texts.xml/;Quit;en;Stop\n";
        loadRecords(kSampleRecords);
        EXPECT_TRUE(importLines(lines, {"en", "de"})) << place;
        EXPECT_TRUE(prompts.shown.empty()) << prompts.texts().join('\n');
        EXPECT_EQ(text(0).text(kEnglish, Word) + text(0).text(kGerman, Word), "NowAuf") << place;
        // The same holds for new records: both lines become record 3. The samples are loaded anew
        // for each case, so that this id is free again.
        EXPECT_TRUE(importCsvAsNew(*base, folder / "in.csv", {"en", "de"}, prompts));
        EXPECT_EQ(text(3).text(kEnglish, Word) + text(3).text(kGerman, Word), "NowAuf") << place;
        EXPECT_NE(text(3).name(), "") << place;
    }
}

TEST_F(TranslationExchange, ManyUnknownRecordsNeedOneAnswer) {
    const auto unknown = [&] { return prompts.texts().filter("not found").size(); };
    // One Yes is for "Quit", which the file lacks. The other two answers go to ids 6 and 7, and as
    // the second of them is YesToAll, nothing is asked about 8 and 9. That leaves two messages for
    // four unknown records.
    prompts.answers = {Answer::Yes, Answer::Yes, Answer::YesToAll};
    ASSERT_TRUE(importLines("id;lang;word\n6;de;A\n7;de;B\n8;de;C\n9;de;D\n0;de;Auf"));
    EXPECT_EQ(unknown(), 2);
    EXPECT_EQ(text(0).text(kGerman, Word), "Auf");
}

TEST_F(TranslationExchange, AFileWithoutTheChosenLanguageSaysSo) {
    const QString csv = folder.write("in.csv", "id;lang;word\n0;fr;Auf\n1;fr;Halt\n2;fr;x");
    ASSERT_TRUE(exportXml(*base, folder / "in.xml", {"en"}, prompts));
    EXPECT_FALSE(importCsv(*base, csv, {"de"}, prompts));
    EXPECT_FALSE(importCsvAsNew(*base, csv, {"de"}, prompts));
    EXPECT_FALSE(importXml(*base, folder / "in.xml", {"de"}, prompts));
    // There is exactly one message for each import. The unchosen lines must not raise questions of
    // their own.
    EXPECT_THAT(prompts.texts(), ElementsAre("in.csv has no texts in the chosen languages: de",
                                             "in.csv has no texts in the chosen languages: de",
                                             "in.xml has no texts in the chosen languages: de"));
}

TEST_F(TranslationExchange, CsvAsNewRecordsStaysBelowTheTopFolder) {
    // The path loses its first slash, the doubled one and the name of the top folder, which leaves
    // "menu/". The lines with id 10 have neither path nor name, so they become one record with a
    // substitute for both. The "x" is no id, but its language is not chosen and so nobody is
    // asked.
    const QString path = folder.write(
        "in.csv", "id,lang,word,name,path\n9,de,Neun,nine,/texts.xml//menu\n10,en,Ten\n10,de,Zehn\nx,fr,Non\n");
    ASSERT_TRUE(importCsvAsNew(*base, path, {"en", "de"}, prompts));
    EXPECT_THAT(outlineOf(*base).mid(0, 3),
                ElementsAre("4 texts.xml/menu/nine", "3 texts.xml/root/!!NONAME!!", "0 texts.xml/Play"));
    EXPECT_EQ(text(3).text(kEnglish, Word) + text(3).text(kGerman, Word), "TenZehn");
    EXPECT_EQ(base->nextId(), 5);
}

TEST_F(TranslationExchange, NewTextsNeedANameOrAnId) {
    // Without an id, lines belong together if they have the same path and name, as the two of
    // "load" do. The last line has neither id nor name and can only be left out, which needs the
    // Yes.
    const QString path = folder.write("in.csv", "id;path;name;lang;word\n;menu/;load;en;Load\n;menu/;load;de;Laden\n"
                                                ";menu/;credits;en;Credits\n;menu/;;en;Back\n");
    prompts.answers = {Answer::Yes};
    ASSERT_TRUE(importCsvAsNew(*base, path, {"en", "de"}, prompts));
    EXPECT_TRUE(prompts.said("sting number 4 with text: ;menu/;;en;Back"));
    EXPECT_THAT(outlineOf(*base).mid(0, 2), ElementsAre("3 texts.xml/menu/credits", "4 texts.xml/menu/load"));
    EXPECT_EQ(text(3).text(kEnglish, Word) + text(3).text(kGerman, Word), "Credits");
    EXPECT_EQ(text(4).text(kEnglish, Word) + text(4).text(kGerman, Word), "LoadLaden");
}

TEST_F(TranslationExchange, XmlGoesOutAndComesBackByLanguage) {
    ASSERT_TRUE(exportXml(*base, folder / "out.xml", {"de"}, prompts));
    const QByteArray exported = folder.read("out.xml");
    EXPECT_FALSE(exported.contains("Stop"));
    // The record with the link belongs to no language and is exported whichever is chosen.
    EXPECT_TRUE(exported.contains("itms://a"));

    // The edited file still has the date of the export, so the removed element for "Drei" means
    // that the text is to be emptied. The changed name of the voice file is not taken over.
    const QByteArray edited =
        QByteArray(exported).replace("Los", "Auf").replace("los.ogg", "x").replace(R"(<c n="4" v="Drei"/>)", "");
    ASSERT_TRUE(importXml(*base, folder.write("in.xml", edited), {"de"}, prompts));
    EXPECT_TRUE(prompts.shown.empty());
    EXPECT_TRUE(saved().contains(R"(v="los.ogg"><c n="0" v="Auf"/></l>)"));
    EXPECT_EQ(text(1).text(kEnglish, Word), "Stop");
}

TEST_F(TranslationExchange, AnExportNeverTakesThePlaceOfTheBase) {
    const QByteArray before = folder.read("texts.xml");
    // The same file is recognized even if its path is spelled in another way.
    EXPECT_FALSE(exportXml(*base, folder / "./texts.xml", {"de"}, prompts));
    EXPECT_FALSE(exportTxt(*base, folder / "texts.xml", {"de"}, false, prompts));
    EXPECT_EQ(folder.read("texts.xml"), before);
    // A new base has no file yet that an export could overwrite.
    EXPECT_TRUE(exportXml(*TTextsFile::newFile(prompts, clock), folder / "new.xml", {"de"}, prompts));
}

TEST_F(TranslationExchange, XmlOfOtherRecordsIsMatchedByIdOrNotAtAll) {
    const QString path = folder.write(
        "in.xml", textsFileWith(R"(<t iid="001"><l n="de"><c n="0" v="Halt"/></l></t><t n="x" iid="8"/>)"));
    // Each import asks twice, about the unknown record 8 and about "Play", which the file lacks.
    // The first two answers end in a No, which leaves "Quit" without its text. The other two let
    // the same file pass, where "001" is read as id 1.
    prompts.answers = {Answer::Yes, Answer::No, Answer::Yes, Answer::Yes};
    EXPECT_FALSE(importXml(*base, path, {"de"}, prompts));
    EXPECT_EQ(text(1).text(kGerman, Word), "");
    EXPECT_TRUE(importXml(*base, path, {"de"}, prompts));
    EXPECT_EQ(text(1).text(kGerman, Word), "Halt");

    // The closing tag that does not fit is in the second line, and the message has to lead there.
    EXPECT_FALSE(importXml(*base, folder.write("in.xml", "<p>\n<ts></p>"), {"de"}, prompts));
    EXPECT_TRUE(prompts.said("Cannot open import file in.xml\n") && prompts.said("\nLine: 2, Column: "));
}

} // namespace
} // namespace tessarine::texts
