#include "viewer/social/statistics/PacketCodec.h"

#include <numeric>

namespace tessarine::viewer::social {
namespace {

constexpr int kFormatNumber = 7;

/// Appends values, or the attributes of an element, in the widths of the format.
class FieldWriter {
public:
    template <typename Width>
    FieldWriter& number(std::uint64_t value) {
        for (std::size_t i = 0; i < sizeof(Width); ++i)
            bytes += static_cast<char>(value >> (8 * i));
        return *this;
    }
    FieldWriter& text(const std::string& value) {
        bytes.append(value.c_str()).push_back('\0');
        return *this;
    }

    FieldWriter& from(const GData& element) {
        m_element = &element;
        return *this;
    }
    FieldWriter& u8(std::string_view key) { return number<std::uint64_t>(m_element->getUInt64(key)); }
    FieldWriter& s8(std::string_view key) { return signedField<std::int64_t>(key); }
    FieldWriter& s4(std::string_view key) { return signedField<std::int32_t>(key); }
    FieldWriter& byte(std::string_view key) { return signedField<std::int8_t>(key); }
    FieldWriter& str(std::string_view key) { return text(m_element->getStr(key)); }
    FieldWriter& ids() { return u8("insUpID").u8("sesID").s4("id"); }
    FieldWriter& times() { return u8("dtimeUTC").u8("dtimeLocal"); }

    std::string bytes;

private:
    template <typename Width>
    FieldWriter& signedField(std::string_view key) {
        return number<Width>(static_cast<std::uint64_t>(m_element->getInt64(key)));
    }

    const GData* m_element = nullptr;
};

void writeDevice(FieldWriter& record, const GData& packet, const GData& store) {
    record.u8("insUpID").from(store).u8("trackID");
    record.from(packet).s4("id").byte("flInstUpd").times().byte("jailBroken").s4("appVersion");
    record.from(store).str("devOS").from(packet).str("devOSVer");
    record.from(store).str("devPlatform").from(packet).str("devLocale").from(store).str("devStore");
}

void writeEvent(FieldWriter& record, const GData& packet) {
    const GDataGroup parameters = packet.findGroup("pr");
    record.ids().str("name").times().s4("longTimeApp").number<std::int32_t>(parameters.size());
    for (const GDataPtr& parameter : parameters)
        record.from(*parameter).str("name").s8("value");
}

} // namespace

std::string encodePacket(const GData& packet, const GData& store) {
    FieldWriter record;
    record.from(packet).byte("tp").number<std::uint16_t>(0);
    switch (static_cast<PacketType>(packet.getInt("tp"))) {
    case PacketType::Device:
        writeDevice(record, packet, store);
        break;
    case PacketType::SessionStart:
        record.ids().times();
        break;
    case PacketType::SessionClose:
        record.ids().times().s4("longTime");
        break;
    case PacketType::Splitter:
        record.from(store).u8("trackID").from(packet).s4("id").str("name");
        break;
    case PacketType::Event:
        writeEvent(record, packet);
        break;
    default:
        return {};
    }
    return std::move(record.bytes);
}

std::string encodeBody(const StatisticsSender& sender, std::string_view records, std::size_t count) {
    const auto specified = [](const std::string& text) { return text.empty() ? "NOTSPECIFIED" : text; };
    FieldWriter body;
    body.number<std::uint16_t>(kFormatNumber).text(specified(sender.appId));
    body.number<std::int32_t>(static_cast<std::uint64_t>(sender.appVersion)).text(specified(sender.deviceId));
    body.number<std::uint16_t>(count).bytes += records;
    const std::uint32_t checksum = std::accumulate(body.bytes.begin(), body.bytes.end(), std::uint32_t{0},
                                                   [](std::uint32_t sum, unsigned char byte) { return sum + byte; });
    return FieldWriter().number<std::uint32_t>(checksum).bytes + body.bytes;
}

} // namespace tessarine::viewer::social
