/*
 * Turns the backend's poll answers into ranked rows, texts and pictures, and the player's touches
 * into queued votes. The answer to a poll request replaces the shown entries, adds the votes that
 * still wait in the queue and ranks the result; the same order then serves the table, so a touched
 * row finds its entry. Votes live in the player's element and go out batch by batch:
 * stateParseVoteFromQueue remembers the batch and whose it is, and dropSentVotes has to follow, or
 * the same batch would go out again.
 */
#include "viewer/social/cloud/Polls.h"

#include "viewer/core/options/GOptions.h"
#include "viewer/core/options/SaveSoon.h"
#include "viewer/core/services/IEconomy.h"
#include "viewer/social/cloud/IFriendSource.h"
#include "viewer/social/common/Links.h"
#include "viewer/social/common/Numbers.h"
#include "viewer/widgets/basic/displays/CounterValue.h"
#include "viewer/widgets/table/GTable.h"

namespace tessarine::viewer::social {
namespace {

/// The element of a poll, and the parameters that name where it is shown.
struct PollNames {
    const char* element;
    const char* table;
    const char* rowTemplate;
    const char* header;
    CloudPictures::Queue queue;
};

PollNames namesOf(Polls::Which which) {
    using Queue = CloudPictures::Queue;
    return which == Polls::Which::Current
               ? PollNames{"poll", "polltable", "polltemplate", "pollname", Queue::Poll}
               : PollNames{"prev_poll", "polltable2", "polltemplate2", "pollname2", Queue::PreviousPoll};
}

std::string stringOf(const JsonView& value) {
    return value.isString() ? value.text() : std::string();
}

} // namespace

std::string Polls::optionsKey() const {
    return "parsecloud" + std::to_string(m_cloud.object.id());
}

// For an object with the id 7, the current poll's third answer has the key "parsecloud7.poll.a2".
// The index is the backend's, so the key stays the same whatever the rank.
std::string Polls::positionKey(Which which, int index) const {
    return formatText("%s.%s.a%d", optionsKey().c_str(), namesOf(which).element, index);
}

GDataPtr Polls::voter() const {
    return m_cloud.options() ? m_cloud.options()->sharedPlayerGroup() : m_unsaved;
}

// The queue is a copy read from the element, so whoever changes it has to call saveVotes with the
// same key.
VoteQueue Polls::votesOf(const GData& player) const {
    VoteQueue votes;
    votes.loadVotes(player, optionsKey());
    return votes;
}

CloudRequest Polls::stateParsePoll(Which which) const {
    JsonWriter body;
    body.object("game").text("market", m_cloud.market).end();
    if (which == Which::Previous)
        body.object("poll").text("objectId", "prev").end();
    body.text("locale", m_cloud.options() ? m_cloud.options()->language() : "en");
    return {"poll", body.str()};
}

void Polls::onPollAnswer(Which which, const JsonView& result) {
    GObject& object = m_cloud.object;
    const PollNames names = namesOf(which);
    m_pictures.dropRequests(names.queue);
    object.params().removeChildren(names.element);
    GData& poll = object.params().addChild(names.element);

    const std::string id = stringOf(result["objectId"]);
    std::vector<PollAnswer>& shown = which == Which::Current ? m_current : m_previous;
    // Has to come before rank, which overwrites the stored positions that are read here.
    shown = readAnswers(which, result, poll);
    const VoteQueue votes = votesOf(*voter());
    for (const GVotePending& vote : votes.pending()) {
        // Votes count answers from 1, so a vote for 3 belongs to the entry at 2. That holds only
        // while the entries are in the backend's order, before they are ranked.
        if (PollAnswer* answer = entryAt(shown, addClamped(vote.answer, -1)); answer && vote.pollId == id)
            answer->count(vote.sign);
    }
    rank(which);
    if (which == Which::Current)
        beginPoll(id, result, poll);

    showText(object, names.header, stringOf(result["header"]));
    if (GObject* rowTemplate = linked(object, names.rowTemplate))
        refillRows(linked<GTable>(object, names.table), rowTemplate, shown.size());
    m_pictures.startCached(names.queue);
    object.setStateObjects("cloudpoll");
}

std::vector<PollAnswer> Polls::readAnswers(Which which, const JsonView& result, GData& poll) {
    const GOptions* options = m_cloud.options();
    std::vector<PollAnswer> read;
    for (int index = 0; const JsonView& served : result["answers"].items()) {
        // Without a stored position, as on the first load, the backend's index stands for the
        // earlier place.
        read.push_back({.index = index,
                        .storedPosition = options ? options->getPlayerInt(positionKey(which, index), index) : index,
                        .text = served["text"].text(),
                        .yes = served["votes_yes"].toInt(),
                        .no = served["votes_no"].toInt(),
                        .element = std::make_shared<GData>("answer")});
        poll.appendChild(read.back().element);
        m_pictures.request(read.back().element, served["url"].text(), namesOf(which).queue);
        ++index;
    }
    return read;
}

void Polls::rank(Which which) {
    std::vector<PollAnswer>& shown = which == Which::Current ? m_current : m_previous;
    // Equal answers keep their order, so nets of 3, 5 and 3 for a, b and c give b, a, c.
    std::ranges::stable_sort(shown, std::ranges::greater(), &PollAnswer::net);
    GOptions* options = m_cloud.options();
    for (int position = 0; PollAnswer & answer : shown) {
        answer.position = position++;
        if (options)
            options->setPlayerInt(positionKey(which, answer.index), answer.position);
    }
}

void Polls::beginPoll(const std::string& id, const JsonView& result, GData& poll) {
    m_currentHeader = stringOf(result["header"]);
    // The stored id tells a new poll from the one that the player voted in before the game was started again.
    if (id != (m_currentId.empty() ? m_cloud.playerValue("ParseCurrentPollID") : m_currentId)) {
        // Only the count for the running poll starts again. Votes that wait for an older poll stay
        // queued, as each carries its own poll's id.
        VoteQueue votes = votesOf(*voter());
        votes.thisPollVotes = 0;
        votes.saveVotes(*voter(), optionsKey());
    }
    m_currentId = id;
    if (GOptions* options = m_cloud.options())
        options->setPlayerStr("ParseCurrentPollID", id);
    // Served in seconds: 90 becomes 90000, and a missing or inexact value counts as 0.
    const std::int64_t remainingMs = result["remaining"].exactInt().value_or(0) * kMillisecondsPerSecond;
    poll.setValueInt64("remaining", remainingMs);
    setTimeLeft(m_cloud.object.getParamObject("polltime"), remainingMs);
}

void Polls::stateParseVote() {
    GObject& object = m_cloud.object;
    const auto* table = object.getParamObject<GTable>("polltable");
    const int row = table ? table->touchedCellIndex() : -1;
    const int sign = object.getParamInt("param");
    // Nothing is queued without a touched row, a loaded current poll and a sign of exactly 1 or
    // -1.
    if (row < 0 || m_currentId.empty() || (sign != 1 && sign != -1))
        return;
    PollAnswer* answer = entryAt(m_current, row);
    // The row is a rank, so the entry there gives the backend's index: if the answer with index 2
    // has risen to row 0, the vote says 3. Counting from 1 lets the sign be multiplied in when it
    // is sent, which a 0 would lose.
    const GVotePending vote{m_currentId, (answer ? answer->index : row) + 1, sign};
    VoteQueue votes = votesOf(*voter());
    votes.add(vote);
    votes.saveVotes(*voter(), optionsKey());
    saveSoon(object.engine());
    if (answer)
        answer->count(sign);
    rank(Which::Current);
    object.setStateObjects("cloudvoted");
    logVote(vote, votes);
}

void Polls::logVote(const GVotePending& vote, const VoteQueue& votes) const {
    IEconomy* economy = m_cloud.economy();
    m_cloud.object.engine().logEvent(
        vote.sign > 0 ? "vote_yes" : "vote_no",
        {{"xp_level", std::to_string(economy ? economy->level() : 0)},
         {"coins_left_log", std::to_string(economy ? logScaled(static_cast<float>(economy->res1())) : 0)},
         {"diams_left", std::to_string(economy ? economy->res2() : 0)},
         {"poll_id", vote.pollId},
         {"answer_id", std::to_string(vote.answer)},
         {"votes_count", std::to_string(votes.totalVotes)},
         {"this_poll_votes_count", std::to_string(votes.thisPollVotes)}});
}

CloudStep Polls::stateParseVoteFromQueue() {
    m_sender = voter();
    m_sent = votesOf(*m_sender).firstBatch();
    if (!m_sent)
        return std::nullopt;
    JsonWriter body;
    body.object("game").text("market", m_cloud.market).end();
    body.object("user").text("udid", OptionsServer::deviceId());
    if (!m_cloud.userId().empty())
        body.text("objectId", m_cloud.userId());
    body.end().object("poll").text("objectId", m_sent->vote.pollId).end();
    // Four votes against answer 3 go out as an answer of -3 with 4 votes.
    body.number("answer", std::int64_t{m_sent->vote.sign} * m_sent->vote.answer).number("votes", m_sent->count);
    return CloudRequest{"vote", body.str()};
}

// A second call finds no batch and does nothing. If the sender still plays, his present element is
// changed, as the one remembered may no longer be in use; otherwise the batch leaves the queue of
// the player who cast it, not that of whoever plays now.
void Polls::dropSentVotes() {
    if (const std::optional<VoteQueue::Batch> sent = std::exchange(m_sent, std::nullopt)) {
        // The options may have been read anew since.
        const GDataPtr sender = voter()->tag() == m_sender->tag() ? voter() : m_sender;
        VoteQueue votes = votesOf(*sender);
        votes.remove(*sent);
        votes.saveVotes(*sender, optionsKey());
    }
}

void Polls::stateParseSharePoll() const {
    IFriendSource* social = m_cloud.socialLayer();
    if (!social || m_current.empty() || m_cloud.object.getParamInt("pollsharing", kNoId) < 0)
        return;
    const std::string text = strReplaceAll(textOfParam(m_cloud.object, "pollsharing"), "%1%", m_currentHeader);
    social->shareText(strReplaceAll(text, "%2%", m_current.front().text));
}

} // namespace tessarine::viewer::social
