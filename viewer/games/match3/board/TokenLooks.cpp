/*
 * Maps token numbers to looks read from the parameters and keeps three clips for each token. read
 * fills the complete list, reorder picks from it the looks in use, and advance chooses and runs
 * the clips that clipsOf hands out. The clips are indexed by the token's serial and not by its
 * cell, so an animation stays with its token when that moves.
 */
#include "viewer/games/match3/board/TokenLooks.h"

namespace tessarine::viewer::match3 {
namespace {

constexpr std::array<std::string_view, TokenLook::kBombTypes> kOverlayKeys{"bomb1", "bomb2", "bombhor", "bombver"};
constexpr std::array<std::string_view, TokenLook::kBombTypes> kUnderlayKeys{"bomb1_", "bomb2_", "bombhor_", "bombver_"};

TokenLook readLook(const GData& element) {
    const auto id = [&](std::string_view key) { return element.getInt(key, kNoId); };
    TokenLook look{.image = id("norm"),
                   .removal = id("effect"),
                   .burst = id("b1effect"),
                   .crossCentre = id("b2center"),
                   .lineEnd = id("b2edge"),
                   .lineMiddle = id("b2obj")};
    std::ranges::transform(kOverlayKeys, look.overlays.begin(), id);
    std::ranges::transform(kUnderlayKeys, look.underlays.begin(), id);
    return look;
}

void show(GClip& clip, int image, float dt) {
    // A changed image is set without being advanced in the same call; its time counts from the
    // next one.
    if (clip.res() != image)
        clip.setRes(image);
    else if (clip.hasImage())
        clip.timer(dt);
}

} // namespace

void TokenLooks::read(const GData& params) {
    m_all.clear();
    // A style without an image for each number leaves both lists empty, so no number has a look
    // and advance keeps no clips.
    for (const GDataPtr& element : m_style.imagePerNumber ? params.findGroup("tokens") : GDataGroup())
        m_all.push_back(readLook(*element));
    m_active = m_all;
}

void TokenLooks::addImages(const GData& params, ResourceLists& lists) {
    for (const GDataPtr& element : params.findGroup("tokens")) {
        lists.addImage(*element, "norm");
        for (std::size_t type = 0; type < TokenLook::kBombTypes; ++type) {
            lists.addImage(*element, kOverlayKeys[type]);
            lists.addImage(*element, kUnderlayKeys[type]);
        }
    }
}

void TokenLooks::reorder(const std::vector<int>& positions) {
    // Picks from the complete list, so it can be repeated without losing looks. A position outside
    // the list is skipped and later numbers move up: of three looks, {2, 9, 0} gives look 2 to
    // number 0 and look 0 to number 1.
    m_active.clear();
    for (const int position : positions) {
        if (position >= 0 && position < std::ssize(m_all))
            m_active.push_back(m_all[position]);
    }
}

const TokenLook* TokenLooks::of(int number) const {
    return number >= 0 && number < std::ssize(m_active) ? &m_active[number] : nullptr;
}

void TokenLooks::advance(const Grid& grid, float dt) {
    // One entry for each cell, which requires the serials to stay below the number of cells.
    // Entries that already exist keep their running clips.
    m_clips.resize(m_active.empty() ? 0 : grid.size(), {m_blank, m_blank, m_blank});
    if (m_clips.empty())
        return;
    for (const Cell& cell : grid) {
        const Token& token = cell.token;
        const TokenLook* look = of(token.number);
        const bool isBomb = m_style.jewels && look && token.type > 0 && token.type <= std::ssize(look->overlays);
        Clips& clips = m_clips[token.serial];
        show(clips.image, look ? look->image : kNoId, dt);
        // Types count from 1 but the arrays from 0, so type 3 takes overlays[2], read from
        // "bombhor".
        const int overlay = isBomb ? look->overlays[token.type - 1] : kNoId;
        const int underlay = isBomb ? look->underlays[token.type - 1] : kNoId;
        // A bomb without a picture of its own is a lighter token, and not one like any other.
        show(clips.overlay, isBomb && overlay < 0 && underlay < 0 ? look->image : overlay, dt);
        show(clips.underlay, underlay, dt);
        if (m_style.showsChain && !token.selected)
            clips.image.restart();
    }
}

const TokenLooks::Clips* TokenLooks::clipsOf(const Token& token) const {
    // The list is empty until the first advance, hence the test of the serial.
    return token.serial < std::ssize(m_clips) && m_clips[token.serial].image.hasImage() ? &m_clips[token.serial]
                                                                                        : nullptr;
}

} // namespace tessarine::viewer::match3
