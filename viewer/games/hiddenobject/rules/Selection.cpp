/*
 * Orders the candidates of a game and then decides for one after the other whether it is to be
 * found, waits, is only shown or is hidden. `orderCandidates` shuffles and sorts them, and may
 * spread them over the picture. `choose` relies on that order: it settles the forced candidates
 * and those of a session first, then walks through the rest group by group with a `Chooser`, whose
 * counters carry the limits from one candidate to the next.
 */
#include "viewer/games/hiddenobject/rules/Selection.h"

#include "viewer/base/Log.h"

#include <algorithm>
#include <chrono>
#include <limits>
#include <span>
#include <unordered_map>
#include <unordered_set>

namespace tessarine::viewer::hidden {
namespace {

using Fate = Selection::Fate;

// The smallest comes first. The complement turns session 5 into -6, 0 into -1 and -1 into 0, so
// the highest session leads and negative ones come last. Within a session the lower kind goes
// first, then the one with fewer finds, then the lower random key.
auto rank(const Candidate& candidate, bool bySession) {
    return std::tuple(bySession ? ~candidate.session : 0, candidate.kind, candidate.findCount, candidate.randomKey);
}

void sortByRank(std::span<Candidate> candidates, bool bySession) {
    std::ranges::stable_sort(candidates, {}, [=](const Candidate& each) { return rank(each, bySession); });
}

// Groups are numbered by their first member, and the stable sort keeps the rank within each: texts
// 7, 3, 7 become 7, 7, 3.
void gatherEqualTexts(std::vector<Candidate>& candidates) {
    std::unordered_map<int, std::size_t> firstPlace;
    for (const Candidate& each : candidates)
        firstPlace.emplace(each.text, firstPlace.size());
    std::ranges::stable_sort(candidates, {}, [&](const Candidate& each) { return firstPlace[each.text]; });
}

/// A candidate that has no place yet.
struct Unplaced {
    // Points into the copy that `spread` makes, which must not change while this is in use.
    const Candidate* candidate;
    GVec2f position;
    /// Its group, if it is not one by itself.
    std::optional<int> group;
    /// Squared, to the nearest of the groups that have their place.
    float clearance = std::numeric_limits<float>::max();
};

/// Any of those that are at least half as far from the placed groups as the farthest.
std::size_t pickFarOne(std::span<Unplaced> rest, GVec2f newestStart, Random& random) {
    float farthest = 0;
    for (Unplaced& each : rest) {
        // The clearance is kept from call to call, so only the newest group has to be compared.
        each.clearance = std::min(each.clearance, (each.position - newestStart).lengthSquared());
        farthest = std::max(farthest, each.clearance);
    }
    // A quarter of the squared distance is half the distance: if the farthest is 20 pixels away,
    // its square is 400 and 100 is enough, which is 10 pixels.
    const auto isFar = [least = farthest / 4](const Unplaced& each) { return each.clearance >= least; };
    // The farthest one always passes its own test, so there is at least one to draw from. A draw
    // of 1 passes over the first far candidate and takes the second.
    int skipped = random.below(static_cast<int>(std::ranges::count_if(rest, isFar)));
    return static_cast<std::size_t>(
        std::ranges::find_if(rest, [&](const Unplaced& each) { return (skipped -= isFar(each)) < 0; }) - rest.begin());
}

void spread(std::span<Candidate> candidates, bool groupsByText, Random& random) {
    // The result is written over `candidates` at the end, so it has to be read from a copy.
    const std::vector<Candidate> sorted(candidates.begin(), candidates.end());
    std::vector<Unplaced> order;
    for (const Candidate& each : sorted) {
        const std::optional<int> kind = each.kind >= 1 ? std::optional(each.kind) : std::nullopt;
        order.push_back({&each, each.position, groupsByText ? each.text : kind});
    }
    for (std::span<Unplaced> rest = order; !rest.empty();) {
        const Unplaced first = rest.front();
        rest = rest.subspan(1);
        const auto isMember = [&](const Unplaced& each) { return each.group == first.group; };
        // Two empty groups compare equal, so without the first test all the candidates that stand
        // alone would be drawn together.
        if (first.group && std::ranges::any_of(rest, isMember))
            rest = {std::stable_partition(rest.begin(), rest.end(), isMember), rest.end()};
        // Brings the start of the next group to the front, where the next round takes it.
        if (!rest.empty())
            std::swap(rest.front(), rest[pickFarOne(rest, first.position, random)]);
    }
    std::ranges::transform(order, candidates.begin(), [](const Unplaced& each) { return *each.candidate; });
}

// Forced candidates come first, then those with a session, both by rank. Only the others are
// spread, starting from the best ranked of them.
void distributeObjects(std::vector<Candidate>& candidates, bool groupsByText, Random& random) {
    const auto begun = std::chrono::steady_clock::now();
    sortByRank(candidates, false);
    const auto free =
        std::stable_partition(candidates.begin(), candidates.end(), [](const Candidate& each) { return each.forced; });
    sortByRank({free, candidates.end()}, true);
    spread({std::find_if(free, candidates.end(), [](const Candidate& each) { return each.session < 0; }),
            candidates.end()},
           groupsByText, random);
    logMessage("\nDistributing took %d milliseconds",
               static_cast<int>((std::chrono::steady_clock::now() - begun) / std::chrono::milliseconds(1)));
}

/// Decides the fate of one candidate after the other.
class Chooser {
public:
    // Keeps a reference to the rules, so they must outlive the chooser.
    explicit Chooser(const SelectionRules& rules) : m_rules(rules), m_wanted(rules.wanted) {}

    [[nodiscard]] bool isFull() const { return m_taken >= m_wanted; }

    void record(const Candidate& candidate, Fate fate) {
        m_selection.verdicts.push_back({candidate.index, fate});
        m_taken += fate == Fate::Active || fate == Fate::Queued;
        m_visible += fate == Fate::Active || fate == Fate::Shown;
        if (fate == Fate::Active) {
            ++m_active;
            m_listedTexts.insert(candidate.text);
        }
    }

    // `placeInGroup` counts from 1, so a limit of 2 spends the group at its third member.
    void consider(const Candidate& candidate, int placeInGroup) {
        const bool groupIsSpent = m_rules.mostOfOneGroup >= 1 && placeInGroup > m_rules.mostOfOneGroup;
        bool taken = !isFull() && !groupIsSpent;
        // It would look like one that the list names, so it must count as well.
        if (!taken && m_rules.sharesTexts && !m_rules.hidesOthers && m_listedTexts.contains(candidate.text)) {
            taken = true;
            // The goal grows along with it, so that it doesn't use up the place of another
            // candidate.
            ++m_wanted;
        }
        const bool queues = m_rules.mostActive >= 1 && m_active >= m_rules.mostActive;
        // As long as fewer are visible than are wanted, the limit doesn't hide any: with 5 wanted
        // and a limit of 3, hiding begins at 5.
        const bool isCrowded = m_rules.mostVisible >= 1 && m_visible >= m_rules.mostVisible && m_visible >= m_wanted;
        if (taken)
            record(candidate, queues ? Fate::Queued : Fate::Active);
        else if (queues || isCrowded || m_rules.hidesOthers || (m_rules.groupsByText && groupIsSpent))
            record(candidate, Fate::Hidden);
        else
            record(candidate, Fate::Shown);
    }

    [[nodiscard]] Selection finish() {
        // With 10 wanted and 7 taken, 7 finds are enough. If forced candidates go beyond the
        // number wanted, that number still completes the game. The selection is moved out, so this
        // comes last.
        m_selection.needed = static_cast<int>(std::min<std::int64_t>(m_wanted, m_taken));
        return std::move(m_selection);
    }

private:
    const SelectionRules& m_rules;
    Selection m_selection;
    std::unordered_set<int> m_listedTexts;
    std::int64_t m_wanted;
    int m_taken = 0;
    int m_active = 0;
    int m_visible = 0;
};

} // namespace

// A chance of 0.25 succeeds for the draws 1 to 25, 0 for none and 1 for all.
bool rollChance(float chance, Random& random) {
    return chance * kPercent >= static_cast<float>(1 + random.below(kPercent));
}

void orderCandidates(std::vector<Candidate>& candidates, const SelectionRules& rules, Random& random) {
    // The sorts that follow are stable, so this decides between candidates of equal rank.
    random.shuffle(candidates);
    if (rules.spreads)
        return distributeObjects(candidates, rules.groupsByText, random);
    sortByRank(candidates, rules.session.has_value());
    if (rules.groupsByText)
        gatherEqualTexts(candidates);
}

Selection choose(const std::vector<Candidate>& ordered, const SelectionRules& rules, Random& random) {
    Chooser chooser(rules);
    std::vector<Candidate> open;
    for (const Candidate& each : ordered) {
        // These skip the limits but count towards them. Without a current session the comparison
        // is false for every number.
        if (each.forced || each.session == rules.session)
            chooser.record(each, Fate::Active);
        else if (rules.session && each.session >= 0)
            chooser.record(each, Fate::Untouched);
        else
            open.push_back(each);
    }
    // A group is a run of neighbours with the same key, so equal ones that lie apart count as
    // separate groups.
    const auto key = rules.groupsByText ? &Candidate::text : &Candidate::kind;
    for (auto first = open.begin(); first != open.end();) {
        const auto end =
            std::find_if(first, open.end(), [&](const Candidate& each) { return each.*key != (*first).*key; });
        // One draw holds for the whole group. It decides only whether the preferred members move
        // to its front, and the order is otherwise kept.
        if (rules.groupsByText &&
            rollChance(chooser.isFull() ? rules.preferenceWhenFull : rules.preferenceWhileFilling, random))
            std::stable_partition(first, end, [](const Candidate& each) { return each.preferred; });
        for (int place = 1; first != end; ++first)
            chooser.consider(*first, place++);
    }
    return chooser.finish();
}

} // namespace tessarine::viewer::hidden
