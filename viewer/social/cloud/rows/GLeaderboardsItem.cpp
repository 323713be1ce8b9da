/*
 * Fills a row from the leaderboard entry at its index, and leaves the row as it is when there is
 * no cloud or no such entry.
 */
#include "viewer/social/cloud/rows/GLeaderboardsItem.h"

#include "viewer/social/cloud/GCloud.h"
#include "viewer/social/common/Links.h"
#include "viewer/widgets/table/GTable.h"

namespace tessarine::viewer::social {

void GLeaderboardsItem::fill(int row) {
    const GCloud* cloud = GCloud::instance(engine());
    const LeaderboardRow* found = cloud ? entryAt(cloud->leaderboards().rows(), row) : nullptr;
    if (!found)
        return;
    // A counter's groups may run a script that fills the leaderboard anew.
    const LeaderboardRow shown = *found;
    showValue(*this, "place", shown.place);
    showName(*this, "name", shown.name);
    // A negative score marks a friend to invite: -1 is shown as 0, with the button visible.
    showValue(*this, "score", std::max(shown.score, 0));
    setVisible(*this, "invite", shown.score < 0);
    showImage(*this, "ico", shown.picture());
    // The link may lead to the table that holds this row, which is left alone.
    if (auto* wishes = linked<GTable>(*this, "tblW"); wishes != table())
        showIcons(wishes, shown.wishList);
}

} // namespace tessarine::viewer::social
