/*
 * Fills one row of the received gifts with the gift's name and icon and its sender's picture, read
 * from the list in GESocial.
 */
#include "viewer/social/esocial/gifts/GGiftReceiveItem.h"

#include "viewer/social/common/Links.h"
#include "viewer/social/esocial/GESocial.h"

namespace tessarine::viewer::social {

void GGiftReceiveItem::fill(int row) {
    const auto* social = getParamObject<GESocial>("esocial");
    const PendingGift* found = social ? entryAt(social->receivedGifts(), row) : nullptr;
    // Without an entry for the row, its widgets are left as they are.
    if (!found)
        return;
    const PendingGift gift = *found;
    showTextRow(*this, "item_txt", gift.id);
    showImage(*this, "item_ico", iconOfRow(engine(), gift.id));
    showImage(*this, "friend", gift.senderPicture());
}

} // namespace tessarine::viewer::social
