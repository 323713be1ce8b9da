#pragma once

#include <QHash>
#include <QString>

#include <map>
#include <set>

namespace tessarine::texts {

/// One in which a program may have read a file.
struct Encoding;

/// Tells the texts of a file that a program has opened in another encoding than its own UTF-8, such as that of its
/// country, and saved as what they seemed to be. What it has made of a text that nobody has changed can be worked out,
/// and proves the encoding. Of the others, those are misread that are letters only when they are read back in it.
class Misreading {
public:
    /// Every text of the file that is not the original comes here, before the first question.
    void compare(const QString& text, const QString& original);

    [[nodiscard]] bool spoiled(const QString& text, const QString& original) const;

private:
    using Readers = std::map<QChar, std::set<const Encoding*>>;

    /// By the sign that each shows first for a letter. Only those with the right one are worth a comparison.
    Readers& readersOf(const QString& letter);

    /// By the first two bytes of the letter: no encoding makes its first sign of more.
    QHash<QByteArray, Readers> m_readers;
    std::set<const Encoding*> m_proven;
};

} // namespace tessarine::texts
