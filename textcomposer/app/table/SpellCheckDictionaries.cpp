/*
 * Judges words with Hunspell, one dictionary for each language code. A word loses its punctuation,
 * is turned into the dictionary's encoding and then looked up. The first word of a language
 * triggers the loading, which takes path and encoding from an INI file and falls back on the affix
 * file for the encoding. A language without a usable dictionary accepts every word.
 */
#include "textcomposer/app/table/SpellCheckDictionaries.h"

#include "common/environment/Programs.h"

#include <QDebug>
#include <QDir>
#include <QRegularExpression>
#include <QTextCodec>
#include <hunspell.hxx>

namespace tessarine::texts {

namespace {

constexpr char kDefaultEncoding[] = "ISO8859-1";
constexpr int kEncodingLines = 100;

constexpr std::u16string_view kPunctuation = u"!\"#$%&()*+,-:;<=>?@[]^{}~\u00A9\u00AB\u00B7\u00BB\u00D7"
                                             u"\u2013\u2014\u2022\u2026\u201C\u201D\u201E\u203A\u2116\u2192";

// Looks for the SET line near the top of an affix file: "SET UTF-8" gives "UTF-8". A file that
// cannot be opened, or has no such line within the limit, gets the default.
QString affixEncoding(const QString& path) {
    static const QRegularExpression declaration(R"(^\s*SET\s+([A-Z0-9\-]+)\s*)",
                                                QRegularExpression::CaseInsensitiveOption);
    QFile file(path);
    if (file.open(QIODevice::ReadOnly)) {
        for (int line = 0; line < kEncodingLines && !file.atEnd(); ++line) {
            if (const auto match = declaration.match(QString::fromUtf8(file.readLine())); match.hasMatch())
                return match.captured(1);
        }
    }
    return kDefaultEncoding;
}

} // namespace

// Whether the path was relative must be noted here, because the settings object gets the absolute
// one. dictionaryFolder() depends on it.
SpellCheckDictionaries::SpellCheckDictionaries(const QString& configPath)
    : m_isRelative(QDir::isRelativePath(configPath)),
      m_config(QDir(programFolder()).absoluteFilePath(configPath), QSettings::IniFormat) {}

// Defined here because the header merely declares Hunspell, and its unique_ptr needs the full type
// to delete it.
SpellCheckDictionaries::~SpellCheckDictionaries() = default;

bool SpellCheckDictionaries::checkWord(const QString& word, const QString& code) {
    QString letters;
    for (const QChar character : word) {
        if (kPunctuation.find(character.unicode()) == std::u16string_view::npos)
            letters += character;
    }
    // What held nothing but punctuation has no letters to look up and passes, while "(end)," is
    // looked up as "end".
    if (letters.remove("||").isEmpty())
        return true;
    // An empty Dictionary is stored as well, so the disk is not searched again for every word of a
    // language that has none.
    if (!m_dictionaries.contains(code))
        m_dictionaries.emplace(code, load(code));
    const Dictionary& dictionary = m_dictionaries.at(code);
    return !dictionary.words || dictionary.words->spell(dictionary.codec->fromUnicode(letters).toStdString());
}

SpellCheckDictionaries::Dictionary SpellCheckDictionaries::load(const QString& code) const {
    const QString name = setting(code, "path");
    const QString stem = QDir(dictionaryFolder()).filePath(name);
    // Without its word list Hunspell would call every word wrong.
    if (name.isEmpty() || !QFileInfo::exists(stem + ".dic"))
        return {};

    QString encoding = setting(code, "encoding");
    if (encoding.isEmpty())
        encoding = affixEncoding(stem + ".aff");
    qDebug() << "Encoding set to " << encoding << code;
    // Qt returns null for a codec name it does not know. The fallback below matters because
    // checkWord() uses the codec unchecked whenever there are words.
    QTextCodec* codec = QTextCodec::codecForName(encoding.toLatin1());
    return {std::make_unique<Hunspell>(QFile::encodeName(stem + ".aff").constData(),
                                       QFile::encodeName(stem + ".dic").constData()),
            codec ? codec : QTextCodec::codecForName(kDefaultEncoding)};
}

// Without a setting, the dictionaries lie beside the configuration file. A relative setting such
// as "dicts" starts at the program's folder if the configuration path was relative, and beside the
// configuration file if it was absolute. An absolute setting is taken as it is.
QString SpellCheckDictionaries::dictionaryFolder() const {
    const QString configFolder = QFileInfo(m_config.fileName()).absolutePath();
    const QString folder = setting("dict", "path");
    return folder.isEmpty() ? configFolder : QDir(m_isRelative ? programFolder() : configFolder).filePath(folder);
}

QString SpellCheckDictionaries::setting(const QString& group, const QString& key) const {
    const QString value = m_config.value(group + '/' + key).toString();
    return value == "None" ? QString() : value;
}

} // namespace tessarine::texts
