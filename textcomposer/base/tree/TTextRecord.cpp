/*
 * Holds the rules for changing a text record. Texts lie in a map by language, where an entry
 * appears with the first accepted `setText`, and each such change keeps the shown and typed forms,
 * the sound ids and the date in step. Images stay sorted by slot, and they are addressed by index
 * and resource id together, so that an index which has gone stale does not touch another image.
 */
#include "textcomposer/base/tree/TTextRecord.h"

#include "textcomposer/base/ArabicShaping.h"
#include "textcomposer/base/tree/TTextDirectory.h"

#include <algorithm>

namespace tessarine::texts {

namespace {

/// The ids that remain when names have been taken out of a voice. After any other change nobody can tell, and all stay.
QString idsOfRemaining(const QString& names, const QString& formerNames, const QString& ids) {
    // From "a,b,c" with ids "1,2,3" to "a,c": a fits the first remaining name and keeps 1, b does
    // not fit c, and c keeps 3, which gives "1,3".
    const QStringList remaining = names.split(',', Qt::SkipEmptyParts);
    const QStringList former = formerNames.split(',', Qt::SkipEmptyParts);
    const QStringList formerIds = ids.split(',', Qt::SkipEmptyParts);
    QStringList kept;
    for (int i = 0; i < former.size() && former.size() == formerIds.size(); ++i) {
        // Past the end `value` gives an empty string, which no former name equals because empty
        // parts were skipped.
        if (former[i] == remaining.value(kept.size()))
            kept << formerIds[i];
    }
    // Fewer kept than remaining means that a name was added, changed or moved, or that names and
    // ids did not pair up. From "a,b" to "b,a" only b is kept, so both ids stay.
    return kept.size() == remaining.size() ? kept.join(',') : ids;
}

} // namespace

StoredText StoredText::of(int language, const QString& text) {
    // Outside Arabic `typed` stays empty, and `text()` falls back to `shown`.
    return language == kArabic ? StoredText{shapeArabic(text), text} : StoredText{text};
}

bool LanguageTexts::hasWrittenText() const {
    return std::ranges::any_of(kWrittenFields, [this](int field) { return !fields[field].shown.isEmpty(); });
}

bool TTextRecord::isUntranslatable() const {
    return parentItem() && parentItem()->kind() == ItemKind::UntranslatableFolder;
}

QString TTextRecord::text(int language, int field) const {
    const auto found = languages.find(language);
    return found == languages.end() || field < 0 || field >= kFieldCount ? QString()
                                                                         : found->second.fields[field].text();
}

QString TTextRecord::voiceIds(int language) const {
    const auto found = languages.find(language);
    return found == languages.end() ? QString() : found->second.voiceIds;
}

void TTextRecord::setText(int language, int field, const QString& text, const QString& date) {
    // Checked first, because `languages[language]` below creates an entry for a language that has
    // none.
    if (field < 0 || field >= kFieldCount || !keepsLanguage(language))
        return;
    LanguageTexts& texts = languages[language];
    // Needs the former names, so it must run before the field is overwritten.
    if (field == Voice)
        texts.voiceIds = idsOfRemaining(text, texts.fields[Voice].text(), texts.voiceIds);
    texts.fields[field] = StoredText::of(language, text);
    texts.date = date;
    // Runs whichever field was set, so ids left over beside an empty voice go at the next change
    // of that language.
    if (texts.fields[Voice].text().isEmpty())
        texts.voiceIds.clear();
}

void TTextRecord::convertArabic() {
    const auto arabic = languages.find(kArabic);
    if (arabic == languages.end())
        return;
    for (const int field : kWrittenFields) {
        StoredText& stored = arabic->second.fields[field];
        // Where only the shaped form exists, the typed one is worked out from it and stored as
        // well.
        stored = StoredText::of(kArabic, stored.typed.isEmpty() ? typedArabic(stored.shown) : stored.typed);
    }
}

void TTextRecord::enforceUntranslatable() {
    if (isUntranslatable())
        languages.erase(languages.upper_bound(kEnglish), languages.end());
}

void TTextRecord::addResource(int resourceId) {
    // The last image has the highest slot because the list is sorted. The new one gets the slot
    // after it, until `kImageSlotCount - 1` is reached, which is then given out again.
    const int slot = resources.empty() ? 0 : std::min(resources.back().slot, kImageSlotCount - 2) + 1;
    resources.push_back({resourceId, slot});
    std::ranges::stable_sort(resources, {}, &AttachedImage::slot);
}

bool TTextRecord::hasResource(int resourceId) const {
    return std::ranges::count(resources, resourceId, &AttachedImage::resourceId) > 0;
}

std::optional<int> TTextRecord::resourceType(int index, int resourceId) const {
    if (index < 0 || index >= std::ssize(resources) || resources[index].resourceId != resourceId)
        return std::nullopt;
    return resources[index].slot;
}

void TTextRecord::removeResource(int index, int resourceId) {
    if (resourceType(index, resourceId))
        resources.erase(resources.begin() + index);
}

bool TTextRecord::setResourceTypeAt(int index, int resourceId, int slot) {
    // A wrong index or id gives no value, so `value_or` makes it look like an unchanged slot, and
    // both cases return false.
    if (resourceType(index, resourceId).value_or(slot) == slot)
        return false;
    resources[index].slot = slot;
    // This can move the image, after which `index` may mean another one. Images with equal slots
    // keep their order.
    std::ranges::stable_sort(resources, {}, &AttachedImage::slot);
    return true;
}

bool TTextRecord::setResourceType(int resourceId, int slot) {
    // Takes the first image with that id. If there is none, the index equals the size and is
    // turned down as out of range.
    const auto found = std::ranges::find(resources, resourceId, &AttachedImage::resourceId);
    return setResourceTypeAt(static_cast<int>(found - resources.begin()), resourceId, slot);
}

} // namespace tessarine::texts
