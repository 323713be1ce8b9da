#pragma once

#include "common/files/Result.h"

#include <QByteArray>
#include <QString>

#include <optional>
#include <vector>

namespace tessarine::level {

/// A game's ".icf" file: sections of key=value lines and comments, kept in order.
/// Names are matched as the Viewer matches them: ignoring case, and the first one wins.
class IniFile {
public:
    /// Loads the file; one that is missing gives an empty object.
    explicit IniFile(QString fileName);
    /// Saves what is unsaved.
    ~IniFile();
    IniFile(const IniFile&) = delete;
    IniFile& operator=(const IniFile&) = delete;

    [[nodiscard]] std::optional<QString> getValue(const QString& section, const QString& key) const;
    /// The leading number of the value; -1 when there is no such key.
    [[nodiscard]] int getInt(const QString& section, const QString& key) const;

    void setValue(const QString& section, const QString& key, const QString& value);
    void setInt(const QString& section, const QString& key, int value);
    void removeValue(const QString& section, const QString& key);

    /// A file that is there but could not be read is never replaced.
    Status save();

private:
    /// Bytes, so that lines in another encoding survive a rewrite.
    struct IniEntry {
        QByteArray key;
        /// The whole line of a comment.
        QByteArray value;
        bool isComment = false;
        bool quoted = false;

        [[nodiscard]] bool hasKey(const QString& name) const;
    };
    struct Section {
        QString name;
        std::vector<IniEntry> entries;
    };

    void parse(const QByteArray& text);
    [[nodiscard]] static IniEntry parseEntry(const QByteArray& line);
    Section& ensureSection(const QString& name);

    QString m_fileName;
    std::vector<Section> m_sections;
    Status m_readStatus;
    bool m_modified = false;
};

} // namespace tessarine::level
