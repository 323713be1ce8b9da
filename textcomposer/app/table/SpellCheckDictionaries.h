#pragma once

#include <QSettings>

#include <map>
#include <memory>

class Hunspell;
class QTextCodec;

namespace tessarine::texts {

/// The Hunspell dictionaries that a configuration file names, each loaded when its language is first checked.
class SpellCheckDictionaries {
public:
    /// A relative path starts at the program's folder: the working folder may be a stranger's project.
    explicit SpellCheckDictionaries(const QString& configPath);
    ~SpellCheckDictionaries();

    /// True also for a word that cannot be judged. Punctuation is passed over.
    [[nodiscard]] bool checkWord(const QString& word, const QString& code);

private:
    struct Dictionary {
        std::unique_ptr<Hunspell> words;
        QTextCodec* codec = nullptr;
    };

    [[nodiscard]] Dictionary load(const QString& code) const;
    [[nodiscard]] QString dictionaryFolder() const;
    /// Empty for a key that is missing or "None".
    [[nodiscard]] QString setting(const QString& group, const QString& key) const;

    bool m_isRelative;
    QSettings m_config;
    std::map<QString, Dictionary> m_dictionaries;
};

} // namespace tessarine::texts
