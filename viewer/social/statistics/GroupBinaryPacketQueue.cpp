/*
 * Packs encoded records into bodies of limited size and posts them one at a time, oldest first.
 * `add` fills the last body, `send` posts the first, and the client answers through `OnComplete`
 * or `OnError`. A body leaves the queue once the server has accepted it, so a failed one is posted
 * again by a later `send`.
 */
#include "viewer/social/statistics/GroupBinaryPacketQueue.h"

#include "viewer/base/Log.h"

namespace tessarine::viewer::social {
namespace {

// An "ok" followed by a zero byte and more text is accepted; "okay" is not.
bool saysOk(std::string_view answer) {
    constexpr std::size_t kLongestAnswer = 1022;
    return answer.size() <= kLongestAnswer && answer.substr(0, answer.find('\0')) == "ok";
}

} // namespace

// The header size is measured by encoding a body without records. That reads `m_sender`, which
// must therefore be declared before `m_headerSize`.
GroupBinaryPacketQueue::GroupBinaryPacketQueue(std::unique_ptr<IGHTTP> client, std::string url, StatisticsSender sender)
    : m_client(std::move(client)), m_url(std::move(url)), m_sender(std::move(sender)),
      m_headerSize(encodeBody(m_sender, {}, 0).size()) {
    m_client->setHandler(this);
}

GroupBinaryPacketQueue::Added GroupBinaryPacketQueue::add(const GDataPtr& packet, std::string_view record) {
    if (record.empty() || m_headerSize + record.size() > kBodySize)
        return Added::NeverFits;
    if (!m_bodies.empty() && sizeOf(m_bodies.back()) + record.size() > kBodySize)
        finishLastBody();
    if (isOverLimit())
        return Added::QueueFull;
    if (m_bodies.empty() || m_bodies.back().finished)
        m_bodies.emplace_back();
    m_bodies.back().records += record;
    m_bodies.back().packets.push_back(packet);
    return Added::Yes;
}

void GroupBinaryPacketQueue::finishLastBody() {
    // A body may be closed by `add` and again by `send`; the exchange counts its bytes once, to
    // match the single subtraction in `OnComplete`.
    if (!std::exchange(m_bodies.back().finished, true))
        m_queuedBytes += sizeOf(m_bodies.back());
}

void GroupBinaryPacketQueue::send() {
    if (m_state != State::Idle || m_bodies.empty())
        return;
    // Closed before posting, so that no record can join a body under way; `OnComplete` marks all
    // packets of that body as sent.
    finishLastBody();
    const GroupBinaryPacket& body = m_bodies.front();
    m_state = State::Sending;
    m_client->open(m_url, IGHTTP::kTimeoutSeconds);
    logMessage("\nGStatistics::GroupBinaryPacketQueue::send queue packet with size %zu queue size %zu", sizeOf(body),
               m_queuedBytes);
    m_client->post(encodeBody(m_sender, body.records, body.packets.size()),
                   {{"Content-Type", "application/octet-stream"}});
}

void GroupBinaryPacketQueue::OnComplete(IGHTTP& client) {
    if (!client.succeeded() || !saysOk(client.getData()))
        return OnError();
    for (const GDataPtr& packet : m_bodies.front().packets) {
        setPacketState(*packet, PacketState::Sent);
        logMessage("\nGStatistics::GroupBinaryPacket::stateSent() packet id=%d sent", packet->getInt("id"));
    }
    m_queuedBytes -= sizeOf(m_bodies.front());
    m_bodies.pop_front();
    m_lastSendFailed = false;
    m_state = m_bodies.empty() ? State::AllSent : State::Idle;
    // Goes on with the next body. After the last one this returns at once and leaves `AllSent` for
    // the owner to see.
    send();
}

void GroupBinaryPacketQueue::OnError() {
    m_state = State::Failed;
    // Outlasts the state `Failed` and is cleared by the next success.
    m_lastSendFailed = true;
}

} // namespace tessarine::viewer::social
