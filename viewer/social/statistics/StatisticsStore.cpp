#include "viewer/social/statistics/StatisticsStore.h"

#include "common/files/Paths.h"
#include "viewer/base/FileExists.h"
#include "viewer/base/Log.h"
#include "viewer/base/SaveFile.h"

namespace tessarine::viewer::social {

StatisticsStore::StatisticsStore(std::filesystem::path file) : m_file(std::move(file)) {
    if (fileExists(m_file) && !m_root.load(m_file))
        logError("GStatistics cannot read %s and starts afresh", pathToUtf8(m_file).c_str());
    for (const GDataPtr& packet : packets().children()) {
        if (stateOfPacket(*packet) == PacketState::Queued)
            setPacketState(*packet, PacketState::New);
    }
    purge();
}

GData& StatisticsStore::addPacket(PacketType type, std::string_view typeName) {
    // The format has four bytes for it, so it wraps.
    const auto id = static_cast<std::int32_t>(static_cast<std::uint32_t>(m_root.getInt("lastPacketID")) + 1);
    m_root.setValueInt("lastPacketID", id);
    GData& packet = packets().addChild("pt");
    packet.setValueInt("id", id);
    setPacketState(packet, PacketState::New);
    packet.setAttr("tpN", typeName);
    packet.setValueInt("tp", static_cast<int>(type));
    return packet;
}

GDataPtr StatisticsStore::firstNewPacket() {
    for (const GDataGroup& all = packets().children(); m_firstNew < all.size(); ++m_firstNew) {
        if (stateOfPacket(*all[m_firstNew]) == PacketState::New)
            return all[m_firstNew];
    }
    return nullptr;
}

bool StatisticsStore::addSplitter(const std::string& name, const std::string& installId) {
    GData& splitters = m_root.addChild("splitters", true);
    if (std::ranges::any_of(splitters.children(), [&](const GDataPtr& each) { return each->getStr("name") == name; }))
        return false;
    GData& splitter = splitters.addChild("sp");
    splitter.setAttr("name", name);
    splitter.setAttr("insUpID", installId);
    return true;
}

void StatisticsStore::purge() {
    GData& node = packets();
    const GDataGroup all = node.findGroup("pt");
    node.clearChildren();
    m_firstNew = 0;
    for (const GDataPtr& packet : all) {
        if (const PacketState state = stateOfPacket(*packet); state == PacketState::New || state == PacketState::Queued)
            node.appendChild(packet);
    }
}

// Statistics are not worth a frame that waits for the disk.
void StatisticsStore::save() const {
    if (const Status written = writeSave(m_file, m_root.toXml(), Durability::Derived); !written)
        logError("%s", written.reason().c_str());
}

} // namespace tessarine::viewer::social
