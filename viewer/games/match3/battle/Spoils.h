#pragma once

#include <array>
#include <vector>

namespace tessarine::viewer {
class GData;
}

namespace tessarine::viewer::match3 {

/// What a removal is worth in a battle, by the number of its tokens.
class Spoils {
public:
    enum class Use { None, Shields, Healing, Damage, Dodge, Coins };
    struct Gain {
        Use use = Use::None;
        int points = 0;
        /// What it does to the enemy.
        int damage = 0;
    };

    Spoils() = default;
    explicit Spoils(const GData& params);

    [[nodiscard]] Gain of(int number, int count) const;

private:
    struct Kind {
        int number;
        Use use;
        /// For each token, by the size of the group from three on.
        std::vector<int> points;
    };

    std::vector<Kind> m_kinds;
    std::vector<int> m_usualPoints;
    std::vector<int> m_coinDamage;
};

} // namespace tessarine::viewer::match3
