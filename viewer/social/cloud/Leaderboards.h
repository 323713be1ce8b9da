#pragma once

#include "viewer/social/cloud/CloudContext.h"
#include "viewer/social/cloud/CloudPictures.h"
#include "viewer/social/common/JsonView.h"

#include <deque>

namespace tessarine::viewer::social {

/// One row of the leaderboard that is shown.
struct LeaderboardRow {
    int place = 0;
    std::string name;
    /// Negative for a friend who does not play yet.
    int score = 0;
    /// The player's ids on social networks, each after its network's prefix.
    std::vector<std::string> socialIds;
    std::vector<int> wishList;
    bool isMe = false;
    /// The stored row, where the picture arrives.
    GDataPtr element;

    [[nodiscard]] int picture() const { return CloudPictures::pictureOf(*element); }
    /// The ids that have this prefix, without it.
    [[nodiscard]] std::vector<std::string> idsWith(std::string_view prefix) const;
};

/// The leaderboard of the parameter "level". Its rows are stored in the cloud's parameters, under the level's name, and
/// shown again without a request unless "always" is set.
class Leaderboards {
public:
    /// A touched row, and the wish in it that was touched, or else its last, or else -1.
    struct Selection {
        LeaderboardRow row;
        int wishId = kNoId;
    };

    Leaderboards(CloudContext& cloud, CloudPictures& pictures) : m_cloud(cloud), m_pictures(pictures) {}

    [[nodiscard]] CloudStep stateParseLeaderboards(bool amongFriends);
    void onRowsAnswer(const JsonView& result);
    /// Keeps the score that the parameters name now, for the player and the level of now, until its turn has come.
    void noteScore();
    /// Sends the score that was noted first.
    [[nodiscard]] CloudStep stateParseSubmit();
    /// Copies the touched row's public data to "selected_public".
    void stateParseGetPublicLb() const;
    /// Shows the player's own picture when it has arrived.
    void followOwnPicture();

    [[nodiscard]] const std::vector<LeaderboardRow>& rows() const { return m_rows; }
    [[nodiscard]] std::optional<Selection> getSelectedRow() const;

private:
    struct Score {
        int player;
        std::string level;
        std::string text;
        std::int64_t value;
    };

    /// True when rows are stored for the level.
    bool fillLeaderboardTable();
    void readRows(const GData& level);
    void showOwnRow(LeaderboardRow& row);
    void storeRow(GData& level, const JsonView& entry);
    void addInvitableFriends(GData& level, std::int64_t freeRows) const;
    [[nodiscard]] const LeaderboardRow* touchedRow() const;

    CloudContext& m_cloud;
    CloudPictures& m_pictures;
    std::string m_level;
    /// By "objectId".
    std::string m_asker;
    int m_rowLimit = 0;
    std::deque<Score> m_scores;
    std::vector<LeaderboardRow> m_rows;
    /// The player's own row while its picture is awaited.
    GDataPtr m_ownRow;
};

} // namespace tessarine::viewer::social
