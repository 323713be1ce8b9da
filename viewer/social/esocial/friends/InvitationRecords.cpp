/*
 * Reads and extends a numbered series of elements, "invite0", "invite1" and so on, whose length is
 * saved as "max_invite". Pointers to them are held by number and by id, so changes go straight
 * into the player's options.
 */
#include "viewer/social/esocial/friends/InvitationRecords.h"

#include <algorithm>

namespace tessarine::viewer::social {
namespace {

std::string tagOfRecord(std::size_t number) {
    return "invite" + std::to_string(number);
}

} // namespace

InvitationRecords::InvitationRecords(GData& player, const std::string& key) : m_stored(player.addChild(key, true)) {
    // A saved count is limited by the elements present: 1000 with 3 children reads as 3, and a
    // negative one as 0.
    const auto count = std::clamp<std::int64_t>(m_stored.getInt("max_invite"), 0, std::ssize(m_stored.children()));
    while (std::ssize(m_records) < count) {
        // A gap is stored as null, which keeps positions equal to tag numbers and lets the loop
        // end.
        if (GData* record = m_records.emplace_back(m_stored.findChild(tagOfRecord(m_records.size()))))
            m_byId.emplace(record->getStr("id"), record);
    }
}

bool InvitationRecords::add(const std::string& id, int network, std::int64_t now) {
    if (m_byId.contains(id))
        return false;
    GData& record = m_stored.addChild(tagOfRecord(m_records.size()), true);
    // An element of this name may remain from beyond the saved count; its old "done" mark must not
    // carry over.
    record.clearAttrs();
    record.setAttr("id", id);
    record.setValueInt("sn", network);
    record.setValueInt64("tm", now);
    m_records.push_back(&record);
    m_byId.emplace(id, &record);
    m_stored.setValueInt64("max_invite", std::ssize(m_records));
    return true;
}

GData* InvitationRecords::findUnannounced(const std::string& id) const {
    const auto [first, last] = m_byId.equal_range(id);
    const auto found = std::find_if(first, last, [](const auto& each) { return each.second->getInt("done") != 1; });
    return found != last ? found->second : nullptr;
}

// With `now` 100000 and `period` 86400, "tm" must exceed 13600. An id such as "123?to=5" is cut to
// "123" and saved that way; ids shorter than two characters are not returned.
std::vector<std::string> InvitationRecords::recentOnFacebook(std::int64_t now, std::int64_t period) {
    std::vector<std::string> ids;
    for (GData* record : m_records) {
        if (!record || record->getInt("sn") != 0 || record->getInt64("tm") <= now - period)
            continue;
        // Older games stored the rest of the dialog's address with the id.
        std::string id = record->getStr("id");
        id = id.substr(0, id.find("?to"));
        record->setAttr("id", id);
        if (id.size() > 1)
            ids.push_back(std::move(id));
    }
    return ids;
}

} // namespace tessarine::viewer::social
