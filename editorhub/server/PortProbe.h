#pragma once

#include "common/link/EditorClient.h"

#include <QTimer>

namespace tessarine::hub {

/// Finds out who, if anybody, listens on a port of this machine.
class PortProbe : public QObject {
    Q_OBJECT

public:
    enum class Occupant { Nobody, AnotherHub, AnotherProgram };

    PortProbe();

    /// Answers with `finished`, once.
    void start(int port);

signals:
    void finished(tessarine::hub::PortProbe::Occupant occupant);

private:
    void finish(Occupant occupant);

    EditorClient m_client;
    QTimer m_timer;
};

} // namespace tessarine::hub
