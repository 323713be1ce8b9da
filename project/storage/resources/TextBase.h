#pragma once

#include "common/formats/xml/XmlElement.h"

#include <QList>
#include <QMap>
#include <QStringList>

namespace tessarine::level {

/// What the level editor needs to know of one text.
struct TextInfo {
    QString name;
    /// In the language that the editor shows, else in the first that the text has.
    QString text;
    /// The attached images, and the slot of each.
    QList<int> imageIds;
    QList<int> imageSlots;
    /// The voices of all its languages.
    QList<int> soundIds;
};

struct TextLanguage {
    QString code;
    bool enabled = false;
};

/// A project's texts by id, read from the file that TextComposer keeps.
struct TextBase {
    /// The id of the next new text.
    int nextId = 0;
    QMap<int, TextInfo> texts;
    QList<TextLanguage> languages;

    /// Adds the texts below the file's root element. Gives one message for each id that was there already.
    [[nodiscard]] QStringList read(const XmlElement& root, const QString& shownLanguage);
};

} // namespace tessarine::level
