#include "textcomposer/base/exchange/TextsImport.h"

#include "common/environment/Questions.h"
#include "common/files/qt/QtFiles.h"
#include "textcomposer/base/ArabicShaping.h"
#include "textcomposer/base/Errors.h"
#include "textcomposer/base/exchange/CsvFile.h"
#include "textcomposer/base/exchange/LostLetters.h"
#include "textcomposer/base/exchange/SheetValue.h"
#include "textcomposer/base/exchange/TextChange.h"
#include "textcomposer/base/storage/TextsReader.h"

#include <QFileInfo>
#include <QRegularExpression>
#include <QSet>

#include <algorithm>
#include <functional>

namespace tessarine::texts {

namespace {

constexpr int kNamedRecords = 8;

struct Incoming {
    int id = 0;
    QString name;
};

/// Asks whether to go on though the file has other records than the base.
bool acceptMismatch(const TTextsFile& base, const std::vector<Incoming>& incoming, Prompts& prompts) {
    QSet<int> ids;
    for (const Incoming& record : incoming)
        ids.insert(record.id);
    std::vector<TRecord*> records = base.records();
    std::erase_if(records, [](const TRecord* record) { return record->kind() != ItemKind::TextRecord; });
    QStringList missing;
    for (const TRecord* record : records) {
        if (!ids.contains(record->id))
            missing << record->name();
    }
    QString flaw = QObject::tr("Import file does not correspond to the current file.");
    if (!missing.isEmpty()) {
        const QString names = missing.mid(0, kNamedRecords).join(", ");
        flaw += '\n' + QObject::tr("It lacks %1 of %2 records, whose texts stay as they are: %3")
                           .arg(QString::number(missing.size()), QString::number(records.size()),
                                missing.size() > kNamedRecords ? names + "..." : names);
    }
    return continueImport(prompts, flaw);
}

/// The record of the base for each incoming one, null where it has none. Nothing when the user gives up.
std::optional<std::vector<TRecord*>> matchById(const TTextsFile& base, const std::vector<Incoming>& incoming,
                                               Prompts& prompts) {
    const QString unknown =
        QObject::tr("Resource \"%1\" with id=%2 not found in the original text base.\n It won't be added to the base.");
    const QHash<int, TRecord*> records = base.recordsById();
    std::vector<TRecord*> targets;
    std::vector<Incoming> unknowns;
    for (const Incoming& record : incoming) {
        targets.push_back(records.value(record.id));
        if (!targets.back())
            unknowns.push_back(record);
    }
    for (const Incoming& record : unknowns) {
        const Answers answers = Answer::Yes | Answer::No;
        const Answer answer = askToContinue(prompts, unknown.arg(record.name, QString::number(record.id)),
                                            &record == &unknowns.back() ? answers : answers | Answer::YesToAll);
        if (answer == Answer::YesToAll)
            break;
        if (answer != Answer::Yes)
            return std::nullopt;
    }
    return targets;
}

/// Tells the user that an import has nothing to do, and gives false for it.
bool warnOfNoTexts(Prompts& prompts, const QString& path, const QStringList& codes) {
    warnError(
        prompts,
        QObject::tr("%1 has no texts in the chosen languages: %2").arg(QFileInfo(path).fileName(), codes.join(", ")));
    return false;
}

/// The chosen languages that the file has. It says nothing about one that no record has in it.
std::vector<int> languagesIn(const QStringList& codes, const std::function<bool(int)>& hasLanguage) {
    std::vector<int> languages = languagesOf(codes);
    std::erase_if(languages, std::not_fn(hasLanguage));
    return languages;
}

const LanguageTexts* textsOf(const TRecord& record, int language) {
    const auto* text = dynamic_cast<const TTextRecord*>(&record);
    return text && text->languages.contains(language) ? &text->languages.at(language) : nullptr;
}

/// Replaces the word and the sentences. The voice stays.
TextChange changeTo(const LanguageTexts& incoming, TTextRecord& record, int language, const QString& now) {
    const LanguageTexts* stored = textsOf(record, language);
    TextChange change{&record, language, stored ? *stored : LanguageTexts(), false};
    LanguageTexts& texts = change.texts;
    bool isEdited = false;
    for (const int field : kWrittenFields) {
        const StoredText& text = incoming.fields[field];
        if (text.text() == texts.fields[field].text())
            continue;
        texts.fields[field] = text;
        isEdited = true;
    }
    change.replacesNewer = isEdited && isLater(texts.date, incoming.date);
    // A translator may leave the date as it was. Another file that is as old must not undo this import unasked.
    if (incoming.date.isEmpty() || (isEdited && stored && !isLater(incoming.date, texts.date)))
        texts.date = now;
    else if (isEdited || isLater(incoming.date, texts.date))
        texts.date = incoming.date;
    return change;
}

QString withPlainLineEnds(QString text) {
    return text.replace("\r\n", "\n").replace('\r', '\n');
}

/// Older exports hold Arabic only as it is shown.
QString typedText(int language, const QString& text) {
    return language == kArabic ? typedArabic(text) : text;
}

/// The stored text as a file may have it.
StoredText storedText(const TTextRecord& record, int language, int field) {
    const LanguageTexts* texts = textsOf(record, language);
    const StoredText stored = texts ? texts->fields[field] : StoredText();
    return {withPlainLineEnds(stored.shown), withPlainLineEnds(stored.typed)};
}

/// A text of the file that is not the stored one.
struct NewText {
    int field;
    QString text;
    QString old;
};

/// What a line of the file changes.
struct Update {
    TTextRecord& record;
    int language;
    /// Of the texts in the file.
    QString date;
    std::vector<NewText> texts = {};
};

Update updateOf(TTextRecord& record, int language, const CsvFile& file, const CsvFile::Line& line) {
    const CsvRow row = file.row(line);
    Update update{record, language, row.date};
    for (const int field : kWrittenFields) {
        if (!row.texts[field])
            continue;
        const StoredText old = storedText(record, language, field);
        const bool hadQuotes = old.text().size() > 1 && old.text().startsWith('"') && old.text().endsWith('"');
        const QString text = row.maybeOwnQuotes[field] && hadQuotes ? '"' + *row.texts[field] + '"' : *row.texts[field];
        // The rest of a text may stand in lines that could not be read.
        const bool isCut = !file.isWhole() && !text.isEmpty() && old.text().startsWith(text + '\n');
        if (!isCut && text != old.text() && text != old.shown)
            update.texts.push_back({field, text, old.text()});
    }
    return update;
}

/// The texts that a spreadsheet has spoilt, which stay as they are.
struct Spoiled {
    QStringList names;
    bool haveLostLetters = false;
};

/// Replaces the texts that have come back whole.
std::optional<TextChange> changeOf(const Update& update, const CsvFile& file, const LostLetters& letters,
                                   const QString& now, Spoiled& spoiled) {
    const LanguageTexts* stored = textsOf(update.record, update.language);
    TextChange change{&update.record, update.language, stored ? *stored : LanguageTexts(), false};
    // Whoever could not read a letter may have taken the separator behind it for a part of it.
    const bool isShifted = std::ranges::any_of(
        update.texts, [](const NewText& entry) { return entry.text.contains(QChar::ReplacementCharacter); });
    bool isEdited = false;
    for (const auto& [field, text, old] : update.texts) {
        const bool isJoined = file.maybeJoinsLines() && text == QString(old).replace(QRegularExpression("[\t\n]"), " ");
        const bool hasLostLetters = isShifted || letters.spoiled(update.record, update.language, text, old);
        if (isJoined || hasLostLetters || isSheetValue(text, old)) {
            spoiled.names << nameOf(change);
            spoiled.haveLostLetters = spoiled.haveLostLetters || hasLostLetters;
            continue;
        }
        change.texts.fields[field] = StoredText::of(update.language, typedText(update.language, text));
        isEdited = true;
    }
    if (!isEdited)
        return std::nullopt;
    change.replacesNewer = isLater(change.texts.date, update.date);
    change.texts.date = now;
    return change;
}

void warnOfSpoiled(Prompts& prompts, Spoiled spoiled) {
    if (spoiled.names.isEmpty())
        return;
    Prompt notice{Severity::Warning, QObject::tr("Import")};
    notice.text =
        QObject::tr("%1 texts have come back with \"?\", other letters or another value in place of their own, "
                    "so they stay as they were.")
            .arg(spoiled.names.size());
    if (spoiled.haveLostLetters)
        notice.text += '\n' + QObject::tr("Open the file as UTF-8 and save it as \"CSV UTF-8\" to keep every letter.");
    spoiled.names.removeDuplicates();
    listNames(notice, spoiled.names);
    prompts.ask(notice);
}

/// Whether the file has all texts of the base and no others. Addresses have no texts, so an export has no line for
/// them.
bool corresponds(const TTextsFile& base, const CsvFile::Records& rows) {
    std::size_t known = 0;
    for (const TRecord* record : base.records()) {
        if (rows.contains(QString::number(record->id)))
            ++known;
        else if (record->kind() == ItemKind::TextRecord)
            return false;
    }
    return known == rows.size();
}

std::optional<CsvFile::Line> lineIn(const std::vector<CsvFile::Line>& lines, int language) {
    const QString& code = languageCodes()[language];
    const auto found = std::ranges::find_if(lines, [&](const CsvFile::Line& line) { return line.language == code; });
    return found == lines.end() ? std::nullopt : std::optional(*found);
}

std::optional<TextsSource> readImportFile(const QString& path, Prompts& prompts) {
    const Result<QByteArray> text = readFile(path);
    if (!text) {
        warnError(prompts, QObject::tr("Cannot open import file.") + '\n' + reasonOf(text));
        return std::nullopt;
    }
    XmlError error;
    if (TextsSource source = parseTexts(*text, {}, prompts, &error); source.root)
        return source;
    prompts.warn(QObject::tr("Error"), QObject::tr("Cannot open import file %1\n%2\nLine: %3, Column: %4")
                                           .arg(QFileInfo(path).fileName(), error.message, QString::number(error.line),
                                                QString::number(error.column)));
    return std::nullopt;
}

TTextDirectory& folderFor(TTextsFile& base, const QString& path) {
    const bool fromTop = base.folder(path.section('/', 0, 0, QString::SectionSkipEmpty)) != nullptr;
    return base.folderByPath(fromTop ? base : base.rootFolder(), path);
}

} // namespace

bool importXml(TTextsFile& base, const QString& path, const QStringList& codes, Prompts& prompts) {
    if (codes.isEmpty() || !QFileInfo::exists(path))
        return false;
    const std::optional<TextsSource> source = readImportFile(path, prompts);
    if (!source)
        return false;

    std::vector<Incoming> incoming;
    for (const auto& entry : source->records)
        incoming.push_back({entry.record->id, entry.record->name()});
    std::optional<std::vector<TRecord*>> targets = base.recordsInFileOrder();
    if (!std::ranges::equal(*targets, incoming, {}, &TRecord::id, &Incoming::id))
        targets = acceptMismatch(base, incoming, prompts) ? matchById(base, incoming, prompts) : std::nullopt;
    if (!targets)
        return false;

    const std::vector<int> languages = languagesIn(codes, [&](int language) {
        return std::ranges::any_of(source->records,
                                   [&](const auto& entry) { return textsOf(*entry.record, language) != nullptr; });
    });
    if (languages.empty() && !incoming.empty())
        return warnOfNoTexts(prompts, path, codes);
    const QString now = base.now();
    std::vector<TextChange> changes;
    for (std::size_t i = 0; i < targets->size(); ++i) {
        auto* record = dynamic_cast<TTextRecord*>((*targets)[i]);
        for (const int language : record ? languages : std::vector<int>()) {
            // A language may be missing only because it had no text yet when the file was written.
            const LanguageTexts* incoming = textsOf(*source->records[i].record, language);
            if (incoming && record->keepsLanguage(language))
                changes.push_back(changeTo(*incoming, *record, language, now));
        }
    }
    return applyChanges(std::move(changes), prompts);
}

bool importCsv(TTextsFile& base, const QString& path, const QStringList& codes, Prompts& prompts) {
    const std::optional<CsvFile> file = codes.isEmpty() ? std::nullopt : CsvFile::read(path, CsvUse::Merge, prompts);
    if (!file)
        return false;
    std::vector<Incoming> incoming;
    for (const auto& [id, lines] : file->records())
        incoming.push_back({id.toInt(), id});
    if (!corresponds(base, file->records()) && !acceptMismatch(base, incoming, prompts))
        return false;
    const std::optional<std::vector<TRecord*>> targets = matchById(base, incoming, prompts);
    if (!targets)
        return false;

    std::vector<Update> updates;
    bool leavesLines = false;
    auto target = targets->begin();
    // Those that were not chosen show, too, what has happened to the file.
    const std::vector<int> languages = languagesIn(languageCodes(), [&](int language) {
        return std::ranges::any_of(file->records(),
                                   [&](const auto& record) { return lineIn(record.second, language).has_value(); });
    });
    const auto isChosen = [&](int language) { return codes.contains(languageCodes()[language]); };
    if (std::ranges::none_of(languages, isChosen) && !incoming.empty())
        return warnOfNoTexts(prompts, path, codes);
    for (const auto& [id, lines] : file->records()) {
        auto* record = dynamic_cast<TTextRecord*>(*target++);
        for (const int language : record ? languages : std::vector<int>()) {
            // A missing line says nothing: it may have been lost, or its texts may be newer than the file.
            const auto line = lineIn(lines, language);
            if (!line || !record->keepsLanguage(language))
                continue;
            if (Update update = updateOf(*record, language, *file, *line); !update.texts.empty())
                updates.push_back(std::move(update));
            else
                leavesLines = leavesLines || isChosen(language);
        }
    }
    LostLetters letters(file->signs(), leavesLines);
    for (const Update& update : updates) {
        for (const NewText& entry : update.texts)
            letters.compare(update.record, update.language, entry.text, entry.old);
    }
    const QString now = base.now();
    Spoiled spoiled;
    std::vector<TextChange> changes;
    for (const Update& update : updates) {
        if (!isChosen(update.language))
            continue;
        if (std::optional<TextChange> change = changeOf(update, *file, letters, now, spoiled))
            changes.push_back(*std::move(change));
    }
    if (!applyChanges(std::move(changes), prompts))
        return false;
    warnOfSpoiled(prompts, std::move(spoiled));
    return true;
}

bool importCsvAsNew(TTextsFile& base, const QString& path, const QStringList& codes, Prompts& prompts) {
    const std::optional<CsvFile> file =
        codes.isEmpty() ? std::nullopt : CsvFile::read(path, CsvUse::NewRecords, prompts);
    if (!file)
        return false;
    const QString date = base.now();
    bool hasTexts = file->records().empty();
    const TTreeModel::Batch batch(base.model());
    for (const auto& [id, lines] : file->records()) {
        TTextRecord* record = nullptr;
        for (const CsvFile::Line& line : lines) {
            const QString code = line.language.toString();
            const std::optional<int> language = languageOf(code);
            if (!language || !codes.contains(code))
                continue;
            hasTexts = true;
            const CsvRow row = file->row(line);
            if (!record)
                record = &base.addTextRecord(row.name, folderFor(base, row.path), false);
            for (const int field : kWrittenFields)
                record->setText(*language, field, typedText(*language, row.texts[field].value_or(QString())), date);
        }
    }
    return hasTexts || warnOfNoTexts(prompts, path, codes);
}

} // namespace tessarine::texts
