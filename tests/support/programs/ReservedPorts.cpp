#include "tests/support/programs/ReservedPorts.h"

#include <QRandomGenerator>
#include <gtest/gtest.h>

namespace tessarine::test {

ReservedPorts::ReservedPorts() {
    // Above the range that Linux hands out to outgoing connections, and inside the one the hub's options offer.
    constexpr int kFirstPort = 61000;
    constexpr int kRunLength = 16;
    constexpr int kRuns = 250;
    const int start = QRandomGenerator::global()->bounded(kRuns);
    for (int run = 0; run < kRuns; ++run) {
        if (m_marker.listen(QHostAddress::LocalHost, kFirstPort + (start + run) % kRuns * kRunLength))
            return;
    }
    ADD_FAILURE() << "No free ports";
}

} // namespace tessarine::test
