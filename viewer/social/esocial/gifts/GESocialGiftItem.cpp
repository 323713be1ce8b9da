/*
 * Fills one row of the list of gifts to send with the gift's name, icon, number owned and price.
 */
#include "viewer/social/esocial/gifts/GESocialGiftItem.h"

#include "viewer/social/common/Links.h"
#include "viewer/social/esocial/GESocial.h"

namespace tessarine::viewer::social {

void GESocialGiftItem::fill(int row) {
    const auto* social = getParamObject<GESocial>("esocial");
    if (!social)
        return;
    const GGiftInfo* found = entryAt(social->giftsToSend(), row);
    // A row outside the list gets a count of -1, which hides the number below.
    const GGiftInfo gift = found ? *found : GGiftInfo{.count = -1};
    // price2 goes first: with price1 at 100 and price2 at 5 the row shows 5.
    const int price = gift.price2 > 0 ? gift.price2 : gift.price1;
    showTextRow(*this, "name", gift.id);
    showImage(*this, "ico", iconOfRow(engine(), gift.id));
    showValue(*this, "cnthave", gift.count);
    setVisible(*this, "cnthave", gift.count > 1);
    showValue(*this, "cntprice", price);
    setVisible(*this, "cntprice", price > 0);
}

} // namespace tessarine::viewer::social
