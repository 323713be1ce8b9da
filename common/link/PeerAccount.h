#pragma once

class QAbstractSocket;

namespace tessarine {

/// Whether the program at the other end of a connection within this machine runs under this program's account.
[[nodiscard]] bool isPeerOfThisAccount(const QAbstractSocket& socket);

} // namespace tessarine
