#pragma once

// Small texts files, and ways to look at what became of them.

#include "common/formats/sqlite/Database.h"
#include "tests/support/qt/Fakes.h"
#include "tests/support/qt/QtTesting.h"
#include "textcomposer/base/TTextsFile.h"

namespace tessarine::test {

/// A texts file with English, German and Arabic, the folders "menu" and "Untranslatable", and these records.
inline QByteArray textsFileWith(const QByteArray& records) {
    return R"(<p><ls><l n="en" e="1"/><l n="de" e="1"/><l n="fr" e="0"/><l n="ar" e="1"/></ls>)"
           R"(<ds><d n="texts.xml"><d n="menu"/><d n="Untranslatable" t="4"/></d></ds><ts>)" +
           records + "</ts></p>";
}

/// The texts "Play" (0) and "Quit" (1) and the link "Site" (2), all in the top folder.
inline const QByteArray kSampleRecords = R"(
    <t n="Play" d="texts.xml/" iid="0"><l n="en" d="01.01.20 10:00:00"><c n="0" v="Go"/></l>
        <l n="de" d="01.01.20 10:00:00" r="9" v="los.ogg"><c n="0" v="Los"/><c n="4" v="Drei"/></l></t>
    <t n="Quit" d="texts.xml/" iid="1"><l n="en" d="01.01.20 10:00:00"><c n="0" v="Stop"/></l></t>
    <t n="Site" d="texts.xml/" iid="2" t="url"><l n="ios"><c n="0" v="itms://a"/></l></t>)";

/// The rows of a query, with "|" between the columns.
inline QStringList rowsOf(const QString& databasePath, const char* query) {
    auto database = sql::Database::open(toPath(databasePath), sql::Database::Mode::ReadOnly);
    auto statement = database ? database->prepare(query) : database.failure();
    if (!statement)
        return {reasonOf(statement)};
    QStringList rows;
    while (statement->next()) {
        QStringList columns;
        for (int column = 0; column < statement->columnCount(); ++column)
            columns << (statement->isNull(column) ? "NULL" : QString::fromStdString(statement->text(column)));
        rows << columns.join('|');
    }
    return rows;
}

/// "id path name" of every record, depth first.
inline QStringList outlineOf(const texts::TTextsFile& base) {
    QStringList lines;
    for (const texts::TRecord* record : base.records())
        lines << QString("%1 %2%3").arg(QString::number(record->id), record->path(), record->name());
    return lines;
}

inline texts::TTextRecord& textRecord(const texts::TTextsFile& base, int id) {
    return dynamic_cast<texts::TTextRecord&>(*base.recordsById().value(id));
}

/// A base of `kSampleRecords`, loaded from "texts.xml" in a folder of its own.
struct TextsBaseTest : testing::Test {
    QtTemporaryFolder folder;
    RecordingPrompts prompts;
    ManualClock clock;
    std::unique_ptr<texts::TTextsFile> base;

    TextsBaseTest() { loadRecords(kSampleRecords); }

    void loadRecords(const QByteArray& records) { load(folder.write("texts.xml", textsFileWith(records))); }
    void load(const QString& path) {
        auto loaded = texts::TTextsFile::load(path, prompts, clock);
        ASSERT_TRUE(loaded) << loaded.reason();
        base = *std::move(loaded);
    }
    /// Saves, and gives the file with its layout squeezed.
    QByteArray saved() {
        EXPECT_TRUE(base->save(folder / "texts.xml"));
        return folder.read("texts.xml").simplified().replace("> <", "><");
    }
    texts::TTextRecord& text(int id) const { return textRecord(*base, id); }
};

inline constexpr int kGerman = 1;

} // namespace tessarine::test
