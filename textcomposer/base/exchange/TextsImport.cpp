#include "textcomposer/base/exchange/TextsImport.h"

#include "common/environment/Questions.h"
#include "common/files/qt/QtFiles.h"
#include "textcomposer/base/ArabicShaping.h"
#include "textcomposer/base/Errors.h"
#include "textcomposer/base/exchange/CsvFile.h"
#include "textcomposer/base/exchange/LostLetters.h"
#include "textcomposer/base/exchange/RecordCopy.h"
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

/// A record of an import file.
struct Incoming {
    int id = 0;
    QString path;
    /// Empty when the file has no names.
    QString name;
    /// In a language; empty without any.
    std::function<LanguageTexts(int)> textsIn;
};

using Likeness = bool (*)(const LanguageTexts& here, const LanguageTexts& there);

/// Whether it is so in any language.
bool hasTextsLike(const TRecord& record, const Incoming& incoming, Likeness isLike) {
    const auto* text = dynamic_cast<const TTextRecord*>(&record);
    return text && std::ranges::any_of(text->languages, [&](const auto& language) {
               return isLike(language.second, incoming.textsIn(language.first));
           });
}

bool hasSameDate(const TRecord& record, const Incoming& incoming) {
    return hasTextsLike(record, incoming, [](const LanguageTexts& here, const LanguageTexts& there) {
        return isSameDate(here.date, there.date);
    });
}

bool hasSameText(const TRecord& record, const Incoming& incoming) {
    return hasTextsLike(record, incoming, [](const LanguageTexts& here, const LanguageTexts& there) {
        // Many questions of a quiz have the same answer.
        bool isSame = false;
        for (const int field : kWrittenFields) {
            const QString& text = here.fields[field].text();
            const QString& other = there.fields[field].text();
            if (text.isEmpty() || other.isEmpty())
                continue;
            if (text != other)
                return false;
            isSame = true;
        }
        return isSame;
    });
}

/// Whether both say something in a language, and in none the same. Without a date, it may be the same text, changed.
bool isAnotherText(const TRecord& record, const Incoming& incoming) {
    return !hasSameDate(record, incoming) && !hasSameText(record, incoming) &&
           hasTextsLike(record, incoming, [](const LanguageTexts& here, const LanguageTexts& there) {
               return !there.date.isEmpty() && here.hasWrittenText() && there.hasWrittenText();
           });
}

QString placeOf(const QString& path, const QString& name) {
    return cutPath(path) + name;
}

/// What a spreadsheet makes of a name counts as that name.
bool hasSameName(const TRecord& record, const Incoming& incoming) {
    return record.name() == incoming.name || isSheetValue(incoming.name, record.name());
}

bool hasSamePlace(const TRecord& record, const Incoming& incoming) {
    return incoming.name.isEmpty() ||
           (hasSameName(record, incoming) && cutPath(record.path()) == cutPath(incoming.path));
}

/// The record of the base for each incoming one, null where it has none. In two clones an id may have gone to different
/// records. So it counts only with the place, the name, a text or its date. Where several would get the same record,
/// the one that is most like it does.
std::vector<TRecord*> findRecords(const TTextsFile& base, const std::vector<Incoming>& incoming) {
    const QHash<int, TRecord*> byId = base.recordsById();
    /// Null where several have the same name.
    QHash<QString, TRecord*> byPlace;
    for (TRecord* record : base.records()) {
        const QString place = placeOf(record->path(), record->name());
        byPlace.insert(place, byPlace.contains(place) ? nullptr : record);
    }
    const auto withId = [&](bool (*isLike)(const TRecord&, const Incoming&)) {
        return [&byId, isLike](const Incoming& wanted) {
            TRecord* record = byId.value(wanted.id);
            return record && isLike(*record, wanted) ? record : nullptr;
        };
    };
    // The surest comes first.
    const std::function<TRecord*(const Incoming&)> ways[] = {
        withId(hasSamePlace), withId(hasSameDate),
        [&](const Incoming& wanted) {
            TRecord* record = byPlace.value(placeOf(wanted.path, wanted.name));
            // The lines of a dialogue may have been numbered anew.
            return record && !isAnotherText(*record, wanted) ? record : nullptr;
        },
        withId(hasSameName), withId(hasSameText)};
    std::vector<TRecord*> found(incoming.size());
    QSet<const TRecord*> taken;
    for (const auto& find : ways) {
        for (std::size_t i = 0; i < found.size(); ++i) {
            TRecord* record = found[i] ? nullptr : find(incoming[i]);
            if (!record || taken.contains(record))
                continue;
            found[i] = record;
            taken.insert(record);
        }
    }
    return found;
}

/// The texts of the base that are not among these.
QStringList namesOfOthers(const TTextsFile& base, const std::vector<TRecord*>& found) {
    const QSet<const TRecord*> known(found.begin(), found.end());
    QStringList names;
    for (const TRecord* record : base.records()) {
        // Addresses have no texts, so an export may have no line for them.
        if (record->kind() == ItemKind::TextRecord && !known.contains(record))
            names << record->name();
    }
    return names;
}

/// Asks whether to go on though the file has other records than the base.
bool acceptMismatch(const TTextsFile& base, const std::vector<TRecord*>& found, Prompts& prompts) {
    const QStringList missing = namesOfOthers(base, found);
    QString flaw = QObject::tr("Import file does not correspond to the current file.");
    if (!missing.isEmpty()) {
        const auto total = std::ranges::count(base.records(), ItemKind::TextRecord, &TRecord::kind);
        const QString names = missing.mid(0, kNamedRecords).join(", ");
        flaw += '\n' + QObject::tr("It lacks %1 of %2 records, whose texts stay as they are: %3")
                           .arg(QString::number(missing.size()), QString::number(total),
                                missing.size() > kNamedRecords ? names + "..." : names);
    }
    return continueImport(prompts, flaw);
}

/// Asks whether to go on without the records that the base does not have.
bool acceptUnknown(const std::vector<Incoming>& incoming, const std::vector<TRecord*>& found, Prompts& prompts) {
    const QString unknown =
        QObject::tr("Resource \"%1\" with id=%2 not found in the original text base.\n It won't be added to the base.");
    std::vector<const Incoming*> unknowns;
    for (std::size_t i = 0; i < found.size(); ++i) {
        if (!found[i])
            unknowns.push_back(&incoming[i]);
    }
    for (const Incoming* record : unknowns) {
        const QString id = QString::number(record->id);
        const Answers answers = Answer::Yes | Answer::No;
        const Answer answer = askToContinue(prompts, unknown.arg(record->name.isEmpty() ? id : record->name, id),
                                            record == unknowns.back() ? answers : answers | Answer::YesToAll);
        if (answer == Answer::YesToAll)
            break;
        if (answer != Answer::Yes)
            return false;
    }
    return true;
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

/// Whether a file that gives this date had these texts. If not, what is empty there was never filled: a later date is
/// that of the export, or of another text.
bool hadTexts(const QString& date, const LanguageTexts& texts) {
    return isSameDate(texts.date, date);
}

/// Replaces the word and the sentences. The voice stays.
std::optional<TextChange> changeTo(const LanguageTexts& incoming, TTextRecord& record, int language,
                                   const QString& now) {
    const LanguageTexts* stored = textsOf(record, language);
    TextChange change{&record, language, stored ? *stored : LanguageTexts(), false};
    LanguageTexts& texts = change.texts;
    const bool canEmpty = hadTexts(incoming.date, texts);
    bool isEdited = false;
    for (const int field : kWrittenFields) {
        const StoredText& text = incoming.fields[field];
        if (text.text() == texts.fields[field].text() || (text.text().isEmpty() && !canEmpty))
            continue;
        texts.fields[field] = text;
        isEdited = true;
    }
    if (!isEdited)
        return std::nullopt;
    change.replacesNewer = isLater(texts.date, incoming.date);
    texts.date = now;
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

Update updateOf(TTextRecord& record, int language, const CsvFile& file, const QStringRef& line) {
    const CsvRow row = file.row(line);
    Update update{record, language, row.date};
    const LanguageTexts* stored = textsOf(record, language);
    const bool canEmpty = stored && hadTexts(row.date, *stored);
    for (const int field : kWrittenFields) {
        if (!row.texts[field] || (row.texts[field]->isEmpty() && !canEmpty))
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

std::optional<QStringRef> lineIn(const CsvFile::Lines& lines, int language) {
    const auto found = lines.find(QStringRef(&languageCodes()[language]));
    return found == lines.end() ? std::nullopt : std::optional(found->second);
}

/// What the file calls a record. Translators may translate that, too, so the name that the text has here counts most.
CsvFile::Key keyOf(const CsvFile& file, const CsvFile::Records::value_type& record, const TRecord* known) {
    const auto& [key, lines] = record;
    if (known && known->name() != key.name) {
        for (const auto& [language, line] : lines) {
            if (CsvFile::Key own = file.keyIn(line); own.name == known->name())
                return own;
        }
    }
    return key;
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
    for (const auto& [record, folder] : source->records) {
        const auto textsIn = [&record = *record](int language) {
            const LanguageTexts* texts = textsOf(record, language);
            return texts ? *texts : LanguageTexts();
        };
        incoming.push_back({record->id, folder, record->name(), textsIn});
    }
    const std::vector<TRecord*> targets = findRecords(base, incoming);
    if ((targets != base.recordsInFileOrder() && !acceptMismatch(base, targets, prompts)) ||
        !acceptUnknown(incoming, targets, prompts))
        return false;

    const std::vector<int> languages = languagesIn(codes, [&](int language) {
        return std::ranges::any_of(source->records,
                                   [&](const auto& entry) { return textsOf(*entry.record, language) != nullptr; });
    });
    if (languages.empty() && !incoming.empty())
        return warnOfNoTexts(prompts, path, codes);
    const QString now = base.now();
    std::vector<TextChange> changes;
    for (std::size_t i = 0; i < targets.size(); ++i) {
        auto* record = dynamic_cast<TTextRecord*>(targets[i]);
        for (const int language : record ? languages : std::vector<int>()) {
            // A language may be missing only because it had no text yet when the file was written.
            const LanguageTexts* incoming = textsOf(*source->records[i].record, language);
            if (!incoming || !record->keepsLanguage(language))
                continue;
            if (std::optional<TextChange> change = changeTo(*incoming, *record, language, now))
                changes.push_back(*std::move(change));
        }
    }
    return applyChanges(std::move(changes), prompts);
}

bool importCsv(TTextsFile& base, const QString& path, const QStringList& codes, Prompts& prompts) {
    const std::optional<CsvFile> file = codes.isEmpty() ? std::nullopt : CsvFile::read(path, CsvUse::Merge, prompts);
    if (!file)
        return false;
    const QHash<int, TRecord*> byId = base.recordsById();
    std::vector<Incoming> incoming;
    for (const auto& record : file->records()) {
        const auto textsIn = [&file, &lines = record.second](int language) {
            LanguageTexts texts;
            if (const auto line = lineIn(lines, language)) {
                const CsvRow row = file->row(*line);
                texts.date = row.date;
                for (const int field : kWrittenFields)
                    texts.fields[field].shown = typedText(language, row.texts[field].value_or(QString()));
            }
            return texts;
        };
        const int id = record.first.id.toInt();
        const CsvFile::Key key = keyOf(*file, record, byId.value(id));
        incoming.push_back({id, key.path, key.name, textsIn});
    }
    const std::vector<TRecord*> targets = findRecords(base, incoming);
    const bool corresponds = !std::ranges::count(targets, nullptr) && namesOfOthers(base, targets).isEmpty();
    if ((!corresponds && !acceptMismatch(base, targets, prompts)) || !acceptUnknown(incoming, targets, prompts))
        return false;

    std::vector<Update> updates;
    bool leavesLines = false;
    auto target = targets.begin();
    // Those that were not chosen show, too, what has happened to the file.
    const std::vector<int> languages = languagesIn(languageCodes(), [&](int language) {
        return std::ranges::any_of(file->records(),
                                   [&](const auto& record) { return lineIn(record.second, language).has_value(); });
    });
    const auto isChosen = [&](int language) { return codes.contains(languageCodes()[language]); };
    if (std::ranges::none_of(languages, isChosen) && !incoming.empty())
        return warnOfNoTexts(prompts, path, codes);
    for (const auto& [key, lines] : file->records()) {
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
    for (const auto& [key, lines] : file->records()) {
        TTextRecord* record = nullptr;
        for (const auto& [languageCode, line] : lines) {
            const QString code = languageCode.toString();
            const std::optional<int> language = languageOf(code);
            if (!language || !codes.contains(code))
                continue;
            hasTexts = true;
            const CsvRow row = file->row(line);
            if (!record) {
                const QString name = key.name.isEmpty() ? "!!NONAME!!" : key.name;
                record = &base.addTextRecord(name, folderFor(base, key.path), false);
            }
            for (const int field : kWrittenFields)
                record->setText(*language, field, typedText(*language, row.texts[field].value_or(QString())), date);
        }
    }
    return hasTexts || warnOfNoTexts(prompts, path, codes);
}

} // namespace tessarine::texts
