#pragma once

#include <QByteArray>
#include <QString>

#include <map>
#include <set>

namespace tessarine::texts {

/// One in which a program may have read a file.
struct Encoding;

/// Tells the texts of a file that a program has opened in another encoding than its own UTF-8, such as that of its
/// country, and saved as what they seemed to be.
class Misreading {
public:
    /// Every text of the file comes here, before the first question.
    void compare(const QString& text, const QString& original);

    /// The original may have changed since it was written into the file.
    [[nodiscard]] bool spoiled(const QString& text, const QString& original) const;

private:
    void learnLetters(const QString& text, const QByteArray& original);
    /// Those for the bytes from 0x80 on. Empty while the texts do not agree about them.
    [[nodiscard]] QString learntLetters() const;

    /// The known ones that explain a text.
    std::set<const Encoding*> m_encodings;
    /// How many letters the texts have in UTF-8 when they are read back in each; below 0 once one of them is none.
    std::map<const Encoding*, int> m_letterCounts;
    /// What has come back for each byte of texts in which every byte has become a letter, and in how many: any other
    /// encoding shows in that.
    std::map<char, std::map<QChar, int>> m_letters;
    std::set<QByteArray> m_learntFrom;
};

} // namespace tessarine::texts
