/*
 * Reads a shooter's pictures, sounds and effects from its parameters and picks the one for a given
 * bubble. The two generations name their pictures differently, so load() branches on the
 * generation, and each fills only some of the tables. Entries that are not filled stay copies of
 * m_none, so a lookup gives a clip without an image instead of failing. The tables are indexed
 * directly by colour, kind or bomb.
 */
#include "viewer/games/bubbles/scene/GBSRes.h"

#include "viewer/base/Log.h"
#include "viewer/games/bubbles/scene/ShooterSettings.h"
#include "viewer/games/common/Digits.h"

#include <bitset>

namespace tessarine::viewer::bubbles {
namespace {

// One more than the highest colour, because the colour itself is the index and entry 0 exists too.
constexpr std::size_t kDigitCount = kHighestColor + 1;
constexpr std::size_t kBombCount = static_cast<std::size_t>(EBomb::Rainbow) + 1;

/// Visits the first block of a group for each value of its one-character key.
template <typename Visit>
void forEachKeyed(const GData& params, const char* group, const char* key, const char* subject, Visit&& visit) {
    // Of two blocks with the same key the first is used, and the later one is only logged.
    std::bitset<kDigitCount> seen;
    for (const GDataPtr& block : params.findGroup(group)) {
        const int digit = charToDigit(block->getStr(key, " ").front());
        if (digit <= 0) {
            logMessage("\nGBSRes::Load() warning: %s -1 or 0 will be ignored", subject);
        } else if (seen[digit]) {
            logMessage("\nGBSRes::Load() warning: bubble resource for color %d is already found", digit);
        } else {
            seen.set(digit);
            visit(digit, *block);
        }
    }
}

bool isKnown(BSFunc kind) {
    // As an unsigned number a negative kind becomes huge, so this one comparison rejects both
    // ends.
    return static_cast<std::size_t>(kind) < kDigitCount;
}

} // namespace

// The tables are copied from m_none and from one another, so this relies on the order in which the
// header declares them: m_none first, m_colors before those made from it, and m_bombs before
// m_flyingBombs.
GBSRes::GBSRes(Generation generation, IGResImg& images)
    : dot(images), marker(images), m_generation(generation), m_none(images), m_colors(kDigitCount, m_none),
      m_jokers(m_colors), m_kinds(m_colors), m_groupPictures(m_colors), m_bombs(kBombCount, m_none),
      m_flyingBombs(m_bombs) {}

void GBSRes::load(const GData& params) {
    marker.setRes(params.getInt("aimres", kNoId));
    m_fitsCells = params.getBool("fit");
    loadBombs(params);
    // The exchange stands first so that the flag is set in either generation. A second
    // generation's later calls therefore refresh only the marker, the fit and the bombs, while the
    // first generation reads everything again.
    if (std::exchange(m_loaded, true) && m_generation == Generation::Second)
        return;
    if (m_generation == Generation::First)
        loadListedColors(params);
    else
        loadNumberedPictures(params);
    dot.setRes(params.getInt("curres", kNoId));
    loadGroups(params);
}

void GBSRes::loadBombs(const GData& params) {
    const bool first = m_generation == Generation::First;
    const auto load = [&](EBomb bomb, const std::string& key, const char* olderGroup) {
        // The first generation can fall back on the `res` of an older group: without "bomb1res",
        // the mine takes that of "hntbmb".
        const int older = first ? kNoId : blockOf(params, olderGroup).getInt("res", kNoId);
        m_bombs[static_cast<int>(bomb)].setRes(params.getInt(key, older));
        // Only the first generation has pictures for bombs in flight, under the same key with a 1
        // added, such as "bomb1res1".
        m_flyingBombs[static_cast<int>(bomb)].setRes(first ? params.getInt(key + '1', kNoId) : kNoId);
    };
    load(EBomb::Mine, "bomb1res", "hntbmb");
    load(EBomb::Color, "bomb2res", "hntbmbremcol");
    load(EBomb::Bullet, "bomb3res", "");
}

void GBSRes::loadListedColors(const GData& params) {
    // Since this can run again, colours that are no longer listed must lose their old pictures.
    std::ranges::fill(m_colors, m_none);
    forEachKeyed(params, "bres", "col", "bubble resource for color",
                 [this](int color, const GData& block) { m_colors[color].setRes(block.getInt("res", kNoId)); });
}

void GBSRes::loadNumberedPictures(const GData& params) {
    const auto load = [&](GClip& picture, const std::string& key) { picture.setRes(params.getInt(key, kNoId)); };
    // Colour 3 reads "res3" for its plain bubble and "rest3" for its joker.
    for (int color = 1; color <= ColorSet::kHighest; ++color) {
        load(m_colors[color], formatText("res%d", color));
        load(m_jokers[color], formatText("rest%d", color));
    }
    load(m_colors[kColorY], "resY");
    load(m_colors[kNailColor], "resZ");
    load(m_jokers[kColorY], "restY");
    // m_kinds has kDigitCount entries, which kKindCount must not exceed.
    for (int kind = 1; kind < kKindCount; ++kind)
        load(m_kinds[kind], formatText("resf%d", kind));
    load(m_bombs[static_cast<int>(EBomb::Rainbow)], "resrainbow");
}

void GBSRes::loadGroups(const GData& params) {
    std::ranges::fill(m_groupPictures, m_none);
    m_groups = {};
    forEachKeyed(params, "fres", "f", "resource group for func", [this](int kind, const GData& block) {
        m_groupPictures[kind].setRes(block.getInt("res", kNoId));
        m_groups[kind] = {block.getInt("snd", kNoId), block.getInt("ef", kNoId)};
    });
}

void GBSRes::list(const GData& params, ResourceLists& lists) {
    const auto addFrom = [&](const GData& element) {
        for (const auto& [key, value] : element.attrs()) {
            // Goes by the form of the key, so a new picture key has to fit one of these patterns
            // to be listed: "resf2" does by its start, "aimres" by its end and "bomb2res1" by its
            // last four characters.
            if (key.starts_with("res") || key.ends_with("res") || key.ends_with("res1") || key == "cl" ||
                key.starts_with("clp"))
                lists.addImage(element, key);
        }
    };
    addFrom(params);
    for (const GDataPtr& block : params.children()) {
        // Only direct children are searched, and those tagged "obj" are passed over.
        if (block->tag() != "obj")
            addFrom(*block);
    }
}

void GBSRes::advance() {
    marker.timer(kStepMs);
    for (auto* pictures :
         {m_generation == Generation::First ? &m_colors : &m_groupPictures, &m_bombs, &m_flyingBombs}) {
        for (GClip& picture : *pictures)
            picture.timer(kStepMs);
    }
}

// A bomb goes before the kind, and the kind before the colour. A joker shows its colour only in
// the second generation; in the first it is treated like the other special kinds.
const GClip& GBSRes::pictureOf(const GBSBubble& bubble) const {
    if (bubble.bomb != EBomb::None)
        return m_bombs[static_cast<int>(bubble.bomb)];
    if (bubble.kind == BSFunc::Plain)
        return m_colors[bubble.color];
    if (bubble.kind == BSFunc::Joker && m_generation == Generation::Second)
        return m_jokers[bubble.color];
    if (!isKnown(bubble.kind))
        return m_none;
    const GClip& own = m_kinds[static_cast<int>(bubble.kind)];
    // A picture of the kind's own, from a "resf" key, wins over that of its "fres" group.
    return own.hasImage() ? own : m_groupPictures[static_cast<int>(bubble.kind)];
}

ColorSet GBSRes::drawnColors(bool withJokers) const {
    ColorSet colors;
    for (int color = 1; color <= ColorSet::kHighest; ++color) {
        if (m_colors[color].hasImage() && (!withJokers || m_jokers[color].hasImage()))
            colors.add(color);
    }
    return colors;
}

const GClip& GBSRes::flyingPicture(const GBSBubble& bubble) const {
    // An entry that loadBombs() gives no picture, such as that of a bubble without a bomb, leads
    // back to the ordinary picture.
    const GClip& flying = m_flyingBombs[static_cast<int>(bubble.bomb)];
    return flying.hasImage() ? flying : pictureOf(bubble);
}

float GBSRes::fitTo(float diameter) const {
    if (!m_fitsCells)
        return 1;
    // The first colour with an image sets one scale for all, by its longer side, so the pictures
    // keep their sizes relative to each other. For a diameter of 32 and a picture of 40 by 36 that
    // is 0.8. Without an image, or with one of size 0, the scale stays 1.
    const auto color = std::ranges::find_if(m_colors, &GClip::hasImage);
    const float size = color == m_colors.end() ? 0 : std::max(color->w(), color->h());
    return size > 0 ? diameter / size : 1;
}

GBSRes::BSFuncResGroup GBSRes::groupOf(BSFunc kind) const {
    // An unknown kind gets a group whose ids are both kNoId.
    return isKnown(kind) ? m_groups[static_cast<int>(kind)] : BSFuncResGroup{};
}

} // namespace tessarine::viewer::bubbles
