/*
 * Reads a texts document once, in the constructor, into lists of finished JSON fragments, and
 * joins them into files on request. Enabled languages are collected first; then each record can
 * feed the index information and either the translations by language or, if its type is "url", the
 * addresses by platform. The small helpers only join strings, so a value has to be JSON already
 * when it reaches them.
 */
#include "export/pipeline/texts/TTextsJson.h"

#include <QRegularExpression>

namespace tessarine::exporting {

namespace {

constexpr char kDefaultPlatform[] = "default";
// Field 3 has no key, so its text is dropped.
constexpr std::pair<int, const char*> kFieldKeys[] = {{0, "w"}, {1, "s1"}, {2, "s2"}, {4, "s3"}};

/// Writers put escapes such as "\n" into their texts on purpose, so those that JSON knows stay as they are.
QString jsonString(const QString& text) {
    // Alternatives are tried from the left, so a known escape is taken as a whole before its
    // backslash can match alone. A backslash with n stays as it is, while a backslash with q
    // becomes two backslashes and q.
    static const QRegularExpression special(R"((\\["\\/bfnrt]|\\u[0-9a-fA-F]{4})|["\\\x00-\x1f])");
    static const QMap<QChar, QString> shortForms{
        {'"', "\\\""}, {'\\', "\\\\"}, {'\n', "\\n"}, {'\r', "\\r"}, {'\t', "\\t"}};
    QString escaped = "\"";
    int done = 0;
    for (auto matches = special.globalMatch(text); matches.hasNext();) {
        const QRegularExpressionMatch match = matches.next();
        // The copy position does not move, so a kept escape is copied along with the text up to
        // the next character that needs escaping.
        if (match.capturedLength(1) > 0)
            continue;
        const QChar character = text[match.capturedStart()];
        escaped += text.midRef(done, match.capturedStart() - done);
        escaped += shortForms.value(character, QString::asprintf("\\u%04x", character.unicode()));
        done = match.capturedEnd();
    }
    return escaped + text.mid(done) + '"';
}

QString member(const char* key, const QString& json) {
    return QString("\"%1\":%2").arg(key, json);
}

QString object(const QStringList& members) {
    return '{' + members.join(',') + '}';
}

QString array(const QStringList& entries) {
    return '[' + entries.join(',') + ']';
}

QString number(const XmlElement& element, const QString& attribute) {
    return QString::number(element.intAttribute(attribute));
}

} // namespace

TTextsJson::TTextsJson(const XmlElement& document) {
    // The languages must be known before the records are read, since addTranslation drops codes
    // that are not in the list.
    if (const XmlElement* languages = document.child("ls")) {
        for (const auto& language : languages->children()) {
            if (language->attribute("e") == "1")
                m_languages << language->attribute("n");
        }
    }
    if (const XmlElement* records = document.child("ts")) {
        for (const auto& record : records->children())
            addRecord(*record);
    }
}

void TTextsJson::addRecord(const XmlElement& record) {
    const QString id = member("id", number(record, "iid"));
    QStringList info{id};
    if (!record.attribute("rid").isEmpty() && !record.attribute("tps").isEmpty())
        info << member("res", jsonString(record.attribute("rid")))
             << member("resTypes", jsonString(record.attribute("tps")));
    if (!record.attribute("systid").isEmpty())
        info << member("sysID", number(record, "systid"));
    // A record with nothing but its ID has nothing to tell the index, so it is left out.
    if (info.size() > 1)
        m_textInfo << object(info);

    for (const auto& child : record.children()) {
        // In a record of type "url" the children stand for platforms, not languages, and only
        // those with a "c" child count.
        if (record.attribute("t") != "url")
            addTranslation(id, *child);
        else if (const XmlElement* url = child->child("c"))
            m_platformUrls[child->attribute("n")] << object({id, member("url", jsonString(url->attribute("v")))});
    }
}

void TTextsJson::addTranslation(const QString& idMember, const XmlElement& language) {
    const QString code = language.attribute("n");
    if (!m_languages.contains(code))
        return;
    QMap<int, QString> fields;
    for (const auto& field : language.children()) {
        // A later field with the same number replaces the earlier one.
        if (field->hasAttribute("n"))
            fields.insert(field->intAttribute("n"), field->attribute("v"));
    }
    QStringList entry{idMember};
    for (const auto& [index, key] : kFieldKeys) {
        // The escaped quote has to go first: replacing bare quotes first would turn \" into
        // \&quot; and leave a stray backslash.
        if (QString text = fields.value(index); !text.isEmpty())
            entry << member(key, jsonString(text.replace("\\\"", "&quot;").replace('"', "&quot;")));
    }
    if (const QString voices = language.attribute("r"); !voices.isEmpty())
        entry << member("v", jsonString(voices));
    if (entry.size() > 1)
        m_translations[code] << object(entry);
}

QMap<QString, QByteArray> TTextsJson::files(const QString& baseName) const {
    QMap<QString, QByteArray> files;
    QStringList languages;
    for (const QString& code : m_languages) {
        const QString name = baseName + '_' + code;
        languages << object({member("lang", jsonString(code)), member("name", jsonString(name))});
        // An enabled language without translations still gets its file, with an empty list,
        // because the index names it.
        files.insert(name + ".json", object({member("translates", array(m_translations[code]))}).toUtf8());
    }

    QStringList platformNames = m_platformUrls.keys();
    // The map gives the names in sorted order; the default platform is moved behind all others.
    if (platformNames.removeOne(kDefaultPlatform))
        platformNames << kDefaultPlatform;
    QStringList platforms;
    for (const QString& name : platformNames)
        platforms << object({member("name", jsonString(name)), member("urls", array(m_platformUrls[name]))});

    const QString index = object({' ' + member("ver", "1"), member("langs", array(languages)),
                                  member("platform", array(platforms)), member("textInfo", array(m_textInfo))});
    files.insert(baseName + ".json", index.toUtf8());
    return files;
}

} // namespace tessarine::exporting
