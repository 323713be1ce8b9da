#pragma once

#include "viewer/social/statistics/GroupBinaryPacketQueue.h"

namespace tessarine::viewer::social {

/// "tvmstat.db": the packets that the server has not accepted yet, the split names and the counters.
class StatisticsStore {
public:
    /// A file that is missing or broken gives an empty store. What was queued in the last run is new again.
    explicit StatisticsStore(std::filesystem::path file);

    [[nodiscard]] GData& root() { return m_root; }
    GData& addPacket(PacketType type, std::string_view typeName);
    /// The oldest packet that is still new, or null.
    [[nodiscard]] GDataPtr firstNewPacket();
    /// False when the name is there already.
    bool addSplitter(const std::string& name, const std::string& installId);
    /// Removes the packets that are sent or broken.
    void purge();
    void save() const;

private:
    [[nodiscard]] GData& packets() { return m_root.addChild("packets", true); }

    std::filesystem::path m_file;
    GData m_root{"stat"};
    /// No packet before this one is new.
    std::size_t m_firstNew = 0;
};

} // namespace tessarine::viewer::social
