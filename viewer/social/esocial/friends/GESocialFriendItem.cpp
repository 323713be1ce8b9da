/*
 * Fills one table row with a friend's name, picture, level and network icon, asking the social
 * layer's friend lists who stands at that row.
 */
#include "viewer/social/esocial/friends/GESocialFriendItem.h"

#include "viewer/social/common/Links.h"
#include "viewer/social/esocial/GESocial.h"

namespace tessarine::viewer::social {

void GESocialFriendItem::fill(int row) {
    const auto* social = getParamObject<GESocial>("esocial");
    if (!social)
        return;
    const GDataPtr found = social->friends().friendAt(table(), row);
    // Stands in for a missing friend, so the same calls below also fill a row without one, with
    // kNoId for the picture.
    const GData nobody;
    const GData& person = found ? *found : nobody;
    showName(*this, "name", found ? shortNameOf(person) : "Invalid Index");
    showImage(*this, "ico", person.getInt("picture", kNoId));
    showValue(*this, "cntLev", social->friends().levelForExp(person.getInt("score")));
    showValue(*this, "cntCol", 0);
    showValue(*this, "cntFr", 0);
    // The network's number, as set by the friend lists, is also the icon's frame.
    if (GObject* networkIcon = linked(*this, "snIco"))
        networkIcon->clip.setFrame(person.getInt("snflag"));
}

} // namespace tessarine::viewer::social
