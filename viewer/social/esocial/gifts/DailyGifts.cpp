/*
 * Keeps the day's gift count and recipients in one element of the player's options. load() gives
 * an empty day unless the stored time falls on the current one, record() changes only the object
 * in memory, and save() writes it back under a new time.
 */
#include "viewer/social/esocial/gifts/DailyGifts.h"

#include "viewer/base/GameClock.h"
#include "viewer/base/Math.h"
#include "viewer/core/options/OptionsStore.h"
#include "viewer/social/common/Numbers.h"

namespace tessarine::viewer::social {
namespace {

std::string nameOfRecipient(std::size_t number) {
    return "gift" + std::to_string(number);
}

} // namespace

DailyGifts DailyGifts::load(const OptionsStore& options, const std::string& key, std::int64_t now) {
    DailyGifts today;
    const GData* stored = options.findPlayerValue(key);
    const std::int64_t then = stored ? stored->getInt64("time", now) : now;
    // tm_yday repeats every year, so the age check rejects the same date of an earlier year, while
    // tm_yday rejects yesterday evening.
    if (!stored || then < now - kSecondsPerDay || localTime(then).tm_yday != localTime(now).tm_yday)
        return today;
    today.count = std::max(stored->getInt("gifts"), 0);
    // Three gifts to two friends are stored as a count of 3 with only gift0 and gift1, so a
    // missing name ends the loop.
    while (std::ssize(today.recipients) < today.count && stored->has(nameOfRecipient(today.recipients.size())))
        today.recipients.push_back(stored->getStr(nameOfRecipient(today.recipients.size())));
    return today;
}

void DailyGifts::save(OptionsStore& options, const std::string& key, std::int64_t now) const {
    GData& stored = options.getPlayerGroup().addChild(key, true);
    // Names left over from a longer list could otherwise be read back by load().
    stored.clearAttrs();
    stored.setValueInt64("time", now);
    stored.setValueInt("gifts", count);
    for (std::size_t i = 0; i < recipients.size(); ++i)
        stored.setAttr(nameOfRecipient(i), recipients[i]);
}

void DailyGifts::record(const std::string& recipient) {
    if (!wentTo(recipient))
        recipients.push_back(recipient);
    count = addClamped(count, 1);
}

bool DailyGifts::wentTo(const std::string& recipient) const {
    return std::ranges::count(recipients, recipient) > 0;
}

} // namespace tessarine::viewer::social
