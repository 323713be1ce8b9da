#pragma once

#include "viewer/social/cloud/CloudContext.h"
#include "viewer/social/cloud/CloudPictures.h"
#include "viewer/social/cloud/VoteQueue.h"
#include "viewer/social/common/JsonView.h"

namespace tessarine::viewer::social {

/// One answer of a poll.
struct PollAnswer {
    /// In the backend's order.
    int index = 0;
    /// Where it is shown, and where it was before the poll was loaded.
    int position = 0;
    int storedPosition = 0;
    std::string text;
    std::int64_t yes = 0;
    std::int64_t no = 0;
    /// Where the picture arrives.
    GDataPtr element;

    [[nodiscard]] std::int64_t net() const { return yes - no; }
    void count(int sign) { ++(sign > 0 ? yes : no); }
};

/// Shows the current and the previous poll, and takes the player's votes. A vote counts on the screen at once.
class Polls {
public:
    enum class Which { Current, Previous };

    Polls(CloudContext& cloud, CloudPictures& pictures) : m_cloud(cloud), m_pictures(pictures) {}

    [[nodiscard]] CloudRequest stateParsePoll(Which which) const;
    void onPollAnswer(Which which, const JsonView& result);
    /// For the touched answer, with the sign in "param".
    void stateParseVote();
    [[nodiscard]] CloudStep stateParseVoteFromQueue();
    /// The backend has counted the votes that were sent last, or never will.
    void dropSentVotes();
    void stateParseSharePoll() const;

    [[nodiscard]] bool hasPendingVotes() const { return !votesOf(*voter()).pending().empty(); }
    /// As they are shown.
    [[nodiscard]] const std::vector<PollAnswer>& answers(Which which) const {
        return which == Which::Current ? m_current : m_previous;
    }

private:
    [[nodiscard]] std::vector<PollAnswer> readAnswers(Which which, const JsonView& result, GData& poll);
    void rank(Which which);
    void beginPoll(const std::string& id, const JsonView& result, GData& poll);
    void logVote(const GVotePending& vote, const VoteQueue& votes) const;
    /// The current player's element.
    [[nodiscard]] GDataPtr voter() const;
    [[nodiscard]] VoteQueue votesOf(const GData& player) const;
    [[nodiscard]] std::string optionsKey() const;
    [[nodiscard]] std::string positionKey(Which which, int index) const;

    CloudContext& m_cloud;
    CloudPictures& m_pictures;
    std::vector<PollAnswer> m_current;
    std::vector<PollAnswer> m_previous;
    std::string m_currentId;
    std::string m_currentHeader;
    /// Stands for the player's while there are no options.
    const GDataPtr m_unsaved = std::make_shared<GData>("player");
    std::optional<VoteQueue::Batch> m_sent;
    /// Another player may have come before the answer does.
    GDataPtr m_sender;
};

} // namespace tessarine::viewer::social
