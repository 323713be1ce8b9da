#pragma once

class QAbstractSocket;

namespace tessarine {

/// Whether the program at the other end of a connection within this machine runs under this program's account. Only
/// Linux tells; elsewhere every program of the machine counts as this account's.
[[nodiscard]] bool isPeerOfThisAccount(const QAbstractSocket& socket);

} // namespace tessarine
