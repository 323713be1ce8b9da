/*
 * Fills a table with one row for each player of this device and shows the current player's place,
 * name and value in texts of their own. The entries are gathered first, then sorted if that is
 * wanted, and numbered last.
 */
#include "viewer/social/local/GLocalTopList.h"

#include "viewer/core/options/GOptions.h"
#include "viewer/social/common/Links.h"

namespace tessarine::viewer::social {
namespace {

struct GLocalTopItem {
    int player;
    std::string name;
    std::string valueText;
    std::int64_t value;
};

} // namespace

void GLocalTopList::start() {
    GTableList::start();
    const GOptions* options = engine().options();
    if (!options)
        return;
    std::vector<GLocalTopItem> entries;
    for (const int player : options->players()) {
        const std::string text = options->getPlayerStrOf(getParamStr("key"), player, "0");
        entries.push_back({player, options->playerName(player), text, strToInt64(text)});
    }
    // Places follow the order of the list, so sorting has to come before the numbering. With the
    // values 50 and 70, the 70 gets row 0 and place 1; unsorted, a 50 that comes first keeps place
    // 1.
    if (getParamBool("sort"))
        sortHighestAndLatestFirst(entries, &GLocalTopItem::value);

    for (int row = 0; const GLocalTopItem& entry : entries) {
        const std::string place = std::to_string(row + 1);
        if (entry.player == options->currentPlayer()) {
            showText(*this, "player_place", place);
            showName(*this, "player_name", entry.name);
            showText(*this, "player_score", entry.valueText);
        }
        for (int column = 0; const std::string& text : {place, entry.name, entry.valueText}) {
            if (m_table)
                m_table->setTextCell(row, column++, text, kNoId, Marks::None);
        }
        ++row;
    }
}

} // namespace tessarine::viewer::social
