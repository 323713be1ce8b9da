/*
 * Turns Lua sources into one script, line by line. exportLuaScripts feeds the library and then the
 * project's scripts through a single LuaBundler, whose bundle grows with each call, and writes it
 * once they are all read. A line first loses its block comments, is dropped if no code is left,
 * and only then has its references replaced, so a reference on a pure comment line is not looked
 * up.
 */
#include "export/pipeline/layouts/LuaBundler.h"

#include "common/environment/Folders.h"
#include "common/files/qt/OldText.h"
#include "common/files/qt/QtFiles.h"
#include "project/model/Messages.h"

#include <QDir>
#include <QRegularExpression>

namespace tessarine::exporting {

namespace {

// Skipped in front of a script, since in the joined text it would no longer stand at the start of
// a file.
const QByteArray kByteOrderMark = "\xEF\xBB\xBF";
const QByteArray kEndMarker = "--## End script.";
const QByteArray kCommentStart = "--";
const QByteArray kBlockStart = "--[[";
const QByteArray kReferenceStart = "ID(\"";
const QByteArray kReferenceEnd = "\")";

/// The bundle holds the library itself, and the Viewer provides its module.
bool requiresBuiltIn(const QByteArray& line) {
    return line.contains("require") && (line.contains("\"lib\"") || line.contains("\"viewer\""));
}

/// Where the line's first comment begins, or -1. Dashes in a quoted text begin none.
int commentStart(const QByteArray& line) {
    char quote = '\0';
    for (int i = 0; i < line.size(); ++i) {
        const char character = line[i];
        // A backslash hides the character after it, so an escaped quote does not end the text.
        if (quote != '\0' && character == '\\')
            ++i;
        else if (quote != '\0')
            quote = character == quote ? '\0' : quote;
        else if (character == '"' || character == '\'')
            quote = character;
        else if (line.mid(i, kCommentStart.size()) == kCommentStart)
            return i;
    }
    return -1;
}

/// What ends the block comment that begins here, such as "]]" or "]==]"; empty for one that ends with its line.
QByteArray blockEndOf(const QByteArray& comment) {
    // Latin-1 maps each byte to one character, so bytes of any encoding pass through the match
    // unharmed.
    static const QRegularExpression opening(R"(^--\[(=*)\[)");
    const QRegularExpressionMatch match = opening.match(QString::fromLatin1(comment));
    return match.hasMatch() ? ']' + match.captured(1).toLatin1() + ']' : QByteArray();
}

/// `openBlock` is what ends the block comment that the line begins in, and then that of the next line; or empty.
QByteArray withoutBlockComments(QByteArray line, QByteArray& openBlock) {
    // The line begins inside a comment: without its end nothing of the line is left, otherwise the
    // rest is treated like a fresh line.
    if (!openBlock.isEmpty()) {
        const int end = line.indexOf(openBlock);
        if (end < 0)
            return {};
        line.remove(0, end + openBlock.size());
        openBlock.clear();
    }
    const int start = commentStart(line);
    const QByteArray blockEnd = start < 0 ? QByteArray() : blockEndOf(line.mid(start));
    if (blockEnd.isEmpty())
        return line;
    const int end = line.indexOf(blockEnd, start);
    if (end < 0) {
        openBlock = blockEnd;
        return line.left(start);
    }
    // For "x --[[ a ]] y", start is 2 and end is 9, so nine characters go and "x  y" is left.
    return line.count(kBlockStart) > 1 ? line : line.remove(start, end + blockEnd.size() - start);
}

bool holdsCode(const QByteArray& line) {
    // A line that still starts with a block comment counts as code, because code may follow that
    // comment.
    const QByteArray compact = QByteArray(line).replace(' ', "");
    return !compact.isEmpty() && (!compact.startsWith(kCommentStart) || !blockEndOf(compact).isEmpty());
}

} // namespace

// The script is gathered in `code` first, so that giving up on a reference leaves the bundle as it
// was.
void LuaBundler::appendLuaScript(const QByteArray& script) {
    QByteArray code;
    QByteArray openBlock;
    for (QByteArray line : script.mid(script.startsWith(kByteOrderMark) ? kByteOrderMark.size() : 0).split('\n')) {
        // Tested on the raw line, so the marker ends the script even within a block comment.
        if (line.contains(kEndMarker))
            break;
        if (line.endsWith('\r'))
            line.chop(1);
        line = withoutBlockComments(line, openBlock);
        if (!holdsCode(line) || requiresBuiltIn(line))
            continue;
        if (!resolveReferences(line))
            return;
        code += line + '\n';
    }
    if (!code.isEmpty())
        m_bundle += code + '\n';
}

// With the id 42 for "door", ID("door") becomes 42. The search goes on from the same place, which
// now holds a number and so cannot match again. After a false, the line may be half replaced, and
// the caller must drop it.
bool LuaBundler::resolveReferences(QByteArray& line) const {
    for (int start = line.indexOf(kReferenceStart); start >= 0; start = line.indexOf(kReferenceStart, start)) {
        const int nameStart = start + kReferenceStart.size();
        const int nameEnd = line.indexOf('"', nameStart);
        // The closing quote must be followed by the bracket at once: a space between them makes
        // the reference malformed.
        if (nameEnd < 0 || line.mid(nameEnd, kReferenceEnd.size()) != kReferenceEnd) {
            level::showError(
                m_prompts,
                QObject::tr("A script is left out of scripts.lua for a malformed reference:\n%1").arg(oldText(line)));
            return false;
        }
        const int id = m_names.getObjectIdByName(oldText(line.mid(nameStart, nameEnd - nameStart)), m_prompts);
        if (id < 0)
            return false;
        line.replace(start, nameEnd + kReferenceEnd.size() - start, QByteArray::number(id));
    }
    return true;
}

Status exportLuaScripts(const level::Layout& layout, const QString& projectFolder, const QString& targetFolder,
                        Prompts& prompts) {
    const QDir scripts(projectFolder + "/script");
    if (!scripts.exists())
        return {};
    const level::NameDictionary names(layout);
    LuaBundler bundler(names, prompts);
    // An unreadable library counts as empty, whereas an unreadable project script ends the export
    // before anything is written.
    bundler.appendLuaScript(readFile(systemDir() + "lua/lib.lua").valueOr({}));
    // Sorted without regard to capitals, so that the order in which the scripts run does not hang
    // on the disk's own listing. Subfolders are not entered.
    for (const QString& name : scripts.entryList({"*.lua"}, QDir::Files, QDir::Name | QDir::IgnoreCase)) {
        const Result<QByteArray> script = readFile(scripts.filePath(name));
        if (!script)
            return script.failure();
        bundler.appendLuaScript(*script);
    }

    const QString path = targetFolder + "/scripts.lua";
    if (const Status written = writeFile(path, bundler.bundle(), Durability::Derived); !written)
        return failure(level::message(level::Message::NamedFileNotOpen).arg(path) + '\n' + reasonOf(written));
    return {};
}

} // namespace tessarine::exporting
