/*
 * Decides whether a reload brings a bomb, and which. `countShot` keeps the streaks of hits and
 * misses, and `activateRandomBomb` checks the three rules against them and draws one of those that
 * apply. Both work on the same histories, so a shot has to be counted before the reload that it
 * should influence.
 */
#include "viewer/games/bubbles/rules/shots/BombDraw.h"

#include "viewer/base/Log.h"

namespace tessarine::viewer::bubbles {

void BombDraw::countShot(int removed) {
    removedByLastShot = removed;
    for (History& history : m_histories) {
        history.hits = removed > 0 ? history.hits + 1 : 0;
        history.misses = removed > 0 ? 0 : history.misses + 1;
    }
}

BombDraw::Reason BombDraw::reasonFor(const BombRule& rule, const History& history, bool rolled) const {
    // A negative limit switches its condition off; for `most` that means no upper bound.
    const auto reached = [](int count, int limit) { return limit >= 0 && count >= limit; };
    if (m_reload <= rule.skips || reached(history.given, rule.most))
        return Reason::None;
    if (removedByLastShot >= rule.leastRemoved && removedByLastShot <= rule.mostRemoved)
        return Reason::Other;
    if (reached(history.hits, rule.hits))
        return Reason::Hits;
    if (reached(history.misses, rule.misses))
        return Reason::Misses;
    return rolled || reached(m_reload - history.lastReload, rule.period) ? Reason::Other : Reason::None;
}

EBomb BombDraw::activateRandomBomb(const BombRules& rules, Random& chance, Random& choice) {
    // Compares with the number of the previous reload and then counts this one, even when it is
    // refused. A bomb given at reload 5 blocks reload 6, and 7 is open again.
    if (std::ranges::find(m_histories, m_reload++, &History::lastReload) != m_histories.end()) {
        logMessage("%s::ActivateRandomBomb(): don't let the bombs to appear in succession", m_owner);
        return EBomb::None;
    }
    logMessage("\n%s::ActivateRandomBomb(%d)", m_owner, m_reload);

    struct Candidate {
        EBomb bomb;
        History* history;
        Reason reason;
    };
    std::vector<Candidate> candidates;
    const int roll = chance.below(kPercent) + 1;
    int bandTop = kPercent;
    History* history = m_histories.data();
    // The histories follow the order of this list. One roll serves all three rules through bands
    // that lie side by side: percentages of 20, 10 and 5 win on 81 to 100, 71 to 80 and 66 to 70.
    for (const BombRule& rule : {rules.color, rules.bullet, rules.mine}) {
        const Reason reason = reasonFor(rule, *history, roll > bandTop - rule.percent && roll <= bandTop);
        logMessage("\n%s::ActivateRandomBomb(%d) %s[%d] skip[%d] num[%d, %d], result[%d, %d, %d], step[%d, %d], "
                   "rand[%d, %d]",
                   m_owner, m_reload, rule.name, reason != Reason::None, rule.skips, history->given, rule.most,
                   removedByLastShot, rule.leastRemoved, rule.mostRemoved, history->lastReload, rule.period, roll,
                   rule.percent);
        if (reason != Reason::None)
            candidates.push_back({rule.bomb, history, reason});
        bandTop -= rule.percent;
        ++history;
    }
    if (candidates.empty())
        return EBomb::None;

    // `choice` is drawn from only when there is a candidate, and each candidate is equally likely.
    const Candidate& chosen = candidates[choice.below(static_cast<int>(candidates.size()))];
    ++chosen.history->given;
    chosen.history->lastReload = m_reload;
    // Only the streak that earned the bomb starts again; the other reasons leave both streaks as
    // they are.
    if (chosen.reason == Reason::Hits)
        chosen.history->hits = 0;
    if (chosen.reason == Reason::Misses)
        chosen.history->misses = 0;
    return chosen.bomb;
}

} // namespace tessarine::viewer::bubbles
