/*
 * Finds out whether the other end of a local TCP connection belongs to a process of the same
 * Windows account. The socket's address and ports are looked up in the system's connection tables,
 * first for IPv4 and then for IPv6, which gives a process id. From that id come the process and
 * its token, whose user is held against the one in this program's own token. A peer that is not
 * listed, or whose process or token cannot be opened, gets the answer false.
 */
#include "common/link/PeerAccount.h"

#include <QAbstractSocket>
#include <QHostAddress>
#include <QtEndian>

#include <winsock2.h>

#include <iphlpapi.h>
#include <windows.h>

#include <algorithm>
#include <cstring>
#include <optional>
#include <span>
#include <vector>

namespace tessarine {

namespace {

/// The system's list of connections. `Table` and `Row` are those of an address family.
template <typename Table>
std::vector<char> connections(ULONG family) {
    std::vector<char> bytes;
    // Room for one row to begin with. A call that finds the buffer too small writes the size it
    // needs here, and the next pass allocates that much.
    ULONG size = sizeof(Table);
    // The list may grow between two calls.
    do {
        bytes.resize(size);
    } while (GetExtendedTcpTable(bytes.data(), &size, FALSE, family, TCP_TABLE_OWNER_PID_CONNECTIONS, 0) ==
             ERROR_INSUFFICIENT_BUFFER);
    return bytes;
}

template <typename Table, typename IsPeer>
std::optional<DWORD> ownerIn(ULONG family, IsPeer isPeer) {
    const std::vector<char> bytes = connections<Table>(family);
    const auto* table = reinterpret_cast<const Table*>(bytes.data());
    const std::span rows(table->table, table->dwNumEntries);
    const auto found = std::ranges::find_if(rows, isPeer);
    return found == rows.end() ? std::nullopt : std::optional(found->dwOwningPid);
}

bool isPort(DWORD listed, quint16 port) {
    // The table keeps a port in network byte order in the low 16 bits: port 80, 0x0050, is listed
    // as 0x5000.
    return qFromBigEndian(static_cast<quint16>(listed)) == port;
}

/// The process that has the peer's end open, if any has.
std::optional<DWORD> peerProcess(const QAbstractSocket& socket) {
    // Both ends of a local connection are listed, each from its own side. With this program on
    // port 8000 and the peer on 50000, the row sought has local port 50000 and remote port 8000;
    // the mirrored row is this program's own.
    const auto isOpenPeer = [&](const auto& row) {
        return row.dwState == MIB_TCP_STATE_ESTAB && isPort(row.dwLocalPort, socket.peerPort()) &&
               isPort(row.dwRemotePort, socket.localPort());
    };
    const quint32 address = qToBigEndian(socket.peerAddress().toIPv4Address());
    if (const auto owner = ownerIn<MIB_TCPTABLE_OWNER_PID>(
            AF_INET, [&](const auto& row) { return isOpenPeer(row) && row.dwLocalAddr == address; }))
        return owner;
    // An IPv4 address turns into ::ffff:a.b.c.d here, the form under which a peer with a
    // dual-stack IPv6 socket is listed.
    const Q_IPV6ADDR longAddress = socket.peerAddress().toIPv6Address();
    return ownerIn<MIB_TCP6TABLE_OWNER_PID>(AF_INET6, [&](const auto& row) {
        return isOpenPeer(row) && std::memcmp(row.ucLocalAddr, longAddress.c, sizeof longAddress.c) == 0;
    });
}

/// Empty when this program may not know.
std::vector<char> accountOf(HANDLE process) {
    HANDLE token = nullptr;
    if (!OpenProcessToken(process, TOKEN_QUERY, &token))
        return {};
    DWORD size = 0;
    // Without a buffer this call fails on purpose and only reports the size.
    GetTokenInformation(token, TokenUser, nullptr, 0, &size);
    std::vector<char> user(size);
    const bool known = GetTokenInformation(token, TokenUser, user.data(), size, &size) != 0;
    CloseHandle(token);
    return known ? user : std::vector<char>();
}

} // namespace

bool isPeerOfThisAccount(const QAbstractSocket& socket) {
    const std::optional<DWORD> peer = peerProcess(socket);
    // Wine lists open connections without their owners.
    if (!peer || *peer == 0)
        return peer.has_value();
    // The limited right is enough to open the token, and Windows grants it for more processes than
    // the full one.
    const HANDLE process = OpenProcess(PROCESS_QUERY_LIMITED_INFORMATION, FALSE, *peer);
    if (!process)
        return false;
    const std::vector<char> theirs = accountOf(process);
    const std::vector<char> ours = accountOf(GetCurrentProcess());
    CloseHandle(process);
    const auto identifier = [](const std::vector<char>& user) {
        return reinterpret_cast<const TOKEN_USER*>(user.data())->User.Sid;
    };
    // An empty buffer holds no TOKEN_USER, so both are tested before `identifier` reads from them.
    return !theirs.empty() && !ours.empty() && EqualSid(identifier(theirs), identifier(ours));
}

} // namespace tessarine
