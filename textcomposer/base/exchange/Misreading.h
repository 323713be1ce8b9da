#pragma once

#include <QString>

#include <set>

class QTextCodec;

namespace tessarine::texts {

/// Tells the texts of a file that a program has opened in another encoding than its own UTF-8, such as that of its
/// country, and saved as what they seemed to be.
class Misreading {
public:
    /// Every text of the file comes here, before the first question.
    void compare(const QString& text, const QString& original);

    /// The original may have changed since it was written into the file.
    [[nodiscard]] bool spoiled(const QString& text, const QString& original) const;

private:
    /// Those that explain a text. Null stands for code page 437.
    std::set<const QTextCodec*> m_encodings;
};

} // namespace tessarine::texts
