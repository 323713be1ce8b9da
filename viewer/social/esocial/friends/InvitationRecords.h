#pragma once

#include "viewer/base/GData.h"

#include <unordered_map>

namespace tessarine::viewer::social {

/// Whom the player has invited, when, and whether their joining was announced. It works on the player's options in
/// place, so it is made for one use.
class InvitationRecords {
public:
    /// `key` is the element of the player's options that holds them.
    InvitationRecords(GData& player, const std::string& key);

    /// False when that friend has a record already.
    bool add(const std::string& id, int network, std::int64_t now);
    /// The record of a friend whose joining has not been announced, or null.
    [[nodiscard]] GData* findUnannounced(const std::string& id) const;
    /// The Facebook friends who were invited less than `period` seconds ago.
    [[nodiscard]] std::vector<std::string> recentOnFacebook(std::int64_t now, std::int64_t period);

private:
    GData& m_stored;
    /// Null where the saved game has a gap.
    std::vector<GData*> m_records;
    std::unordered_multimap<std::string, GData*> m_byId;
};

} // namespace tessarine::viewer::social
