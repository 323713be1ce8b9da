#pragma once

#include "common/environment/Prompts.h"
#include "common/formats/xml/XmlElement.h"

#include <functional>

namespace tessarine::texts {

class TTextsFile;

/// Writes the SQLite copy of a texts base, which is what a game reads. The old copy stays until the new one is whole.
class TTextsDB {
public:
    /// Failures are told to `prompts`.
    explicit TTextsDB(Prompts& prompts) : m_prompts(prompts) {}

    /// Every ".xml" of the file's name becomes ".db"; a name without one gets ".db" added.
    [[nodiscard]] static QString databasePath(const QString& xmlPath);

    /// Writes the texts of `document`, the root element of a texts file, beside `xmlPath`.
    bool save(const QString& xmlPath, const XmlElement& document);
    bool save(const TTextsFile& base);

private:
    class Rows;

    bool write(const QString& xmlPath, const XmlElement& document, const std::function<void(Rows&)>& addRecords);

    Prompts& m_prompts;
};

} // namespace tessarine::texts
