#pragma once

#include "common/files/Files.h"
#include "common/formats/xml/XmlElement.h"

#include <QString>

#include <functional>

namespace tessarine::texts {

class TTextsFile;

/// Writes the SQLite copy of a texts base, which is what a game reads. The old copy stays until the new one is whole,
/// and a file that is no such copy stays for good: its name may be chance.
class TTextsDB {
public:
    /// Every ".xml" of the file's name becomes ".db"; a name without one gets ".db" added.
    [[nodiscard]] static QString databasePath(const QString& xmlPath);

    /// Fails for a file that holds something else.
    static Status checkReplaceable(const QString& path);

    /// Writes the texts of `document`, the root element of a texts file, beside `xmlPath`.
    [[nodiscard]] static Status save(const QString& xmlPath, const XmlElement& document);
    /// Calls `mayReplace` before an old copy goes.
    [[nodiscard]] static Status save(const TTextsFile& base, const BeforeReplacing& mayReplace = {});

private:
    class Rows;

    static Status write(const QString& xmlPath, const XmlElement& document,
                        const std::function<void(Rows&)>& addRecords, const BeforeReplacing& mayReplace = {});
};

} // namespace tessarine::texts
