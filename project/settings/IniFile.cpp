/*
 * Reads a settings file into sections of entries, answers lookups from memory and writes the whole
 * text anew. The constructor reads and parses once; getValue and getInt then work on m_sections,
 * while the setters change it and raise m_modified. save turns the sections back into text, and
 * the destructor calls it if that flag is still up. A failed read of an existing file stays in
 * m_readStatus and blocks later saves, so that unknown content is not overwritten.
 */
#include "project/settings/IniFile.h"

#include "common/files/qt/OldText.h"
#include "common/files/qt/QtFiles.h"

#include <QFileInfo>
#include <QLoggingCategory>

#include <algorithm>
#include <cstdlib>
#include <limits>

namespace tessarine::level {

namespace {

Q_LOGGING_CATEGORY(iniLog, "tessarine.icf", QtInfoMsg)

bool sameName(const QString& left, const QString& right) {
    return left.compare(right, Qt::CaseInsensitive) == 0;
}

} // namespace

bool IniFile::IniEntry::hasKey(const QString& name) const {
    return !isComment && sameName(QString::fromUtf8(key), name);
}

IniFile::IniFile(QString fileName) : m_fileName(std::move(fileName)) {
    const Result<QByteArray> text = readFile(m_fileName);
    if (text) {
        parse(*text);
        return;
    }
    // A missing file is no failure: m_readStatus stays as it was, and save may create the file.
    if (QFileInfo::exists(m_fileName))
        m_readStatus = text.failure();
    qCInfo(iniLog, "load config, file [%s] not exist", qUtf8Printable(m_fileName));
}

IniFile::~IniFile() {
    if (!m_modified)
        return;
    qCInfo(iniLog, "AUTO save Config file[%s]", qUtf8Printable(m_fileName));
    // A destructor has nobody to return a failure to, so it is only logged. Call save() first
    // where the outcome matters.
    if (const Status saved = save(); !saved)
        qCWarning(iniLog, "%s", saved.reason().c_str());
}

void IniFile::parse(const QByteArray& text) {
    const QByteArray byteOrderMark = "\xEF\xBB\xBF";
    // Lines before the first header stay first, without a header.
    Section* section = &ensureSection({});
    for (QByteArray line : text.mid(text.startsWith(byteOrderMark) ? byteOrderMark.size() : 0).split('\n')) {
        if (line.endsWith('\r'))
            line.chop(1);
        if (line.startsWith('[')) {
            const int end = line.indexOf(']');
            // For "[Main]" end is 5, and four characters from index 1 give "Main"; without a
            // closing bracket the rest of the line is the name. A header that comes again leads
            // back to its first section, so the two are written as one.
            section = &ensureSection(QString::fromUtf8(line.mid(1, end < 0 ? -1 : end - 1)));
        } else if (!line.isEmpty()) {
            section->entries.push_back(parseEntry(line));
        }
    }
}

IniFile::IniEntry IniFile::parseEntry(const QByteArray& line) {
    if (line.startsWith('#') || line.startsWith(';'))
        return {.value = line, .isComment = true};
    // The first sign splits, so "a=b=c" has the key "a" and the value "b=c". Without one, equals
    // is -1: the key is empty, the value is the whole line, and save leaves the entry out.
    const int equals = line.indexOf('=');
    IniEntry entry{.key = line.left(equals), .value = line.mid(equals + 1)};
    entry.quoted = entry.value.startsWith('"') || entry.value.startsWith('\'');
    if (entry.quoted) {
        entry.value.remove(0, 1);
        entry.value = entry.value.left(entry.value.lastIndexOf(entry.value.contains('"') ? '"' : '\''));
    }
    return entry;
}

IniFile::Section& IniFile::ensureSection(const QString& name) {
    const auto found = std::ranges::find_if(m_sections, [&](const Section& each) { return sameName(each.name, name); });
    return found != m_sections.end() ? *found : m_sections.emplace_back(Section{name, {}});
}

std::optional<QString> IniFile::getValue(const QString& section, const QString& key) const {
    for (const Section& each : m_sections) {
        if (!sameName(each.name, section))
            continue;
        for (const IniEntry& entry : each.entries) {
            if (entry.hasKey(key))
                return oldText(entry.value);
        }
    }
    qCDebug(iniLog, "DEBUG: [%s] of--[%s] not found", qUtf8Printable(section), qUtf8Printable(key));
    return std::nullopt;
}

int IniFile::getInt(const QString& section, const QString& key) const {
    const std::optional<QString> value = getValue(section, key);
    if (!value)
        return -1;
    using Limits = std::numeric_limits<int>;
    // Text without a leading number gives 0. Where long has 64 bits, "3000000000" is cut to
    // 2147483647 rather than changed by the cast.
    return static_cast<int>(
        std::clamp<long>(std::strtol(qUtf8Printable(*value), nullptr, 10), Limits::min(), Limits::max()));
}

void IniFile::setValue(const QString& section, const QString& key, const QString& value) {
    m_modified = true;
    // A line break would start an entry of its own.
    const QByteArray bytes = value.toUtf8().replace('\r', ' ').replace('\n', ' ');
    std::vector<IniEntry>& entries = ensureSection(section).entries;
    const auto found = std::ranges::find_if(entries, [&](const IniEntry& entry) { return entry.hasKey(key); });
    IniEntry& entry = found != entries.end() ? *found : entries.emplace_back(IniEntry{.key = key.toUtf8()});
    entry.value = bytes;
    // A quote at the start would be taken for one around the value.
    entry.quoted |= bytes.startsWith('"') || bytes.startsWith('\'');
}

void IniFile::setInt(const QString& section, const QString& key, int value) {
    setValue(section, key, QString::number(value));
}

void IniFile::removeValue(const QString& section, const QString& key) {
    // Each repeat of the key goes, or getValue would find the next one once the first was erased.
    for (Section& each : m_sections) {
        if (sameName(each.name, section))
            m_modified |= std::erase_if(each.entries, [&](const IniEntry& entry) { return entry.hasKey(key); }) > 0;
    }
}

Status IniFile::save() {
    // Cleared before writing, so after a failed save the destructor does not try again.
    m_modified = false;
    if (!m_readStatus)
        return m_readStatus;
    QByteArray text;
    for (const Section& section : m_sections) {
        if (!section.name.isEmpty() && !section.entries.empty())
            text += '[' + section.name.toUtf8() + "]\n";
        for (const IniEntry& entry : section.entries) {
            const QByteArray quote = entry.quoted ? "\"" : "";
            if (entry.isComment)
                text += entry.value + '\n';
            else if (entry.key.isEmpty())
                qCDebug(iniLog, "skip invalid entry");
            else
                text += entry.key + '=' + quote + entry.value + quote + '\n';
        }
    }
    // The added line break ends the file with a blank line. parse skips blank lines, so they do
    // not pile up from one save to the next.
    return writeFile(m_fileName, text + '\n');
}

} // namespace tessarine::level
