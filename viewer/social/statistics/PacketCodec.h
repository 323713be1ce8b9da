#pragma once

#include "viewer/base/GData.h"

// The statistics' wire format. Numbers are little-endian, and a text ends with a zero byte.

namespace tessarine::viewer::social {

/// A stored packet's "tp".
enum class PacketType { Device, SessionStart, SessionClose, Splitter, Event };

/// Who sends, as each body's header tells it. An empty text is sent as "NOTSPECIFIED".
struct StatisticsSender {
    std::string appId;
    int appVersion = 0;
    std::string deviceId;
};

/// The record of a stored packet; some values come from the store's root. Empty for an unknown type.
[[nodiscard]] std::string encodePacket(const GData& packet, const GData& store);
/// One POST: the header with its checksum, then `count` records.
[[nodiscard]] std::string encodeBody(const StatisticsSender& sender, std::string_view records, std::size_t count);

} // namespace tessarine::viewer::social
