/*
 * Shows one poll answer in a table row: its text, picture, votes and place, and an arrow for how
 * the place has changed. The row's own table decides which poll is read, and without a cloud or an
 * answer at that index nothing is touched.
 */
#include "viewer/social/cloud/rows/GPollItem.h"

#include "viewer/social/cloud/GCloud.h"
#include "viewer/social/common/Links.h"
#include "viewer/widgets/table/GTable.h"

namespace tessarine::viewer::social {
namespace {

/// The frames of "arrowres".
enum ArrowFrame { MovedUp = 0, MovedDown = 1 };

} // namespace

void GPollItem::getResources(ResourceLists& lists) {
    RowTemplate::getResources(lists);
    addImageParams(lists, {"arrowres"});
}

void GPollItem::fill(int row) {
    const GCloud* cloud = GCloud::instance(engine());
    if (!cloud)
        return;
    const bool previous = table() && table()->id() == cloud->getParamInt("polltable2", kNoId);
    const PollAnswer* found =
        entryAt(cloud->polls().answers(previous ? Polls::Which::Previous : Polls::Which::Current), row);
    if (!found)
        return;
    const PollAnswer answer = *found;
    showText(*this, "text", answer.text);
    showImage(*this, "ico", CloudPictures::pictureOf(*answer.element));
    showValue(*this, "votes", answer.net());
    showValue(*this, "votes_yes", answer.yes);
    showValue(*this, "votes_no", answer.no);
    // Positions count from 0, the places shown from 1.
    showValue(*this, "place", answer.position + 1);
    if (GObject* arrow = linked(*this, "arrow")) {
        if (params().has("arrowres"))
            arrow->clip.setRes(getParamInt("arrowres"));
        arrow->visible = answer.storedPosition >= 0 && answer.storedPosition != answer.position;
        // A smaller position is a better place: from 2 to 0 gives MovedUp, from 0 to 2 MovedDown.
        // Without a stored position, or with an equal one, the arrow is hidden.
        arrow->clip.setFrame(answer.storedPosition < answer.position ? MovedDown : MovedUp);
    }
}

} // namespace tessarine::viewer::social
