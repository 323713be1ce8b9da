#pragma once

#include "common/environment/Prompts.h"
#include "common/formats/xml/XmlText.h"
#include "textcomposer/base/tree/TRecord.h"

namespace tessarine::texts {

/// What a texts file holds, with the records not yet in any folder.
struct TextsSource {
    struct Entry {
        std::unique_ptr<TRecord> record;
        QString path;
    };

    /// Null when the text is no XML. Of the records it keeps only those of an unknown kind.
    std::unique_ptr<XmlElement> root;
    std::vector<Entry> records;
};

/// Warns of fields that it does not know. A language without a date gets `now`.
[[nodiscard]] TextsSource parseTexts(const QByteArray& text, const QString& now, Prompts& prompts,
                                     XmlError* error = nullptr);
[[nodiscard]] TextsSource parseTexts(QIODevice& text, const QString& now, Prompts& prompts, XmlError* error = nullptr);

/// Reads a file to copy records from; a missing one is empty. Warns and gives nothing when it cannot be read. The
/// root's "rfile" becomes an absolute path.
[[nodiscard]] std::optional<TextsSource> readTextsSource(const QString& path, Prompts& prompts);

/// The bytes of a file that the user or another editor named. Warns when it cannot be read.
[[nodiscard]] std::optional<QByteArray> readOrWarn(const QString& path, Prompts& prompts);
/// Its root element. Warns and gives null when it cannot be read or is no XML.
[[nodiscard]] std::unique_ptr<XmlElement> readXmlOrWarn(const QString& path, Prompts& prompts);

} // namespace tessarine::texts
