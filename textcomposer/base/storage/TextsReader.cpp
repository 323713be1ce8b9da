/*
 * Turns the XML of a texts file into records that are not yet in any folder. parseTexts has
 * parseXmlList hand over the elements of "ts" one at a time; RecordReader makes a record of each,
 * and what it refuses stays in the root. Attributes, languages and fields of text records that are
 * not understood are kept in the record's unknown parts, from which TextsWriter.cpp writes them
 * back. Complaints are gathered during the pass and shown once it has succeeded.
 */
#include "textcomposer/base/storage/TextsReader.h"

#include "common/files/OtherComputers.h"
#include "common/files/qt/Places.h"
#include "common/files/qt/QtFiles.h"
#include "textcomposer/base/Errors.h"
#include "textcomposer/base/storage/XmlNames.h"
#include "textcomposer/base/tree/TTextRecord.h"
#include "textcomposer/base/tree/TUrlRecord.h"

#include <QBuffer>
#include <QDir>

#include <algorithm>

namespace tessarine::texts {

namespace {

using namespace xml;

// A name missing from `known` is kept as unknown even if the caller reads it. writeUnknown runs
// last when saving and would then bring back the old value, so every newly read attribute must be
// added to the caller's list.
void keepUnknownAttributes(const XmlElement& element, std::initializer_list<const QString*> known,
                           UnknownXml& unknown) {
    for (const XmlElement::Attribute& attribute : element.attributes()) {
        if (std::ranges::none_of(known, [&](const QString* name) { return *name == attribute.name; }))
            unknown.attributes.push_back(attribute);
    }
}

/// The first empty entry ends a list.
std::vector<int> readNumbers(const QString& list) {
    std::vector<int> numbers;
    // "4,7,,9" gives 4 and 7. An entry that is no number counts as 0, and an empty text gives an
    // empty list.
    for (const QStringRef& entry : list.splitRef(',')) {
        if (entry.isEmpty())
            break;
        numbers.push_back(entry.toInt());
    }
    return numbers;
}

/// Older files name the fields in place of numbering them. Negative for neither.
int fieldOf(const QString& name) {
    // "3" gives 3, while "12" is too long for a field number and goes on to the search by name.
    const int digit = name.size() == 1 ? name[0].unicode() - '0' : -1;
    // The number of Voice is not accepted, because readLanguage takes that field from the language
    // element itself. indexOf answers -1 for an unknown name.
    return digit >= 0 && digit < kFieldCount && digit != Voice ? digit : textFieldNames().indexOf(name);
}

StoredText readValue(const XmlElement& element, int language) {
    // Only Arabic has a typed form apart from the shown one; for other languages it stays empty.
    const StoredText stored{element.attribute(kShown), language == kArabic ? element.attribute(kTyped) : QString()};
    // Other programs may leave the form to be shown to this one.
    return stored.shown.isEmpty() ? StoredText::of(language, stored.typed) : stored;
}

class RecordReader {
public:
    explicit RecordReader(QString now) : m_now(std::move(now)) {}

    /// Null for a record of an unknown kind.
    std::unique_ptr<TRecord> read(const XmlElement& element) {
        // A record without a kind is a text record, and so is one whose kind is empty.
        const QString kind = element.attribute(kKind, kTextKind);
        std::unique_ptr<TRecord> record;
        if (kind == kUrlKind)
            record = readUrls(element);
        else if (kind == kTextKind || kind.isEmpty())
            record = readText(element);
        if (record)
            record->id = element.intAttribute(kId);
        return record;
    }

    /// Each complaint once, however many records share it.
    [[nodiscard]] QStringList complaints() {
        m_complaints.removeDuplicates();
        return m_complaints;
    }

private:
    std::unique_ptr<TRecord> readText(const XmlElement& element) {
        auto record = std::make_unique<TTextRecord>(element.attribute(kName));
        // Here -1 stands for "none"; writeText leaves out negative ids.
        record->systemId = element.intAttribute(kSystemId, -1);
        record->sourceId = element.intAttribute(kSourceId, -1);
        record->sourceNamespace = element.attribute(kSourceNamespace);
        record->sid = element.attribute(kSid);
        record->oid = element.attribute(kOid);
        record->tid = element.attribute(kTid);
        record->categories = readNumbers(element.attribute(kCategories));
        const QStringList slotList = element.attribute(kSlots).split(',');
        // The two lists are paired by position, the current size being the index of the image
        // about to be added. Resources "5,8" with slots "1" give image 5 slot 1 and image 8 slot
        // 0, because a missing slot reads as an empty text.
        for (const int resourceId : readNumbers(element.attribute(kResources)))
            record->resources.push_back(
                {resourceId, slotList.value(static_cast<int>(record->resources.size())).toInt()});
        // The path and the id are listed though not read here: parseTexts takes the one and read
        // the other.
        keepUnknownAttributes(element,
                              {&kName, &kPath, &kId, &kKind, &kResources, &kSlots, &kCategories, &kSystemId, &kSourceId,
                               &kSourceNamespace, &kSid, &kOid, &kTid},
                              record->unknown);

        for (const auto& child : element.children()) {
            // A second element for the same language goes into the same entry. Its date, voice ids
            // and Voice text win, while other fields change only if it has them.
            if (const std::optional<int> language = languageOf(child->attribute(kName)))
                readLanguage(*child, *language, record->languages[*language]);
            else
                record->unknown.children.push_back(child->clone());
        }
        return record;
    }

    void readLanguage(const XmlElement& element, int language, LanguageTexts& texts) {
        // Assigning only on a change lets equal dates share the storage of one QString.
        if (const QString date = element.attribute(kDate); date != m_lastDate)
            m_lastDate = date;
        // An element without a date has just emptied m_lastDate, so it gets m_now and not the date
        // of the element before it.
        texts.date = m_lastDate.isEmpty() ? m_now : m_lastDate;
        texts.voiceIds = element.attribute(kVoiceIds);
        texts.fields[Voice] = readValue(element, language);
        keepUnknownAttributes(element, {&kName, &kDate, &kVoiceIds, &kShown, &kTyped}, texts.unknown);
        for (const auto& child : element.children()) {
            if (const int field = fieldOf(child->attribute(kName)); field >= 0) {
                texts.fields[field] = readValue(*child, language);
            } else {
                // The field is reported and yet kept, so that saving the base does not lose it.
                m_complaints << QObject::tr("Invalid n attribute:%1").arg(child->attribute(kName));
                texts.unknown.children.push_back(child->clone());
            }
        }
    }

    std::unique_ptr<TRecord> readUrls(const XmlElement& element) {
        auto record = std::make_unique<TUrlRecord>(element.attribute(kName));
        keepUnknownAttributes(element, {&kName, &kPath, &kId, &kKind, &kResources, &kSlots, &kCategories},
                              record->unknown);
        for (const auto& child : element.children()) {
            const int platform = platformNames().indexOf(child->attribute(kName));
            // An unknown platform, or one without an address element, is passed over without a
            // complaint.
            if (platform < 0 || child->children().empty())
                continue;
            // Only the first child counts. Its number may be missing or "0", which is what
            // writeUrls writes.
            const XmlElement& address = *child->children().front();
            if (const QString index = address.attribute(kName); index.isEmpty() || index == "0")
                record->urls[platform] = address.attribute(kShown);
            else
                m_complaints << QObject::tr("Invalid n attribute:\n%1").arg(index);
        }
        return record;
    }

    QString m_now;
    /// An import gives thousands of texts one date; they share one copy of it.
    QString m_lastDate;
    QStringList m_complaints;
};

void warnOfInvalidXml(Prompts& prompts, const QString& path) {
    warnError(prompts, QObject::tr("Invalid XML file") + '\n' + path);
}

} // namespace

// Wraps the bytes in a device so that both overloads share one parser.
TextsSource parseTexts(const QByteArray& text, const QString& now, Prompts& prompts, XmlError* error) {
    QBuffer buffer;
    buffer.setData(text);
    buffer.open(QIODevice::ReadOnly);
    return parseTexts(buffer, now, prompts, error);
}

TextsSource parseTexts(QIODevice& text, const QString& now, Prompts& prompts, XmlError* error) {
    TextsSource source;
    RecordReader reader(now);
    const auto take = [&](const XmlElement& element) {
        std::unique_ptr<TRecord> record = reader.read(element);
        // False leaves the element in the root, so a record of an unknown kind survives there.
        if (!record)
            return false;
        source.records.push_back({std::move(record), element.attribute(kPath)});
        return true;
    };
    source.root = parseXmlList(text, "ts", take, error);
    // Records read before the XML broke off are dropped with `source`, and their complaints are
    // not shown.
    if (!source.root)
        return {};
    for (const QString& complaint : reader.complaints())
        warnError(prompts, complaint);
    return source;
}

std::optional<QByteArray> readOrWarn(const QString& path, Prompts& prompts) {
    const Result<QByteArray> text = readFile(path);
    if (text)
        return *text;
    warnError(prompts, QObject::tr("Invalid open file") + '\n' + reasonOf(text));
    return std::nullopt;
}

std::unique_ptr<XmlElement> readXmlOrWarn(const QString& path, Prompts& prompts) {
    const std::optional<QByteArray> text = readOrWarn(path, prompts);
    std::unique_ptr<XmlElement> root = text ? parseXml(*text) : nullptr;
    // When there is no text, readOrWarn has already warned, so only a failed parse is reported
    // here.
    if (text && !root)
        warnOfInvalidXml(prompts, path);
    return root;
}

std::optional<TextsSource> readTextsSource(const QString& path, Prompts& prompts) {
    // An empty root instead of null lets callers go on as with a file that has no records.
    if (!isStored(path))
        return TextsSource{std::make_unique<XmlElement>("p")};
    const std::optional<QByteArray> text = readOrWarn(path, prompts);
    if (!text)
        return std::nullopt;
    // No date is given for `now`, so languages without one stay undated.
    if (TextsSource source = parseTexts(*text, {}, prompts); source.root) {
        const QDir folder = QFileInfo(path).absoluteDir();
        if (const QString art = source.root->attribute("rfile"); !art.isEmpty()) {
            // The path comes from the file's content, so checkComputer judges it against the
            // file's own folder first. When it refuses, the attribute becomes empty and callers
            // find no path to open.
            const Status allowed = checkComputer(toPath(folder.path()), toPath(folder.absoluteFilePath(art)));
            source.root->setAttribute("rfile", allowed ? fileAt(folder.path(), art) : QString());
        }
        return source;
    }
    warnOfInvalidXml(prompts, path);
    return std::nullopt;
}

} // namespace tessarine::texts
