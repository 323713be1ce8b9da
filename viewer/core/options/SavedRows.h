#pragma once

#include <algorithm>
#include <vector>

namespace tessarine::viewer {

/// Where the rows of a list are that a saved game tells of by place. It names them, since an update of the game may
/// have moved them.
template <typename Name>
class SavedRows {
public:
    /// What happens to a row that is found nowhere. One that has got another name keeps its place if all that are found
    /// have kept theirs.
    enum class Unknown { KeepsPlace, IsGone };

    /// Nothing has moved.
    SavedRows() = default;
    /// `now` names the rows as they are; `former` as games may have saved them before they had these names.
    SavedRows(std::vector<Name> saved, std::vector<Name> now, const std::vector<Name>& former = {},
              Unknown unknown = Unknown::KeepsPlace)
        : m_saved(std::move(saved)), m_now(std::move(now)) {
        // Older games name none.
        if (m_saved.empty() || m_saved == m_now)
            return;
        m_places.assign(m_saved.size(), -1);
        std::vector<bool> isFound(m_now.size());
        const auto find = [&](std::size_t row, std::size_t place) {
            m_places[row] = static_cast<int>(place);
            isFound[place] = true;
        };
        for (const std::vector<Name>* names : {&std::as_const(m_now), &former}) {
            for (std::size_t row = 0; row < m_saved.size(); ++row) {
                for (std::size_t place = 0; place < names->size() && m_places[row] < 0; ++place) {
                    if (!isFound[place] && (*names)[place] == m_saved[row])
                        find(row, place);
                }
            }
        }
        for (std::size_t row = 0; row < m_saved.size(); ++row) {
            if (m_places[row] >= 0 && m_places[row] != static_cast<int>(row))
                return;
        }
        for (std::size_t row = 0; row < std::min(m_saved.size(), m_now.size()); ++row) {
            if (unknown == Unknown::KeepsPlace && m_places[row] < 0 && !isFound[row])
                find(row, row);
        }
    }

    /// Whether an update has changed the list.
    explicit operator bool() const { return !m_places.empty(); }
    [[nodiscard]] std::size_t size() const { return m_saved.size(); }
    /// -1 for a row that is gone.
    [[nodiscard]] int placeOf(int saved) const {
        if (!*this)
            return saved;
        return saved >= 0 && saved < std::ssize(m_places) ? m_places[static_cast<std::size_t>(saved)] : -1;
    }
    /// What the row of this name is called now.
    [[nodiscard]] Name nameOf(const Name& saved) const {
        const int place = placeOf(static_cast<int>(std::ranges::find(m_saved, saved) - m_saved.begin()));
        return *this && place >= 0 ? m_now[static_cast<std::size_t>(place)] : saved;
    }

private:
    std::vector<Name> m_saved;
    std::vector<Name> m_now;
    std::vector<int> m_places;
};

} // namespace tessarine::viewer
