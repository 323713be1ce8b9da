#include "project/storage/multiuser/UnfinishedMoves.h"

#include "common/files/ProcessMark.h"
#include "common/files/qt/Entries.h"
#include "common/files/qt/QtFiles.h"

#include <QDir>

namespace tessarine::level {

namespace {

/// So named, it passes for a draft, which no copy or export takes along.
constexpr char kPrefix[] = ".saving-move-";

} // namespace

UnfinishedMoves::UnfinishedMoves(const ProjectPaths& paths, int formerHolderId)
    : m_file(paths.file(kPrefix + QString::number(formerHolderId))) {}

void UnfinishedMoves::add(int itemId, int newHolderId) const {
    QMap<int, int> moves = read();
    moves[itemId] = newHolderId;
    write(moves);
}

void UnfinishedMoves::remove(int itemId) const {
    QMap<int, int> moves = read();
    moves.remove(itemId);
    if (moves.isEmpty())
        clear();
    else
        write(moves);
}

void UnfinishedMoves::write(const QMap<int, int>& moves) const {
    QByteArray lines = QByteArray::fromStdString(processMark()) + '\n';
    for (auto move = moves.cbegin(); move != moves.cend(); ++move)
        lines += QByteArray::number(move.key()) + ' ' + QByteArray::number(*move) + '\n';
    std::ignore = writeFile(m_file, lines);
}

QMap<int, int> UnfinishedMoves::read() const {
    QMap<int, int> moves;
    for (const QByteArray& line : readFile(m_file).valueOr({}).split('\n')) {
        if (const QByteArrayList ids = line.split(' '); ids.size() == 2)
            moves[ids[0].toInt()] = ids[1].toInt();
    }
    return moves;
}

bool UnfinishedMoves::areSomebodyElses() const {
    const std::string mark = readFile(m_file).valueOr({}).split('\n').first().toStdString();
    return mark != processMark() && !isMarkOfEndedProcess(mark);
}

void UnfinishedMoves::clear() const {
    removeFile(m_file);
}

QList<int> UnfinishedMoves::formerHolders(const ProjectPaths& paths) {
    QList<int> ids;
    for (const QString& name : QDir(paths.folder()).entryList({QString(kPrefix) + '*'}, QDir::Files | QDir::Hidden))
        ids << name.section('-', -1).toInt();
    return ids;
}

} // namespace tessarine::level
