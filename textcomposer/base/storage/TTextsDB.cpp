/*
 * Builds an SQLite database from the XML form of a texts base and puts it in place of the old
 * copy. Both save overloads end in write, which lets Rows fill a draft database, reads the draft
 * back as bytes and writes those over the target. They differ only in where the records come from:
 * one document holds them all, while a base hands them over one by one through recordElement. Rows
 * keeps the first serious failure in m_status, and from then on inserts nothing.
 */
#include "textcomposer/base/storage/TTextsDB.h"

#include "common/files/Drafts.h"
#include "common/files/LinkGuard.h"
#include "common/files/qt/Entries.h"
#include "common/files/qt/QtFiles.h"
#include "common/formats/sqlite/Database.h"
#include "textcomposer/base/storage/TextsWriter.h"
#include "textcomposer/base/storage/XmlNames.h"

#include <QFile>
#include <QFileInfo>

#include <cstdio>

namespace tessarine::texts {

namespace {

using namespace xml;

// A NOT NULL here also decides which rows insert leaves out without failing the whole save. So
// adding or removing one changes what reaches the game, not just the schema.
constexpr const char* kTables[] = {
    "CREATE TABLE IF NOT EXISTS Text_Language(LanguageID          INTEGER PRIMARY KEY AUTOINCREMENT,"
    "LanguageName        TEXT  NOT NULL);",
    "CREATE TABLE IF NOT EXISTS Text_Platform(PlatformID          INTEGER PRIMARY KEY AUTOINCREMENT,"
    "PlatformName        TEXT  NOT NULL);",
    "CREATE TABLE IF NOT EXISTS Text_Info(TextID              INTEGER           NOT NULL,"
    "Resources           TEXT                      ,ResourceTypes       TEXT  );",
    "CREATE TABLE IF NOT EXISTS Text_System(TextID          INTEGER             NOT NULL,"
    "SysTextID       INTEGER             NOT NULL);",
    "CREATE TABLE IF NOT EXISTS Text_LangLocalization(TextID          INTEGER             NOT NULL,"
    "LanguageID      INTEGER             NOT NULL,Word            TEXT,                        Sentence1       TEXT,"
    "Sentence2       TEXT,Sentence3       TEXT,VoiceIDs        TEXT);",
    "CREATE TABLE IF NOT EXISTS Text_PlatformLocalization(TextID          INTEGER             NOT NULL,"
    "PlatformID      INTEGER             NOT NULL,URL             TEXT                NOT NULL);",
};

// The values index kInserts and m_inserts, so the order here must match the order there.
enum Insert { Language, Platform, Info, System, Localization, PlatformLocalization };

// The first two statements name their column so that SQLite hands out the key. The others name
// none and must give a value for every column in the order of kTables.
constexpr const char* kInserts[] = {
    "INSERT INTO Text_Language(LanguageName) VALUES(?)",
    "INSERT INTO Text_Platform(PlatformName) VALUES(?)",
    "INSERT INTO Text_Info VALUES(?, ?, ?)",
    "INSERT INTO Text_System VALUES(?, ?)",
    "INSERT INTO Text_LangLocalization VALUES(?, ?, ?, ?, ?, ?, ?)",
    "INSERT INTO Text_PlatformLocalization VALUES(?, ?, ?)",
};

// Marks a row that was not inserted. Keys made by AUTOINCREMENT start at 1, so it cannot meet a
// real one.
constexpr std::int64_t kNoRow = -1;

using Value = std::optional<std::string>;

// An empty text becomes no value rather than an empty string, so a NOT NULL column rejects it and
// insert can drop the row.
Value valueOf(const QString& text) {
    return text.isEmpty() ? Value() : text.toStdString();
}

void printError(const Status& status) {
    std::fprintf(stderr, "SQL error: %s with query\n", status.reason().c_str());
}

} // namespace

/// Fills the tables of a new database.
class TTextsDB::Rows {
public:
    explicit Rows(sql::Database database) : m_database(std::move(database)) {}

    Status writeTexts(const XmlElement& document, const std::function<void(Rows&)>& addRecords) {
        createTables();
        execQuery("BEGIN TRANSACTION");
        // Without all tables and statements m_inserts may be too short to index, so nothing may be
        // inserted.
        if (!m_status)
            return m_status;
        // Languages go before the records, because addTexts looks up the row ids that addLanguages
        // collects.
        if (const XmlElement* languages = document.child("ls"))
            addLanguages(*languages);
        if (const XmlElement* records = document.child("ts")) {
            for (const auto& record : records->children())
                addRecord(*record);
        }
        addRecords(*this);
        // One transaction around all rows spares SQLite a commit for each of them. It is closed
        // even after a failure, since write then throws the draft away.
        execQuery("END TRANSACTION");
        return m_status;
    }

    void addRecord(const XmlElement& record) {
        const Value id = valueOf(record.attribute(kId));
        if (const Value systemId = valueOf(record.attribute(kSystemId)))
            insert(System, id, systemId);
        const Value resources = valueOf(record.attribute(kResources));
        // Text_Info gets a row only when both lists are there; resources without slots, or the
        // reverse, leave none.
        if (const Value types = valueOf(record.attribute(kSlots)); resources && types)
            insert(Info, id, resources, types);

        // Address records and text records use the same child element, once for a platform and
        // once for a language, so the kind of the record decides how to read it.
        const bool isUrl = record.attribute(kKind) == kUrlKind;
        for (const XmlElement* child : record.children(kLanguage))
            isUrl ? addAddress(id, *child) : addTexts(id, *child);
    }

private:
    void execQuery(const char* statement) {
        if (Status status = m_database.execute(statement)) {
            std::puts("Query success");
        } else {
            printError(status);
            fail(status.failure());
        }
    }

    void createTables() {
        for (const char* table : kTables)
            execQuery(table);
        // SQLite checks table names while preparing, so this has to follow the creation of the
        // tables. Each statement is prepared once and run again for every row.
        for (const char* statement : kInserts) {
            Result<sql::Statement> prepared = m_database.prepare(statement);
            if (!prepared)
                return fail(prepared.failure());
            m_inserts.push_back(*std::move(prepared));
        }
    }

    /// A row that lacks a value it must have is left out; any other failure spoils the database.
    template <typename... Values>
    std::int64_t insert(Insert table, const Values&... values) {
        // Also keeps the index below inside m_inserts, which is incomplete when preparing failed.
        if (!m_status)
            return kNoRow;
        const Status status = m_inserts[table].run(values...);
        if (status)
            return m_database.lastInsertId();
        printError(status);
        // SQLite begins the message for a missing value with "NOT NULL constraint failed". An
        // address without text ends here: its row is dropped and the save goes on.
        if (!status.reason().starts_with("NOT NULL"))
            fail(status.failure());
        return kNoRow;
    }

    // Keeps the first failure, since later ones may only follow from it.
    void fail(const Failure& failure) {
        if (m_status)
            m_status = failure;
    }

    void addLanguages(const XmlElement& list) {
        for (const XmlElement* entry : list.children(kLanguage)) {
            // Only languages marked "1" get a row. The others stay out of m_languages, which makes
            // addTexts skip their texts.
            if (entry->attribute("e") == "1")
                m_languages[entry->attribute(kName)] = insert(Language, valueOf(entry->attribute(kName)));
        }
    }

    void addAddress(const Value& id, const XmlElement& platform) {
        const QString name = platform.attribute(kName);
        // A platform gets its row when the first record uses it, and later records take the id
        // from the map.
        if (!m_platforms.contains(name))
            m_platforms[name] = insert(Platform, valueOf(name));
        if (const XmlElement* address = platform.child(kField))
            insert(PlatformLocalization, id, m_platforms[name], valueOf(address->attribute(kShown)));
    }

    void addTexts(const Value& id, const XmlElement& language) {
        const std::int64_t languageId = m_languages.value(language.attribute(kName), kNoRow);
        // The language is not enabled, or its own row was left out.
        if (languageId == kNoRow)
            return;
        std::array<Value, kFieldCount> fields;
        for (const auto& child : language.children()) {
            // The range check keeps a stray number from writing outside the array. Double quotes
            // become apostrophes in the database only; the XML keeps them.
            if (const int field = child->intAttribute(kName, -1); field >= 0 && field < kFieldCount)
                fields[field] = valueOf(child->attribute(kShown).replace('"', '\''));
        }
        // Only the two ids are required here, so a language whose fields are all empty still gets
        // a row.
        insert(Localization, id, languageId, fields[Word], fields[Sentence1], fields[Sentence2], fields[Sentence3],
               valueOf(language.attribute(kVoiceIds)));
    }

    sql::Database m_database;
    // Declared after m_database and so destroyed before it: the statements are gone by the time
    // the database closes.
    std::vector<sql::Statement> m_inserts;
    QHash<QString, std::int64_t> m_languages;
    QHash<QString, std::int64_t> m_platforms;
    Status m_status;
};

// Only the file name is changed, never a folder: "old.xml/base.xml" gives "old.xml/base.db". The
// match is case-sensitive, so "A.XML" gives "A.XML.db".
QString TTextsDB::databasePath(const QString& xmlPath) {
    const QString name = QFileInfo(xmlPath).fileName();
    return name.contains(".xml") ? xmlPath.chopped(name.size()) + QString(name).replace(".xml", ".db")
                                 : xmlPath + ".db";
}

Status TTextsDB::checkReplaceable(const QString& path) {
    const QFileInfo file(path);
    if (!file.isFile() || file.size() == 0 || isLedOutside(toPath(path)))
        return {};
    // Another program may have it open, or have left a journal beside it. So SQLite is not asked.
    const Result<QByteArray> content = readFile(path);
    if (!content)
        return content.failure();
    // SQLite stores the CREATE statements as plain text inside the file, so the name of a table
    // from kTables shows up in the bytes. If that table is renamed, this mark has to follow.
    if (content->contains("Text_Language"))
        return {};
    return failure(QObject::tr("The file of that name holds something else, and stays. Move it elsewhere, or save the "
                               "texts under another name."));
}

Status TTextsDB::save(const QString& xmlPath, const XmlElement& document) {
    // The document already carries its records under "ts", so there is nothing to add.
    return write(xmlPath, document, [](Rows&) {});
}

Status TTextsDB::save(const TTextsFile& base, const BeforeReplacing& mayReplace) {
    const auto addRecords = [&](Rows& rows) {
        // Each element lives only for its own call, so the base never exists a second time as one
        // XML tree.
        for (const TRecord* record : base.recordsInFileOrder())
            rows.addRecord(*recordElement(*record));
    };
    return write(base.fileName(), base.header(), addRecords, mayReplace);
}

Status TTextsDB::write(const QString& xmlPath, const XmlElement& document, const std::function<void(Rows&)>& addRecords,
                       const BeforeReplacing& mayReplace) {
    const QString path = databasePath(xmlPath);
    const QString draft = fromPath(draftBeside(toPath(path)));
    Result<sql::Database> database = sql::Database::open(toPath(draft), sql::Database::Mode::Create);
    // Rows is a temporary that owns the database, so it is destroyed at the end of this statement.
    // The draft is thereby closed before it is read and removed below.
    Status written =
        database ? Rows(*std::move(database)).writeTexts(document, addRecords) : Status(database.failure());
    const Result<QByteArray> content = readFile(draft);
    // Removed before any result is looked at, so that no way out of here leaves a draft behind.
    removeFile(draft);

    // An earlier failure stays, since it explains why the draft cannot be read.
    if (written && !content)
        written = content.failure();
    if (written)
        written = checkReplaceable(path);
    if (written) {
        // Remembers the answer of mayReplace, so that a refusal is not reported below as a file
        // held open by another program.
        Status allowed;
        // A rename of the draft would replace even a protected file, and forget who may read it.
        written = writeFile(path, *content, Durability::Precious,
                            [&] { return allowed = mayReplace ? mayReplace() : Status(); });
        if (!written && allowed && QFileInfo(path).permission(QFile::WriteOwner))
            return failure(QObject::tr("DB file opened by other program. Close please and try again.") + '\n' +
                           reasonOf(written));
    }
    if (!written)
        return failure(QObject::tr("The database %1 has not been written.\n%2").arg(path, reasonOf(written)));
    // Whatever journal lies there is not of this file, and undoing it would damage the file, or delete another.
    removeFile(path + "-journal");
    return {};
}

} // namespace tessarine::texts
