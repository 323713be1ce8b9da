#pragma once

#include "common/link/ProjectLink.h"

#include <QEventLoop>
#include <QMap>

namespace tessarine {

/// Asks other programs what they use of this one's base, and waits a moment for their answers.
class UsageInquiry {
public:
    explicit UsageInquiry(ProjectLink& link) : m_link(link) {}

    /// The used ids, by the peers. One that is not there, or has a dialog open, is missing.
    [[nodiscard]] QMap<QString, QList<int>> ask(const QStringList& peers);
    /// Whoever receives the link's messages offers each one here first. False when it is not for the inquiry.
    [[nodiscard]] bool take(const LinkMessage& message);

private:
    ProjectLink& m_link;
    QMap<QString, QList<int>> m_answers;
    int m_awaited = 0;
    /// Null while nothing is asked.
    QEventLoop* m_waiting = nullptr;
};

} // namespace tessarine
