#pragma once

#include "common/formats/xml/XmlElement.h"

#include <QMap>
#include <QStringList>

namespace tessarine::exporting {

/// A texts document as JSON: one index, and one file of translations for each enabled language.
class TTextsJson {
public:
    /// `document` is the root element of a texts file.
    explicit TTextsJson(const XmlElement& document);

    /// By name: "text.json", "text_en.json" and so on for the base name "text".
    [[nodiscard]] QMap<QString, QByteArray> files(const QString& baseName) const;

private:
    void addRecord(const XmlElement& record);
    void addTranslation(const QString& idMember, const XmlElement& language);

    QStringList m_languages;
    /// The entries of each list, as JSON.
    QMap<QString, QStringList> m_translations;
    QMap<QString, QStringList> m_platformUrls;
    QStringList m_textInfo;
};

} // namespace tessarine::exporting
