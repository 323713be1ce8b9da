#pragma once

#include "viewer/media/services/IGHTTP.h"
#include "viewer/social/statistics/PacketCodec.h"

#include <deque>

namespace tessarine::viewer::social {

/// A stored packet's "st".
enum class PacketState { New = 0, Queued = 1, Sent = 3, Broken = 4 };

[[nodiscard]] inline PacketState stateOfPacket(const GData& packet) {
    return static_cast<PacketState>(packet.getInt("st"));
}

inline void setPacketState(GData& packet, PacketState state) {
    packet.setValueInt("st", static_cast<int>(state));
}

/// Packs records into bodies and posts them, one at a time, until the server has said "ok" to each.
class GroupBinaryPacketQueue final : private IGHTTPHandler {
public:
    static constexpr std::size_t kBodySize = 4096;
    static constexpr std::size_t kByteLimit = 60000;
    enum class State { Idle, Sending, AllSent, Failed };
    enum class Added { Yes, QueueFull, NeverFits };

    GroupBinaryPacketQueue(std::unique_ptr<IGHTTP> client, std::string url, StatisticsSender sender);

    /// The packet is marked as sent when the server accepts its record.
    [[nodiscard]] Added add(const GDataPtr& packet, std::string_view record);
    /// Does nothing unless the queue is idle.
    void send();

    [[nodiscard]] State state() const { return m_state; }
    /// The queue stays in `AllSent` and `Failed` until this is called.
    void becomeIdle() { m_state = State::Idle; }
    [[nodiscard]] bool isOverLimit() const { return m_queuedBytes > kByteLimit; }
    [[nodiscard]] bool lastSendFailed() const { return m_lastSendFailed; }

private:
    struct GroupBinaryPacket {
        std::string records;
        GDataGroup packets;
        /// It takes no more records, so a repeated post is the same as the first.
        bool finished = false;
    };

    void OnError() override;
    void OnComplete(IGHTTP& client) override;
    void finishLastBody();
    [[nodiscard]] std::size_t sizeOf(const GroupBinaryPacket& body) const { return m_headerSize + body.records.size(); }

    std::unique_ptr<IGHTTP> m_client;
    std::string m_url;
    StatisticsSender m_sender;
    std::size_t m_headerSize;
    std::deque<GroupBinaryPacket> m_bodies;
    /// Of the finished bodies.
    std::size_t m_queuedBytes = 0;
    State m_state = State::Idle;
    bool m_lastSendFailed = false;
};

} // namespace tessarine::viewer::social
