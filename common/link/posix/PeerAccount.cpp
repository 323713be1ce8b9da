#include "common/link/PeerAccount.h"

#include "common/files/qt/Ownership.h"
#include "common/files/qt/QtFiles.h"

#include <QAbstractSocket>
#include <QHostAddress>

#include <cstring>

namespace tessarine {

namespace {

/// As the kernel prints it: in hexadecimal, the address as words in the machine's own byte order.
QByteArray endOf(const QHostAddress& address, quint16 port, int words) {
    const Q_IPV6ADDR bytes = address.toIPv6Address();
    const auto hex = [](quint32 number, int digits) {
        return QByteArray::number(number, 16).toUpper().rightJustified(digits, '0');
    };
    QByteArray text;
    for (int word = 4 - words; word < 4; ++word) {
        quint32 value = 0;
        std::memcpy(&value, bytes.c + word * sizeof value, sizeof value);
        text += hex(value, 8);
    }
    return text + ':' + hex(port, 4);
}

/// The account that has the peer's end open; empty when the table lists none.
QByteArray accountIn(const QByteArray& table, const QAbstractSocket& socket, int words) {
    const QByteArray ends = endOf(socket.peerAddress(), socket.peerPort(), words) + ' ' +
                            endOf(socket.localAddress(), socket.localPort(), words) + ' ';
    const int start = table.indexOf(ends);
    if (start < 0)
        return {};
    constexpr int kAccount = 6;
    constexpr int kInode = 8;
    const QByteArrayList fields = table.mid(start, table.indexOf('\n', start) - start).simplified().split(' ');
    // An end that its program has closed is listed as root's, without an inode.
    return fields.value(kInode, "0") == "0" ? QByteArray() : fields[kAccount];
}

} // namespace

bool isPeerOfThisAccount(const QAbstractSocket& socket) {
    const Result<QByteArray> table = readFile(QString("/proc/net/tcp"));
    if (!table)
        return true;
    QByteArray account = accountIn(*table, socket, 1);
    if (account.isEmpty())
        account = accountIn(readFile(QString("/proc/net/tcp6")).valueOr({}), socket, 4);
    return account == accountTag();
}

} // namespace tessarine
