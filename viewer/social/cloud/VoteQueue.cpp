/*
 * Holds votes between the moment they are cast and the backend's acknowledgement. A vote enters
 * through add, goes out with its equals as a batch from firstBatch, and leaves when that same
 * batch is handed to remove. The two totals count votes cast, so they rise in add and do not fall
 * in remove. The queue reaches the player's options only through saveVotes.
 */
#include "viewer/social/cloud/VoteQueue.h"

#include "viewer/social/common/Numbers.h"

namespace tessarine::viewer::social {
namespace {

std::string tagOfVote(std::size_t number) {
    return "vote" + std::to_string(number);
}

} // namespace

void VoteQueue::loadVotes(const GData& player, const std::string& key) {
    *this = {};
    const GData* stored = player.findChild(key);
    if (!stored)
        return;
    totalVotes = stored->getInt("totalvotes");
    thisPollVotes = stored->getInt("thispollvotes");
    // The stored number is limited to 0 and the number of child elements, so a damaged value
    // cannot make the loop run on.
    const auto count = std::clamp<std::int64_t>(stored->getInt("votes"), 0, std::ssize(stored->children()));
    for (std::size_t i = 0; i < static_cast<std::size_t>(count); ++i) {
        const GData* vote = stored->findChild(tagOfVote(i));
        // A missing element or a sign other than 1 and -1 is skipped, and the later votes still
        // load.
        if (const int sign = vote ? vote->getInt("sign") : 0; sign == 1 || sign == -1)
            m_pending.push_back({vote->getStr("poll"), vote->getInt("vote"), sign});
    }
}

void VoteQueue::saveVotes(GData& player, const std::string& key) const {
    GData& stored = player.addChild(key, true);
    const GDataGroup before = stored.children();
    stored.clearChildren();
    // Old vote elements are dropped, or a shorter queue would leave some behind; other children
    // are put back.
    for (const GDataPtr& child : before) {
        if (!child->tag().starts_with("vote"))
            stored.appendChild(child);
    }
    stored.setValueInt64("votes", std::ssize(m_pending));
    for (std::size_t i = 0; i < m_pending.size(); ++i) {
        GData& vote = stored.addChild(tagOfVote(i));
        vote.setAttr("poll", m_pending[i].pollId);
        vote.setValueInt("vote", m_pending[i].answer);
        vote.setValueInt("sign", m_pending[i].sign);
    }
    stored.setValueInt("totalvotes", totalVotes);
    stored.setValueInt("thispollvotes", thisPollVotes);
}

void VoteQueue::add(GVotePending vote) {
    m_pending.push_back(std::move(vote));
    totalVotes = addClamped(totalVotes, 1);
    thisPollVotes = addClamped(thisPollVotes, 1);
}

std::optional<VoteQueue::Batch> VoteQueue::firstBatch() const {
    if (m_pending.empty())
        return std::nullopt;
    // Equal votes need not be neighbours: the queue A, B, A gives A with a count of 2.
    return Batch{m_pending.front(), static_cast<int>(std::ranges::count(m_pending, m_pending.front()))};
}

void VoteQueue::remove(const Batch& batch) {
    int left = batch.count;
    // Only equal votes use up the count. With a batch of 2 and three equal votes queued, one
    // stays.
    std::erase_if(m_pending, [&](const GVotePending& vote) { return vote == batch.vote && left-- > 0; });
}

} // namespace tessarine::viewer::social
