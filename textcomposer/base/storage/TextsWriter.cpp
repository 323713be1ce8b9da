/*
 * Builds the XML of a texts base, the counterpart of TextsReader.cpp. writeTexts copies the
 * header, adds the folder tree and streams the records in file order, each made by recordElement
 * just when it is needed. TTextsDB.cpp fills its tables from the same elements, so a change to
 * their attributes reaches the database as well. Unknown parts are added after the known ones,
 * which keeps content that the reader did not understand.
 */
#include "textcomposer/base/storage/TextsWriter.h"

#include "common/files/qt/TextWriter.h"
#include "common/formats/xml/XmlText.h"
#include "textcomposer/base/storage/XmlNames.h"

namespace tessarine::texts {

namespace {

using namespace xml;

// Leaves out an empty attribute, which keeps the file small.
void setUnlessEmpty(XmlElement& element, const QString& name, const QString& value) {
    if (!value.isEmpty())
        element.setAttribute(name, value);
}

// The projection may be a pointer to a member, which std::invoke reads from each value. Categories
// 3 and 7 give "3,7"; no values give an empty text, which setUnlessEmpty then leaves out.
template <typename Values, typename Projection = std::identity>
QString joinNumbers(const Values& values, Projection projection = {}) {
    QStringList numbers;
    for (const auto& value : values)
        numbers << QString::number(std::invoke(projection, value));
    return numbers.join(',');
}

// Clones the children, because the record keeps its own and may be saved again.
void writeUnknown(XmlElement& element, const UnknownXml& unknown) {
    for (const auto& [name, value] : unknown.attributes)
        element.setAttribute(name, value);
    for (const auto& child : unknown.children)
        element.append(child->clone());
}

void writeField(XmlElement& parent, int field, const StoredText& text) {
    // Made once and shared by all fields, since copies of a QString share their storage. A field
    // must be from 0 to 4 to find its text here.
    static const QStringList numbers{"0", "1", "2", "3", "4"};
    XmlElement& element = parent.append(kField);
    element.setAttribute(kName, numbers[field]);
    element.setAttribute(kShown, text.shown);
    setUnlessEmpty(element, kTyped, text.typed);
}

void writeLanguage(XmlElement& parent, int language, const LanguageTexts& texts) {
    // A date, voice ids or unknown attributes alone do not keep a language in the file; it takes
    // text or unknown children.
    if (!texts.hasWrittenText() && texts.fields[Voice].shown.isEmpty() && texts.unknown.children.empty())
        return;
    XmlElement& element = parent.append(kLanguage);
    element.setAttribute(kName, languageCodes()[language]);
    element.setAttribute(kDate, texts.date);
    setUnlessEmpty(element, kVoiceIds, texts.voiceIds);
    // The Voice text is stored on the language element itself and not as a numbered field, which
    // is where readLanguage looks for it.
    setUnlessEmpty(element, kShown, texts.fields[Voice].shown);
    if (language == kArabic)
        element.setAttribute(kTyped, texts.fields[Voice].typed);
    for (const int field : kWrittenFields) {
        if (!texts.fields[field].shown.isEmpty())
            writeField(element, field, texts.fields[field]);
    }
    writeUnknown(element, texts.unknown);
}

void writeText(XmlElement& element, const TTextRecord& record, const LanguageSet& languages) {
    // A negative id means that there is none, and the reader gives -1 again when the attribute is
    // missing.
    if (record.systemId >= 0)
        element.setAttribute(kSystemId, record.systemId);
    if (record.sourceId >= 0)
        element.setAttribute(kSourceId, record.sourceId);
    setUnlessEmpty(element, kSourceNamespace, record.sourceNamespace);
    // Ids and slots come from the same list in the same order, so the reader can pair them by
    // position: image 5 in slot 1 and image 8 in slot 0 give "5,8" and "1,0".
    setUnlessEmpty(element, kResources, joinNumbers(record.resources, &AttachedImage::resourceId));
    setUnlessEmpty(element, kSlots, joinNumbers(record.resources, &AttachedImage::slot));
    setUnlessEmpty(element, kCategories, joinNumbers(record.categories));
    setUnlessEmpty(element, kSid, record.sid);
    setUnlessEmpty(element, kOid, record.oid);
    setUnlessEmpty(element, kTid, record.tid);
    for (const auto& [language, texts] : record.languages) {
        // Languages outside the chosen set are left out of the output only; the record keeps them.
        if (languages[language])
            writeLanguage(element, language, texts);
    }
}

void writeUrls(XmlElement& element, const TUrlRecord& record) {
    // Text records are written without a kind, which the reader takes for text, so only address
    // records need the mark.
    element.setAttribute(kKind, kUrlKind);
    for (int platform = 0; platform < kPlatformCount; ++platform) {
        if (record.urls[platform].isEmpty())
            continue;
        XmlElement& child = element.append(kLanguage);
        child.setAttribute(kName, platformNames()[platform]);
        // The address goes into field 0, the only number that readUrls accepts. It has no typed
        // form, so that attribute is left out.
        writeField(child, 0, {record.urls[platform]});
    }
}

// Calls itself for the subfolders, so the elements nest just as the folders do.
void writeFolder(XmlElement& parent, const TTextDirectory& folder) {
    XmlElement& element = parent.append("d");
    element.setAttribute(kName, folder.name());
    // A plain folder carries no kind; its absence is what marks it.
    if (folder.kind() != ItemKind::Folder)
        element.setAttribute(kKind, static_cast<int>(folder.kind()));
    for (const TTextDirectory* child : folder.folders())
        writeFolder(element, *child);
}

} // namespace

std::unique_ptr<XmlElement> recordElement(const TRecord& record, const LanguageSet& languages) {
    auto element = std::make_unique<XmlElement>(kRecord);
    element->setAttribute(kName, record.name());
    element->setAttribute(kPath, record.path());
    element->setAttribute(kId, record.id);
    // Any kind other than an address is cast to TTextRecord, so a new class of record needs a
    // branch of its own here.
    if (record.kind() == ItemKind::UrlRecord)
        writeUrls(*element, static_cast<const TUrlRecord&>(record));
    else
        writeText(*element, static_cast<const TTextRecord&>(record), languages);
    writeUnknown(*element, record.unknown);
    return element;
}

Status writeTexts(const QString& path, const TTextsFile& base, const XmlElement& header, const LanguageSet& languages,
                  const BeforeReplacing& mayReplace) {
    const std::unique_ptr<XmlElement> root = header.clone();
    // Without a positive next id the header's own value, if it has one, stays.
    if (base.nextId() > 0)
        root->setAttribute(kId, base.nextId());

    // Of several folders on the first level, a reader takes the last for the top folder.
    XmlElement& folders = root->ensureChild("ds");
    // The top folder is skipped in the loop and written after it, which makes it the last.
    for (const TTextDirectory* folder : base.folders()) {
        if (folder != &base.rootFolder())
            writeFolder(folders, *folder);
    }
    writeFolder(folders, base.rootFolder());

    const std::vector<TRecord*> records = base.recordsInFileOrder();
    // The position moves on as records are handed out, so the content callback below yields them
    // only the first time it runs.
    auto next = records.begin();
    // Null tells writeXmlList that the records are finished. Each element is built on request, so
    // a large base need not be held as XML all at once.
    const auto nextRecord = [&] { return next == records.end() ? nullptr : recordElement(**next++, languages); };
    return writeFile(
        path, [&](const TextSink& sink) { writeXmlList(*root, "ts", nextRecord, sink); }, Durability::Precious,
        mayReplace);
}

} // namespace tessarine::texts
