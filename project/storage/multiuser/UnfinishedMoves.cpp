/*
 * Keeps the notes of one former holder as lines of text in a file of its own, found by the
 * holder's id in its name. Adding and removing both go through the same filter, which re-reads the
 * file and drops the item's former line, so the text is rewritten as a whole and the caller needs
 * the former holder's lock around it.
 */
#include "project/storage/multiuser/UnfinishedMoves.h"

#include "common/files/LinkGuard.h"
#include "common/files/ProcessMark.h"
#include "common/files/qt/Entries.h"
#include "common/files/qt/QtFiles.h"

#include <QDir>

#include <algorithm>

namespace tessarine::level {

namespace {

/// So named, it passes for a draft, which no copy or export takes along.
constexpr char kPrefix[] = ".saving-move-";

/// A line for each move: the item, its new holder, and the mark of the program that has noted it.
constexpr int kParts = 3;

} // namespace

UnfinishedMoves::UnfinishedMoves(const ProjectPaths& paths, int formerHolderId)
    : m_file(paths.file(kPrefix + QString::number(formerHolderId))) {}

// A later move of the same item replaces the earlier one: after 7 to 12 and then 7 to 15, only the
// line with 15 is left.
void UnfinishedMoves::add(int itemId, int newHolderId) const {
    QByteArray text = linesWithout(itemId);
    text += QByteArray::number(itemId) + ' ' + QByteArray::number(newHolderId) + ' ' +
            QByteArray::fromStdString(processMark()) + '\n';
    std::ignore = writeFile(m_file, text);
}

void UnfinishedMoves::remove(int itemId) const {
    // With its last line the file goes too, so that formerHolders() no longer lists this holder.
    if (const QByteArray text = linesWithout(itemId); text.isEmpty())
        clear();
    else
        std::ignore = writeFile(m_file, text);
}

QList<QByteArrayList> UnfinishedMoves::lines() const {
    QList<QByteArrayList> all;
    // What is read here may be written back.
    removeLink(toPath(m_file));
    // A file that is missing or can't be read counts as one without moves. The empty piece behind
    // the last newline has a single part and drops out below.
    for (const QByteArray& line : readFile(m_file).valueOr({}).split('\n')) {
        if (const QByteArrayList parts = line.split(' '); parts.size() == kParts)
            all << parts;
    }
    return all;
}

QByteArray UnfinishedMoves::linesWithout(int itemId) const {
    QByteArray text;
    const QList<QByteArrayList> all = lines();
    for (const QByteArrayList& parts : all) {
        if (parts[0].toInt() != itemId)
            text += parts.join(' ') + '\n';
    }
    return text;
}

QMap<int, int> UnfinishedMoves::read() const {
    QMap<int, int> moves;
    const QList<QByteArrayList> all = lines();
    for (const QByteArrayList& parts : all)
        moves[parts[0].toInt()] = parts[1].toInt();
    return moves;
}

bool UnfinishedMoves::isSomebodyElses(int itemId) const {
    const QList<QByteArrayList> all = lines();
    // The mark of an ended program doesn't count, so what a killed program has noted is free for
    // others to complete.
    return std::ranges::any_of(all, [&](const QByteArrayList& parts) {
        const std::string mark = parts[2].toStdString();
        return parts[0].toInt() == itemId && mark != processMark() && !isMarkOfEndedProcess(mark);
    });
}

void UnfinishedMoves::clear() const {
    removeFile(m_file);
}

QList<int> UnfinishedMoves::formerHolders(const ProjectPaths& paths) {
    QList<int> ids;
    // The leading dot makes these files hidden on Unix, where they would not be listed without the
    // Hidden flag. The id is what follows the last hyphen, 12 in ".saving-move-12".
    for (const QString& name : QDir(paths.folder()).entryList({QString(kPrefix) + '*'}, QDir::Files | QDir::Hidden))
        ids << name.section('-', -1).toInt();
    return ids;
}

} // namespace tessarine::level
