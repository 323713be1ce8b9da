#pragma once

#include "viewer/base/GData.h"

#include <optional>
#include <string>
#include <vector>

namespace tessarine::viewer::social {

struct GVotePending {
    std::string pollId;
    /// Counted from 1, in the backend's order.
    int answer = 0;
    /// 1 for, -1 against.
    int sign = 0;

    bool operator==(const GVotePending&) const = default;
};

/// The votes that the backend has not acknowledged, and how many the player has cast. They are kept among the player's
/// options, so they outlast the run.
class VoteQueue {
public:
    /// Equal votes, which go in one request.
    struct Batch {
        GVotePending vote;
        int count = 0;
    };

    /// `key` is the element of the player's options that holds them.
    void loadVotes(const GData& player, const std::string& key);
    void saveVotes(GData& player, const std::string& key) const;

    void add(GVotePending vote);
    /// The oldest vote and all that equal it.
    [[nodiscard]] std::optional<Batch> firstBatch() const;
    /// Equal votes that were cast since stay.
    void remove(const Batch& batch);
    [[nodiscard]] const std::vector<GVotePending>& pending() const { return m_pending; }

    int totalVotes = 0;
    int thisPollVotes = 0;

private:
    std::vector<GVotePending> m_pending;
};

} // namespace tessarine::viewer::social
