#pragma once

#include "viewer/core/GObject.h"
#include "viewer/games/match3/board/Style.h"
#include "viewer/games/match3/rules/Grid.h"

namespace tessarine::viewer::match3 {

/// One element of the group "tokens": the images and effects of one number.
struct TokenLook {
    static constexpr std::size_t kBombTypes = 4;

    int image = kNoId;
    /// By the type of bomb, from 1.
    std::array<int, kBombTypes> overlays{};
    std::array<int, kBombTypes> underlays{};
    int removal = kNoId;
    int burst = kNoId;
    int crossCentre = kNoId;
    int lineEnd = kNoId;
    int lineMiddle = kNoId;
};

/// The looks that a designer gave to the numbers, and the running animations of the tokens that wear them.
class TokenLooks {
public:
    struct Clips {
        GClip image;
        GClip overlay;
        GClip underlay;
    };

    TokenLooks(IGResImg& images, const Style& style) : m_blank(images), m_style(style) {}

    void read(const GData& params);
    static void addImages(const GData& params, ResourceLists& lists);
    /// Gives each number in turn the look at that position of the designer's list.
    void reorder(const std::vector<int>& positions);
    /// Null for a number without one.
    [[nodiscard]] const TokenLook* of(int number) const;

    void advance(const Grid& grid, float dt);
    /// Null for a token without an image of its own.
    [[nodiscard]] const Clips* clipsOf(const Token& token) const;

private:
    GClip m_blank;
    const Style& m_style;
    std::vector<TokenLook> m_all;
    std::vector<TokenLook> m_active;
    /// By the serial of the token.
    std::vector<Clips> m_clips;
};

} // namespace tessarine::viewer::match3
