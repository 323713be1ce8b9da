/*
 * Loads, stores and announces a display's value, together with notes on what has been told about
 * it. All of it passes through load and save, which use the options when the display has a place
 * there and the object's own parameters otherwise; a suffix puts a note beside the value. While
 * nothing is stored, kept falls back to the parameter that the value begins with. The telling
 * methods compare the stored value with the notes, so a later visit completes what was told
 * instead of taking it for a new event.
 */
#include "viewer/widgets/basic/displays/KeptDisplay.h"

#include "viewer/core/scene/OnceTold.h"
#include "viewer/widgets/basic/displays/StoredValue.h"

namespace tessarine::viewer {
namespace {

constexpr std::string_view kValue = "val";
constexpr const char* kOwnValue = "val_now";
constexpr const char* kTold = "2";
/// By an older game, which has not noted what it has told.
constexpr const char* kToldBefore = "1";
constexpr const char* kFound = "0";
constexpr const char* kChange = "_change";
constexpr const char* kRange = "_range";

// The fraction is cut, so marks 10.2 and 10.9 share the note "_told10". No display id is in it,
// which lets several displays of one value share the note.
std::string suffixFor(float mark) {
    return "_told" + std::to_string(truncateToInt(mark));
}

// Built anew at each call, so a change of the parameters that name the place takes effect at once.
StoredValue placeOf(const GObject& display) {
    return {display, StoredValue::Scope::Global};
}

} // namespace

std::string KeptDisplay::load(const std::string& suffix) const {
    const StoredValue place = placeOf(*this);
    return place ? place.load(suffix) : getParamStr(kOwnValue + suffix);
}

void KeptDisplay::save(const std::string& value, const std::string& suffix) {
    if (const StoredValue place = placeOf(*this))
        return place.save(value, suffix);
    noteOwnSetting(kOwnValue + suffix);
    params().setAttr(kOwnValue + suffix, value);
}

std::string KeptDisplay::kept() const {
    const std::string value = load();
    return value.empty() ? getParamStr(kValue, "0") : value;
}

void KeptDisplay::keep(const std::string& value) {
    save(value);
    m_taken = value;
}

// Follows the player along with the value, because isAnothers compares with the player followed
// here and hasNews with m_taken.
std::string KeptDisplay::takeKept() {
    (void)m_player.follow(engine());
    return m_taken = kept();
}

bool KeptDisplay::isAnothers() const {
    return placeOf(*this).isPlayers() && m_player.hasChanged(engine());
}

void KeptDisplay::forgetOwn() {
    params().removeAttr(kOwnValue);
    params().removeAttr(kOwnValue + ownSuffix());
    // The inner brackets make a string first, since two character pointers can't be added. For id
    // 7 the key is "val_now_range_told_by7".
    params().removeAttr(kOwnValue + (kRange + ownSuffix()));
}

bool KeptDisplay::isTold(float mark) const {
    // An older game has kept the object's own value where the designer's stood.
    const bool isReached = !load().empty() || getParamStr(kValue) != m_designedValue;
    // Any note counts as told, also the "0" that setFound leaves.
    return !isReached || !load(suffixFor(mark)).empty();
}

void KeptDisplay::setTold(float mark, bool told) {
    // Writes only when the answer changes: an existing note is left alone, and taking it back
    // stores an empty text, which reads as no note.
    if (load(suffixFor(mark)).empty() == told)
        save(told ? noteOf(mark, kTold) : "", suffixFor(mark));
}

std::string KeptDisplay::noteOf(float mark, const std::string& text) const {
    return (countsDown() ? ValueNote{.text = text, .most = mark} : ValueNote{.text = text, .least = mark}).toText();
}

std::string KeptDisplay::ownSuffix() const {
    return "_told_by" + std::to_string(id());
}

std::optional<float> KeptDisplay::toldUpTo() const {
    const std::optional<double> mark = parseNumber(load(ownSuffix()));
    return mark ? std::optional(static_cast<float>(*mark)) : std::nullopt;
}

void KeptDisplay::setToldUpTo(float mark) {
    // Without a stored value no mark has been reached, so nothing is noted. A missing note differs
    // from the mark and is written.
    if (!load().empty() && toldUpTo() != mark)
        save(formatNumber(mark), ownSuffix());
}

void KeptDisplay::setFound(float mark) {
    if (load(suffixFor(mark)).empty())
        save(noteOf(mark, kFound), suffixFor(mark));
}

void KeptDisplay::tellRest(float mark, std::string_view groups) {
    const std::string told = ValueNote::read(load(suffixFor(mark))).text;
    if (told != kTold && told != kToldBefore)
        return;
    // An older game has noted no limit.
    if (const std::string note = noteOf(mark, told); load(suffixFor(mark)) != note)
        save(note, suffixFor(mark));
    setToldUpTo(mark);
    engine().telling.during({.isAgain = told == kToldBefore}, [&] { OnceTold::of(*this).tellRest(*this, groups); });
}

void KeptDisplay::tellChange(std::string_view groups) {
    // Noted before telling, so that tellChangeElsewhere later finds the note equal to the stored
    // value and tells only the rest.
    save(kept(), kChange + ownSuffix());
    OnceTold::of(*this).tell(*this, groups);
}

void KeptDisplay::tellChangeElsewhere(std::string_view groups) {
    const std::string told = load(kChange + ownSuffix());
    // What it begins with is no change.
    if (load().empty() || (told.empty() && toFloat(load()) == toFloat(m_designedValue)))
        return;
    // With a note of 5 and a stored 8, the change came from elsewhere and is told in full; with 8
    // in both, only what is left is told.
    if (told == load())
        OnceTold::of(*this).tellRest(*this, groups);
    else
        tellChange(groups);
}

ValueNote KeptDisplay::noteRange(const ValueNote& range) {
    const std::string former = load(kRange + ownSuffix());
    // What it begins with has not been reached, and counts as noted.
    if (former.empty() && load().empty())
        return range;
    if (const std::string note = range.toText(); note != former)
        save(note, kRange + ownSuffix());
    return ValueNote::read(former);
}

std::string KeptDisplay::place() const {
    return placeOf(*this).name();
}

bool KeptDisplay::keeps(std::string_view) const {
    // Closing the game has it forget a value of its own.
    return placeOf(*this) || !engine().telling.isAgain || !load().empty();
}

bool KeptDisplay::stores(std::string_view path) const {
    return path == kValue && keeps({});
}

bool KeptDisplay::isAmount(std::string_view path, std::string_view state) const {
    return path == "new_val" || (path == "chVal" && state == "next") ||
           (path == "dval" && (state == "inc" || state == "dec"));
}

std::string KeptDisplay::getParam(std::string_view path) const {
    return path == kValue ? kept() : GObject::getParam(path);
}

// With a place in the options the parameter keeps its start value, and only the stored value
// changes.
void KeptDisplay::setParam(std::string_view path, std::string_view value) {
    if (path != kValue)
        return GObject::setParam(path, value);
    // Without a place in the options, new rounds begin with it too.
    if (!placeOf(*this))
        GObject::setParam(path, value);
    save(std::string(value));
}

} // namespace tessarine::viewer
