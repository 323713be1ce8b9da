#pragma once

#include "textcomposer/base/Vocabulary.h"
#include "textcomposer/base/tree/TRecord.h"

#include <map>

namespace tessarine::texts {

/// One field of one language as the file holds it.
struct StoredText {
    /// What the game shows: for Arabic the shaped form.
    QString shown;
    /// Only for Arabic, and empty for a text that an older program imported and did not shape.
    QString typed;

    [[nodiscard]] static StoredText of(int language, const QString& text);

    [[nodiscard]] const QString& text() const { return typed.isEmpty() ? shown : typed; }
};

struct LanguageTexts {
    std::array<StoredText, kFieldCount> fields;
    /// The ids of the sounds that the voice field names, separated by commas.
    QString voiceIds;
    /// Of the last change, in `kTextDateFormat`.
    QString date;
    UnknownXml unknown;

    [[nodiscard]] bool hasWrittenText() const;
};

struct AttachedImage {
    int resourceId = 0;
    int slot = 0;

    bool operator==(const AttachedImage&) const = default;
};

/// A text of the game in all its languages, with the images that go with it.
class TTextRecord : public TRecord {
public:
    explicit TTextRecord(QString name) : TRecord(ItemKind::TextRecord, std::move(name)) {}

    [[nodiscard]] QString iconName() const override { return isSystemText() ? "text-system" : "text"; }
    [[nodiscard]] QString toolTip() const override { return QString("iid = %1").arg(id); }
    [[nodiscard]] bool isDraggable() const override { return !isSystemText(); }
    [[nodiscard]] bool isSystemText() const { return systemId >= 0; }
    [[nodiscard]] bool isUntranslatable() const;

    /// As it was typed.
    [[nodiscard]] QString text(int language, int field) const;
    [[nodiscard]] QString voiceIds(int language) const;
    /// Whether the record's folder lets it have texts in that language.
    [[nodiscard]] bool keepsLanguage(int language) const { return language == kEnglish || !isUntranslatable(); }
    /// A field that does not exist is ignored, and so is a language that the record does not keep. The ids of sounds
    /// that the voice no longer names are dropped.
    void setText(int language, int field, const QString& text, const QString& date);
    /// Makes the display forms of the Arabic word and sentences anew from the typed ones.
    void convertArabic();
    /// Drops every language but English when the record lies in an untranslatable folder.
    void enforceUntranslatable();

    /// Takes the slot after the last one in use; all images past the fourth share the last slot.
    void addResource(int resourceId);
    [[nodiscard]] bool hasResource(int resourceId) const;
    /// Nothing unless the image at `index` is that resource. The next two check the same.
    [[nodiscard]] std::optional<int> resourceType(int index, int resourceId) const;
    void removeResource(int index, int resourceId);
    /// True when the slot changed.
    bool setResourceTypeAt(int index, int resourceId, int slot);
    bool setResourceType(int resourceId, int slot);

    /// Only the languages that have been given something.
    std::map<int, LanguageTexts> languages;
    /// Sorted by slot after every change.
    std::vector<AttachedImage> resources;
    std::vector<int> categories;
    /// Negative for an ordinary record.
    int systemId = -1;
    /// The text of a level configuration that this record was made from; negative for none.
    int sourceId = -1;
    QString sourceNamespace;
    /// The image file that the record is tied to.
    QString oid;
    QString sid;
    QString tid;
};

} // namespace tessarine::texts
