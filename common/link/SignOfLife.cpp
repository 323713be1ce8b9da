/*
 * Marks a running program by an empty file in the session folder. The name joins the peer, a hash
 * of the place and the mark of the process, so a search by the first two finds each process that
 * gives the sign. The constructor writes the file and the destructor removes it; a killed process
 * leaves its file behind, which is why every search tests the mark.
 */
#include "common/link/SignOfLife.h"

#include "common/environment/SessionFolder.h"
#include "common/files/ProcessMark.h"
#include "common/files/qt/Entries.h"
#include "common/files/qt/QtFiles.h"
#include "common/link/Place.h"

#include <QCryptographicHash>
#include <QDir>

namespace tessarine {

namespace {

QDir signFolder() {
    static const QString folder = sessionDir();
    return {folder};
}

/// Followed by the mark of the process.
QString startOfName(const QString& peerId, const QString& place) {
    // The hash turns a path with separators into a part of fixed length that fits in a file name.
    const QByteArray name = comparablePlace(place).toUtf8();
    return peerId + '-' + QCryptographicHash::hash(name, QCryptographicHash::Sha1).toHex() + '.';
}

} // namespace

SignOfLife::SignOfLife(const QString& peerId, const QString& place)
    : m_file(signFolder().filePath(startOfName(peerId, place) + QString::fromStdString(processMark()))) {
    removeAbandoned(peerId, place);
    // A failure is passed over: the program goes on, but others do not find its sign.
    static_cast<void>(makeFolder(signFolder().path()) && writeFile(m_file, {}, Durability::Derived));
}

SignOfLife::~SignOfLife() {
    removeFile(m_file);
}

std::optional<qint64> SignOfLife::processWith(const QString& peerId, const QString& place) {
    const QString start = startOfName(peerId, place);
    for (const QString& name : signFolder().entryList({start + '*'}, QDir::Files)) {
        // What follows `start` is the mark, and its part after the last "-" is read as the process
        // number.
        if (!isMarkOfEndedProcess(name.mid(start.size()).toStdString()))
            return name.section('-', -1).toLongLong();
    }
    return std::nullopt;
}

bool SignOfLife::removeAbandoned(const QString& peerId, const QString& place) {
    const QString start = startOfName(peerId, place);
    bool removed = false;
    for (const QString& name : signFolder().entryList({start + '*'}, QDir::Files)) {
        // Signs of running processes stay, as several may share one start.
        if (isMarkOfEndedProcess(name.mid(start.size()).toStdString()))
            removed |= removeFile(signFolder().filePath(name));
    }
    return removed;
}

} // namespace tessarine
