/*
 * Keeps each level's leaderboard as a subtree of the cloud object's parameters and derives the
 * visible rows from it. A request for a level first shows what is stored and goes to the backend
 * only when that does not suffice; the answer then replaces the subtree, is padded with invitable
 * friends and is shown. Noted scores wait in a queue, and one that is sent is also written into
 * the tree, so the table can show it before the backend has answered. The table is refilled from
 * the tree by rebuilding m_rows, so a change that must last belongs in the tree.
 */
#include "viewer/social/cloud/Leaderboards.h"

#include "viewer/base/Log.h"
#include "viewer/social/cloud/IFriendSource.h"
#include "viewer/social/common/DebugFiles.h"
#include "viewer/social/common/Links.h"
#include "viewer/widgets/table/GTable.h"

namespace tessarine::viewer::social {
namespace {

using Queue = CloudPictures::Queue;

constexpr int kDefaultRowLimit = 10;
constexpr const char* kDebugFile = "GCloud.xml";
/// On a level it is the latest score, on a row the best of its player.
constexpr const char* kSubmittedScore = "my_score";
/// On a level, the "objectId" of who has asked for its rows.
constexpr const char* kAsker = "asker";

CloudStep skipped(const char* operation, const std::string& reason) {
    logMessage("\n\n\n GCloud::%s() - %s\n\n\n", operation, reason.c_str());
    return std::nullopt;
}

/// All but the tag.
void copyContent(const GData& source, GData& target) {
    // Adds to what the target already holds. The children are copied, so that neither tree changes
    // with the other.
    for (const GData::Attribute& attribute : source.attrs())
        target.setAttr(attribute.name, attribute.value);
    for (const GDataPtr& child : source.children())
        target.appendChild(child->copy());
}

// Keeps the stored element itself, so that a picture which arrives later is found through the row
// without reading the tree again.
LeaderboardRow rowOf(const GDataPtr& element) {
    LeaderboardRow row{.place = element->getInt("place", -1),
                       .name = element->getStr("name", "player"),
                       .score = element->getInt("score", -1),
                       .wishList = parseIntList(element->getValue("public.colWishList")),
                       .element = element};
    for (const GDataPtr& id : element->findGroup("usid"))
        row.socialIds.push_back(id->getStr("id", "xxx"));
    return row;
}

} // namespace

std::vector<std::string> LeaderboardRow::idsWith(std::string_view prefix) const {
    std::vector<std::string> ids;
    for (const std::string& id : socialIds) {
        if (id.starts_with(prefix))
            ids.push_back(id.substr(prefix.size()));
    }
    return ids;
}

CloudStep Leaderboards::stateParseLeaderboards(bool amongFriends) {
    const GObject& object = m_cloud.object;
    m_level = object.getParamStr("level");
    if (m_level.empty())
        return skipped("stateParseSubmit", "No levelID, skipping leaderboards loading");
    // Comes before the checks on player and limit, so stored rows are shown even when no request
    // can follow.
    const bool isFilled = fillLeaderboardTable();
    // Rows that another has asked for, or from before the player's first score, may lack his own.
    const GData* stored = object.params().findChild(m_level);
    const std::string myId = m_cloud.userId();
    // Rows without the player suffice only if he asked for them himself and has submitted nothing
    // since. If "a" asked and is not among them, they are accepted; once he submits, the level
    // carries "my_score" and the rows are requested again. A level without an asker counts as his.
    const bool isPlaced = std::ranges::any_of(m_rows, &LeaderboardRow::isMe) ||
                          (stored && !stored->has(kSubmittedScore) && stored->getStr(kAsker, myId) == myId);
    if (isFilled && isPlaced && object.getParamInt("always") == 0)
        return std::nullopt;
    if (myId.empty())
        return skipped("stateParseLeaderboards", "No objectID, skipping leaderboards loading");
    m_rowLimit = object.getParamInt("recnum", kDefaultRowLimit);
    if (m_rowLimit <= 0)
        return skipped("stateParseSubmit", "No valid limit, skipping leaderboards loading");
    JsonWriter body;
    body.object("user").text("objectId", myId).end();
    body.object("table").text("id", m_level).number("limit", m_rowLimit);
    if (amongFriends)
        body.literal("friends", "true");
    m_pictures.dropRequests(Queue::Leaderboard);
    // Remembered with the request, since the current player may be another when the answer is
    // stored.
    m_asker = myId;
    return CloudRequest{"leader", body.str()};
}

void Leaderboards::onRowsAnswer(const JsonView& result) {
    GObject& object = m_cloud.object;
    // An answer of another shape leaves the stored rows and the table as they were.
    if (!result.isArray()) {
        object.setStateObjects("clouderrst");
        return;
    }
    m_pictures.dropRequests(Queue::Leaderboard);
    // This also discards the level's old "my_score", so the new rows count as complete for the
    // asker even if he is not among them.
    object.params().removeChildren(m_level);
    GData& level = object.params().addChild(m_level);
    level.setAttr(kAsker, m_asker);
    for (const JsonView& entry : result.items()) {
        if (!entry["user"]["data"].isNull())
            storeRow(level, entry);
    }
    // Entries without user data were not stored and leave their places free: with a limit of 10
    // and 7 stored rows, 3 places remain for friends.
    addInvitableFriends(level, m_rowLimit - std::ssize(level.children()));
    writeDebugTree(&object, kDebugFile);
    fillLeaderboardTable();
}

void Leaderboards::storeRow(GData& level, const JsonView& entry) {
    const JsonView user = entry["user"];
    const auto row = std::make_shared<GData>("score");
    level.appendChild(row);
    // Another player wrote it, so it may be broken and its root may have any name.
    GData publicData;
    (void)publicData.loadFromString(user["data"].text());
    // Whatever its root was called, the content lands under "public", where rowOf and
    // stateParseGetPublicLb look for it.
    copyContent(publicData, row->addChild("public"));
    row->setValueInt("score", entry["score"].toInt());
    row->setValueInt("place", entry["place"].toInt());
    row->setAttr("objectId", user["objectId"].text());
    row->setAttr("name", user["name"].isNull() ? "new user" : user["name"].text());
    row->setValueInt("numfr", user["numfr"].exactInt().value_or(0));
    m_pictures.request(row, user["picture"].text(), Queue::Leaderboard);
    for (const JsonView& id : user["usid"].items())
        row->addChild("usid").setAttr("id", id.text());
}

void Leaderboards::addInvitableFriends(GData& level, std::int64_t freeRows) const {
    const IFriendSource* social = m_cloud.socialLayer();
    if (!social || freeRows <= 0)
        return;
    // These rows get no "objectId", so they cannot be matched to a player, and their score of -1
    // keeps them below real scores.
    for (const GDataPtr& person : drawSome(social->invitableFriends(), freeRows, m_cloud.object.engine().random)) {
        GData& row = level.addChild("score");
        row.setValueInt("score", -1);
        row.setValueInt("place", -1);
        row.setAttr("name", shortNameOf(*person));
        // Only borrowed: the friend's network owns it.
        row.setValueInt("picture_clip_id", person->getInt("picture", kNoId));
        row.addChild("usid").setAttr("id", m_cloud.socialIdOf(*person, "id"));
    }
}

// Returns false both without a table, when m_rows stays as it was, and when the level has no
// stored rows.
bool Leaderboards::fillLeaderboardTable() {
    GObject& object = m_cloud.object;
    auto* table = linked<GTable>(object, "table");
    if (!table)
        return false;
    m_rows.clear();
    m_ownRow = nullptr;
    // The zeros remain when none of the rows is the player's.
    showValue(object, "lbplace", 0);
    showValue(object, "lbscore", 0);
    if (const GData* level = object.params().findChild(m_level))
        readRows(*level);
    sortHighestAndLatestFirst(m_rows, &LeaderboardRow::score);
    GObject* rowTemplate = linked(object, "lbtemplate");
    for (int place = 0; LeaderboardRow & row : m_rows) {
        ++place;
        // The backend has not placed a score yet that was submitted since. It gets the place of whom it has overtaken,
        // if anybody: there may be others between two rows.
        const LeaderboardRow* next = entryAt(m_rows, place);
        // As place is already incremented, next is the row below. With a stored score of 50 at
        // place 9, a submitted 80 and a next row at place 4, the label shows min(9, 4) = 4. A
        // friend's place of -1 is passed over.
        if (row.isMe && row.score > row.element->getInt("score", -1) && next && next->place > 0)
            showValue(object, "lbplace", std::min(row.place, next->place));
        // Must follow the check above, which needs the backend's place. The next row still has its
        // own, because the loop has not reached it.
        if (rowTemplate)
            row.place = place;
    }
    refillRows(table, rowTemplate, m_rows.size());
    return !m_rows.empty();
}

void Leaderboards::readRows(const GData& level) {
    const std::string myId = m_cloud.userId();
    for (const GDataPtr& element : level.findGroup("score")) {
        LeaderboardRow row = rowOf(element);
        // Friends' rows have no "objectId", so an empty player id must not be compared with
        // theirs.
        if (!myId.empty() && element->getStr("objectId") == myId)
            showOwnRow(row);
        m_rows.push_back(std::move(row));
    }
}

void Leaderboards::showOwnRow(LeaderboardRow& row) {
    row.isMe = true;
    // A submitted 80 beats a stored 50; without a submitted score, -1 leaves the stored one.
    row.score = std::max(row.score, row.element->getInt(kSubmittedScore, -1));
    showValue(m_cloud.object, "lbplace", row.place);
    showValue(m_cloud.object, "lbscore", row.score);
    showImage(m_cloud.object, "lbico", row.picture());
    // Held only while the picture is missing; followOwnPicture shows it later and lets go of the
    // row, so that happens once.
    m_ownRow = row.picture() < 0 ? row.element : nullptr;
}

void Leaderboards::followOwnPicture() {
    if (m_ownRow && CloudPictures::pictureOf(*m_ownRow) >= 0)
        showImage(m_cloud.object, "lbico", CloudPictures::pictureOf(*std::exchange(m_ownRow, nullptr)));
}

// Taken down at once, because player, level and score may all have changed when the submit gets
// its turn. The text serves only the log message for an invalid score.
void Leaderboards::noteScore() {
    const GObject& object = m_cloud.object;
    m_scores.push_back({m_cloud.player().index, object.getParamStr("level"), object.getParamStr("score", "NULL"),
                        object.params().getInt64("score")});
}

CloudStep Leaderboards::stateParseSubmit() {
    if (m_scores.empty())
        return std::nullopt;
    // Copied, not referenced, since pop_front destroys the entry. It leaves the queue before the
    // checks, so a skipped score is not tried again.
    const auto [player, level, scoreText, score] = m_scores.front();
    m_scores.pop_front();
    const std::string userId = m_cloud.userIdOf(player);
    if (userId.empty())
        return skipped("stateParseSubmit", "No objectID, skipping submit");
    if (level.empty())
        return skipped("stateParseSubmit", "No levelID, skipping submit");
    if (score <= 0)
        return skipped("stateParseSubmit", "No valid score, skipping submit = " + scoreText);
    JsonWriter body;
    m_cloud.writeGameVersion(body.object("game"));
    body.end().object("user").text("objectId", userId).end();
    body.object("table").text("id", level).number("score", score);

    GObject& object = m_cloud.object;
    // The table follows the level selected now, not the one submitted: a score noted on level 3 is
    // stored under 3 even if 5 is being shown.
    m_level = object.getParamStr("level");
    GData& submitted = object.params().addChild(level, true);
    submitted.setValueInt64(kSubmittedScore, score);
    for (const GDataPtr& row : submitted.findGroup("score")) {
        // The row keeps the best score: after 80, a submit of 60 sets the level's "my_score" to 60
        // but leaves the row's at 80.
        if (row->getStr("objectId") == userId)
            row->setValueInt64(kSubmittedScore, std::max(score, row->getInt64(kSubmittedScore)));
    }
    writeDebugTree(&object, kDebugFile);
    fillLeaderboardTable();
    return CloudRequest{"submit", body.str()};
}

// The pointer leads into m_rows and is invalid after the next refill.
const LeaderboardRow* Leaderboards::touchedRow() const {
    const auto* table = m_cloud.object.getParamObject<GTable>("table");
    return table ? entryAt(m_rows, table->touchedCellIndex()) : nullptr;
}

// Without a touched row or public data, as with an invitable friend, the previous
// "selected_public" stays.
void Leaderboards::stateParseGetPublicLb() const {
    const LeaderboardRow* row = touchedRow();
    const GData* publicData = row ? row->element->findChild("public") : nullptr;
    if (!publicData)
        return;
    GData& tree = m_cloud.object.params();
    tree.removeChildren("selected_public");
    GData& selected = tree.addChild("selected_public");
    copyContent(*publicData, selected);
    // Set after the copy, so that attributes of the same names in the player's public data cannot
    // replace these values.
    selected.setValueInt("cloud_pic", row->picture());
    selected.setAttr("cloud_name", row->name);
    selected.setValueInt("cloud_numfr", row->element->getInt("numfr"));
}

std::optional<Leaderboards::Selection> Leaderboards::getSelectedRow() const {
    const LeaderboardRow* row = touchedRow();
    if (!row)
        return std::nullopt;
    const GObject* rowTemplate = m_cloud.object.getParamObject("lbtemplate");
    const auto* wishes = rowTemplate ? rowTemplate->getParamObject<GTable>("tblW") : nullptr;
    const int* touchedWish = wishes ? entryAt(row->wishList, wishes->touchedCellIndex()) : nullptr;
    // With wishes 3, 7 and 12, touching index 1 gives 7 and touching none gives 12. The row is
    // returned as a copy, so it outlives a refill.
    return Selection{*row, touchedWish ? *touchedWish : row->wishList.empty() ? kNoId : row->wishList.back()};
}

} // namespace tessarine::viewer::social
