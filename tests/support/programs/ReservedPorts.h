#pragma once

#include <QTcpServer>

namespace tessarine::test {

/// A run of free TCP ports that no other test uses while this lives.
class ReservedPorts {
public:
    ReservedPorts();

    /// For the hub; its project ports follow it.
    [[nodiscard]] int first() const { return m_marker.serverPort() + 1; }

private:
    /// Listening on the port just before the run is what reserves it.
    QTcpServer m_marker;
};

} // namespace tessarine::test
