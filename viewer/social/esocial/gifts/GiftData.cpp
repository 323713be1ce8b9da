/*
 * Reads and writes the comma-separated text that carries gifts inside a request. GiftSender uses
 * format() for what it posts, and GiftInbox uses parse() on what arrives.
 */
#include "viewer/social/esocial/gifts/GiftData.h"

#include "viewer/base/Text.h"

namespace tessarine::viewer::social {
namespace {

constexpr int kGifts = 1;
constexpr int kGiftsWithSender = 3;

} // namespace

GiftData GiftData::parse(std::string_view data) {
    const std::vector<std::string_view> fields = strTok(data, ",");
    GiftData parsed;
    if (fields.empty())
        return parsed;
    parsed.kind = toInt(fields.front());
    // Another kind keeps its number but has no items, which makes GiftInbox queue the request for
    // deletion.
    if (parsed.kind != kGifts && parsed.kind != kGiftsWithSender)
        return parsed;
    std::size_t next = 1;
    // "3,77,5,6" gives sender 77 with items 5 and 6, while "1,5,6" gives the same items and no
    // sender.
    if (parsed.kind == kGiftsWithSender && next < fields.size())
        parsed.senderId = fields[next++];
    for (; next < fields.size(); ++next)
        parsed.items.push_back(toInt(fields[next]));
    return parsed;
}

std::string GiftData::format(const std::string& senderId, int item) {
    // A reader skips an empty field, and would take the item for the sender.
    return formatText("%d,%s,%d", kGiftsWithSender, senderId.empty() ? "id" : senderId.c_str(), item);
}

} // namespace tessarine::viewer::social
