#pragma once

#include "viewer/core/GObject.h"

#include <map>
#include <set>

namespace tessarine::viewer {

class GMachine;

/// Whether a change brings somebody what he keeps for longer than a visit.
[[nodiscard]] bool isGift(const GObject& object, const GData& change);
/// The same, but for what is only noted in the options, such as that he has seen a lesson: that is no price.
[[nodiscard]] bool isPayment(const GObject& object, const GData& change);
/// Whether an element of an object pays or wins something, perhaps later.
[[nodiscard]] bool pays(const GObject& object, const GData& element);

/// Who has paid or won something since the player's last click, or was set off by one of these. What they change was
/// paid for.
class Payments {
public:
    [[nodiscard]] bool has(const GObject& object) const { return m_purses.contains(object.id()); }
    /// Not the player, but time alone has led to what an object does, such as the end of a round.
    [[nodiscard]] bool isByTime(const GObject& object) const { return m_byTime.contains(object.id()); }
    /// Not only will do so.
    [[nodiscard]] bool hasPaid(const GObject& object) const {
        const auto purse = m_purses.find(object.id());
        return purse != m_purses.end() && !purse->second.empty();
    }
    /// An object does something by itself or by a click.
    void begin(const GObject& object, bool isByTime = false);
    void note(const GObject& object, const GData& change);
    /// Somebody has set off a machine.
    void handOn(const GObject& sender, const GMachine& machine);
    /// What an empty purse has led to may be otherwise by the next visit.
    void noteAnswer(const GMachine& machine, const GData& question);
    void clear() { m_purses.clear(), m_byTime.clear(); }

private:
    /// What they have paid with, by their ids.
    std::map<int, std::string> m_purses;
    std::set<int> m_byTime;
};

} // namespace tessarine::viewer
