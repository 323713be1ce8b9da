/*
 * Fills one row of the achievements table from the list that GGameCenter::fillLocalAchievements
 * has built: the row number picks an entry, whose text id leads to the name, description and icon.
 * The entry's percentage also decides whether rowAlpha dims the row, so fill has to come first.
 */
#include "viewer/social/gamecenter/GAchievementItem.h"

#include "viewer/social/common/Links.h"
#include "viewer/social/gamecenter/GGameCenter.h"

namespace tessarine::viewer::social {

void GAchievementItem::getResources(ResourceLists& lists) {
    RowTemplate::getResources(lists);
    if (const GGameCenter* gameCenter = GGameCenter::instance(engine())) {
        // Icons are asked for from every "ach" element, as the list of rows may not have been made
        // yet.
        for (const GDataPtr& entry : gameCenter->params().findGroup("ach"))
            addIconOfRow(lists, engine(), entry->getInt("achText", kNoId));
    }
}

void GAchievementItem::fill(int row) {
    const GGameCenter* gameCenter = GGameCenter::instance(engine());
    const auto* found = gameCenter ? entryAt(gameCenter->localAchievements(), row) : nullptr;
    if (!found)
        return;
    const auto [textId, percent] = *found;
    m_earned = percent >= IGameCenter::kComplete;
    showTextRow(*this, "name", textId);
    showTextRow(*this, "desc", textId, kDescriptionPart);
    showImage(*this, "ico", iconOfRow(engine(), textId));
}

float GAchievementItem::rowAlpha() const {
    constexpr float kUnearnedAlpha = 0.6F;
    // An unearned row at alpha 0.5 is drawn at 0.3.
    return alpha() * (m_earned ? 1 : kUnearnedAlpha);
}

} // namespace tessarine::viewer::social
