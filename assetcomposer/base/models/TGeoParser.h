#pragma once

#include <QByteArray>
#include <QString>

#include <optional>
#include <utility>
#include <vector>

namespace tessarine::assets {

/// One block of a ".geo", ".group" or material file: a class name, then lines and blocks between braces.
struct TGeoParser {
    /// The top block of a file. What is wrong with one that gives none is named on the console.
    [[nodiscard]] static std::optional<TGeoParser> loadFile(const QString& path);
    [[nodiscard]] static std::optional<TGeoParser> parse(const QByteArray& text);

    // The value of the first line with that key; numbers are read up to the first character that is none.
    [[nodiscard]] QByteArray getString(const char* key) const;
    [[nodiscard]] int getInt(const char* key) const;
    [[nodiscard]] double getFloat(const char* key) const;

    QByteArray className;
    /// Keys and values, in the order of the file. Keys may repeat.
    std::vector<std::pair<QByteArray, QByteArray>> lines;
    /// The lines that are one quoted text.
    std::vector<QByteArray> strings;
    std::vector<TGeoParser> children;
};

/// The bytes of a model file. Nothing, with a word on the console, when it is unreadable or empty.
[[nodiscard]] std::optional<QByteArray> readModelFile(const QString& path);

} // namespace tessarine::assets
