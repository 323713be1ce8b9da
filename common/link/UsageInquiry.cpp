/*
 * Makes one blocking call out of separate answers. ask() sends the requests and runs a local event
 * loop; take(), called while that loop delivers messages, collects the ids and ends the loop at
 * the last reply.
 */
#include "common/link/UsageInquiry.h"

#include "common/link/MessageChecks.h"

#include <QScopedValueRollback>
#include <QTimer>

#include <algorithm>

namespace tessarine {

QMap<QString, QList<int>> UsageInquiry::ask(const QStringList& peers) {
    constexpr int kAnswerMs = 1000;
    m_answers.clear();
    m_awaited = peers.size();
    if (!m_link.isRegistered())
        return {};
    QEventLoop waiting;
    // Resets the pointer on leaving, so take() never sees a loop that is gone.
    const QScopedValueRollback receiving(m_waiting, &waiting);
    QTimer::singleShot(kAnswerMs, &waiting, &QEventLoop::quit);
    // The first request that cannot be sent stops the rest, and nothing is waited for.
    if (std::ranges::all_of(peers, [this](const QString& peer) { return m_link.request(peer, Command::CheckUsage); }))
        waiting.exec(QEventLoop::ExcludeUserInputEvents);
    return m_answers;
}

bool UsageInquiry::take(const LinkMessage& message) {
    // The hub answers with an error for one that is not there.
    if (!m_waiting || (message.command != Command::CheckResourceUsage && message.command != Command::ShowError))
        return false;
    // An error holds no array: it counts as a reply but leaves its peer out of the result.
    if (const std::optional<QList<int>> ids = usedIdsOf(message.params))
        m_answers[message.from] = *ids;
    if (--m_awaited == 0)
        m_waiting->quit();
    return true;
}

} // namespace tessarine
