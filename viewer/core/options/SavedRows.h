#pragma once

#include <algorithm>
#include <vector>

namespace tessarine::viewer {

/// Where the rows of a list are that a saved game tells of by place. It names them, since an update of the game may
/// have moved them.
template <typename Name>
class SavedRows {
public:
    using Names = std::vector<Name>;

    /// Nothing has moved.
    SavedRows() = default;
    /// Both as they were saved and as they are, rows may be known by several names, the surest first. With
    /// `keepsPlaces`, one that is found nowhere has got another name if all that are found have kept their places.
    SavedRows(const std::vector<Names>& saved, const std::vector<Names>& now, bool keepsPlaces = true)
        : m_saved(saved[0]), m_now(now[0]) {
        // Older games name none.
        if (m_saved.empty() || m_saved == m_now)
            return;
        m_places.assign(m_saved.size(), -1);
        std::vector<bool> isFound(m_now.size());
        const auto find = [&](std::size_t row, std::size_t place) {
            if (m_places[row] >= 0 || isFound[place])
                return;
            m_places[row] = static_cast<int>(place);
            isFound[place] = true;
            keepsPlaces = keepsPlaces && row == place;
        };
        for (std::size_t kind = 0; kind < now.size(); ++kind) {
            for (std::size_t row = 0; row < m_saved.size(); ++row) {
                for (std::size_t place = 0; place < m_now.size(); ++place) {
                    if (saved[kind][row] == now[kind][place])
                        find(row, place);
                }
            }
        }
        for (std::size_t row = 0; keepsPlaces && row < std::min(m_saved.size(), m_now.size()); ++row)
            find(row, row);
    }

    /// Whether an update has changed the list.
    explicit operator bool() const { return !m_places.empty(); }
    [[nodiscard]] std::size_t size() const { return m_saved.size(); }
    /// -1 for a row that is gone.
    [[nodiscard]] int placeOf(int saved) const {
        const bool isListed = saved >= 0 && saved < std::ssize(m_places);
        return isListed ? m_places[static_cast<std::size_t>(saved)] : (*this ? -1 : saved);
    }
    /// What the row of this name is called now.
    [[nodiscard]] Name nameOf(const Name& saved) const {
        const int place = *this ? placeOf(static_cast<int>(std::ranges::find(m_saved, saved) - m_saved.begin())) : -1;
        return place >= 0 ? m_now[static_cast<std::size_t>(place)] : saved;
    }

private:
    Names m_saved;
    Names m_now;
    std::vector<int> m_places;
};

} // namespace tessarine::viewer
