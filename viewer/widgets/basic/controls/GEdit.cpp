/*
 * Edits and draws one line of text, held as Unicode characters rather than bytes. The engine's
 * singletons.edit points to the object that has the keyboard, while m_hasControl marks a field
 * that has already been set up since it came into sight; refreshControl reconciles the two on each
 * timer tick. New text reaches m_text through store, which filters it, limits the caret, publishes
 * the "text" parameter and fires the state objects. caretOffset and textLeft measure with the font
 * selected at the time, so selectFont has to run before them.
 */
#include "viewer/widgets/basic/controls/GEdit.h"

#include "common/bidi/WritingOrder.h"
#include "viewer/core/CutScope.h"
#include "viewer/core/DrawScope.h"
#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/core/services/ObjectInterfaces.h"
#include "viewer/media/fonts/DrawnText.h"
#include "viewer/media/fonts/IGFontManager.h"
#include "viewer/media/render/IGRender.h"
#include "viewer/widgets/basic/Look.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

constexpr int kDefaultFontSize = 18;
constexpr int kDefaultMaxChars = 50;
// Also serves setText as a caret position beyond the text, which store pulls back to its end.
constexpr std::size_t kMostChars = 1024;
// Dropped from typed and stored text alike. The space is not among them.
constexpr std::u32string_view kRefused = UR"set(~!@#$%^&*()_+{}:"|<>?-=[];'\,./)set";
constexpr float kPadding = 4;
constexpr float kCaretWidth = 1.5F;
/// As a multiple of the height of the capitals.
constexpr float kCaretHeight = 1.5F;
constexpr float kBlinkPeriodMs = 1000;

const GObject* tableAround(const GObject& field) {
    const GObject* around = field.parent();
    while (around && !dynamic_cast<const ITextList*>(around))
        around = around->parent();
    return around;
}

/// The player may turn the wheel back to it.
bool isInRowOutOfSight(const GObject& field) {
    // Finds the nearest object, from the field upward, that is scrolled away, and asks whether its
    // parent is in sight.
    const GObject* row = &field;
    while (row && !row->isScrolledAway)
        row = row->parent();
    return row && row->parent() && row->parent()->isInSight();
}

} // namespace

StateNames GEdit::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Idle, "idle"},
        {State::Default, "default", "Clears the text as soon as the player edits it"},
        {State::Edit, "edit", "Keeps the text when the player edits it"},
        {State::Error, "error"},
        {State::Show, "show", "Shows it"},
        {State::Hide, "hide", "Hides it"},
    };
    static_assert(inOrder(kStates));
    return kStates;
}

void GEdit::readParams() {
    m_font = getParamInt("fn", hasParams() ? 1 : 0);
    m_fontSize = readFontSize(*this, hasParams() ? kDefaultFontSize : kLabelFontSize);
    const int row = getParamInt("txtID", kNoId);
    m_defaultText = row >= 0 ? engine().getText(row) : getParamStr("txt");
    m_textColor = IGColor::fromRgb(getParamHex("fc_n", kBlack.argb()));
    m_backgroundColor = IGColor::fromRgb(getParamHex("bc_n", kWhite.argb()));
    m_align = static_cast<Align>(getParamInt("alH"));
    m_maxChars = getParamInt("maxCh", kDefaultMaxChars);
}

void GEdit::start() {
    // createControl takes the keyboard from whoever holds it, so of several fields in sight the
    // last to start ends up with it.
    if (isInSight())
        createControl();
    GObject::start();
}

void GEdit::getResources(ResourceLists& lists) {
    GObject::getResources(lists);
    addImageParams(lists, {"res_n", "res_err"});
}

bool GEdit::hasKeyboard() const {
    return engine().singletons.edit.get() == this;
}

void GEdit::releaseKeyboard() {
    if (hasKeyboard())
        engine().singletons.edit = nullptr;
}

void GEdit::createControl() {
    m_hasControl = true;
    engine().singletons.edit = this;
    // Stores the same text again to publish the parameter and fire the empty or full objects.
    store(m_text);
}

// A field out of sight loses its mark, so that it is set up again on its return. One that comes
// into sight takes the keyboard, unless it lies in a text list and another object still in use has
// it. A field already set up takes over from a hidden one.
void GEdit::refreshControl() {
    GObject* holder = engine().singletons.edit;
    const bool isHidden = holder && !holder->isInSight() && !isInRowOutOfSight(*holder);
    auto* hidden = isHidden ? holder->as<GEdit>() : nullptr;
    if (!isInSight()) {
        m_hasControl = false;
    } else if (!m_hasControl && holder && holder != this && !isHidden && tableAround(*this)) {
        // It has only been scrolled into view, while the player types in another row.
        m_hasControl = true;
    } else if (!m_hasControl) {
        createControl();
    } else if (hidden) {
        // It gets the keyboard back when it is shown again.
        hidden->m_hasControl = false;
        engine().singletons.edit = this;
    }
}

void GEdit::enterState(int code) {
    const auto entered = static_cast<State>(code);
    // Show and Hide are not recorded, so a field that returns still knows whether its text is a
    // default to be cleared.
    if (entered != State::Show && entered != State::Hide)
        return recordState(code);
    visible = entered == State::Show;
    refreshControl();
}

void GEdit::sayToAll(Broadcast message) {
    if (message == Broadcast::Leave) {
        m_hasControl = false;
        releaseKeyboard();
    }
    GObject::sayToAll(message);
}

void GEdit::setText(const std::string& text, Origin origin) {
    state(origin == Origin::Generated ? State::Default : State::Edit);
    m_caret = kMostChars;
    store(decodeUtf8(text));
}

// The length is cut first, so leading spaces count towards the limit: with 3 allowed, two spaces
// and "ab" become two spaces and "a", and then "a". Text of nothing but spaces ends up empty, and
// a limit of zero or less leaves kMostChars in force.
std::u32string GEdit::kept(std::u32string text) const {
    text.resize(
        std::min({text.size(), kMostChars, m_maxChars > 0 ? static_cast<std::size_t>(m_maxChars) : kMostChars}));
    text.erase(0, text.find_first_not_of(U' '));
    std::erase_if(text, [](char32_t character) { return kRefused.find(character) != kRefused.npos; });
    return text;
}

void GEdit::store(const std::u32string& text) {
    m_text = kept(text);
    m_caret = std::min(m_caret, m_text.size());
    // Restarts the blink, so the caret shows right after a change.
    m_blinkTime = 0;
    // The objects that are told next may read it.
    setParam("text", getText());
    setStateObjects(m_text.empty() ? "empty_st" : "full_st");
}

void GEdit::beginEditing() {
    // setText moves the field to Edit, so later keystrokes no longer clear it.
    if (is(State::Default))
        setText({}, Origin::Stored);
}

void GEdit::type(std::string_view keystrokes) {
    for (const char32_t character : decodeUtf8(keystrokes)) {
        // Enter does not begin editing, so a default text can be confirmed as it stands.
        if (character == kEnter) {
            onEnter();
            continue;
        }
        beginEditing();
        std::u32string text = m_text;
        // Refused characters are skipped here because kept would remove them after the caret had
        // moved on. In a full field the last character drops off: with 3 allowed, "x" typed at
        // caret 1 of "abc" leaves "axb" and caret 2.
        if (character == kBackspace && m_caret > 0)
            text.erase(--m_caret, 1);
        else if (character >= U' ' && kRefused.find(character) == kRefused.npos)
            text.insert(m_caret++, 1, character);
        state(State::Edit);
        store(text);
    }
}

void GEdit::onEnter() {
    if (params().has("tkey") && engine().options())
        engine().options()->setPlayerStr(getParamStr("tkey"), getText());
    setStateObjects("enter_st");
}

bool GEdit::mouseDn(const PointerEvent& event) {
    const GVec2f point = globalToLocal(event.pos);
    if (!takesInput() || !hitTest(point))
        return false;
    engine().singletons.edit = this;
    // May clear the text, so it comes before the measuring.
    beginEditing();
    selectFont();
    // Must be read before m_caret is reset, because textLeft scrolls a long text by the caret.
    const float offset = point.x - textLeft();
    const auto distance = [&](std::size_t caret) { return std::abs(caretOffset(caret) - offset); };
    m_caret = 0;
    // Tries each position in turn, since offsets need not grow with the caret in text that runs
    // from the right. A tie keeps the earlier position.
    for (std::size_t caret = 1; caret <= m_text.size(); ++caret)
        m_caret = distance(caret) < distance(m_caret) ? caret : m_caret;
    return keepsInput();
}

void GEdit::timer(float dt) {
    refreshControl();
    m_blinkTime = std::fmod(m_blinkTime + dt, kBlinkPeriodMs);
    GObject::timer(dt);
}

void GEdit::selectFont() const {
    engine().fonts.select(m_font, m_fontSize);
}

float GEdit::caretOffset(std::size_t caret) const {
    // Kerning may draw a letter into the room of the one before it.
    const auto startOf = [this](const std::u32string& drawn, std::size_t letter) {
        IGFontManager& fonts = engine().fonts;
        // The start of a letter is the width up to its end less its own width: if "AV" is drawn 18
        // wide and "V" alone takes 10, "V" starts at 8.
        return fonts.drawnWidth(markedAsDrawn(encodeUtf8(drawn.substr(0, letter + 1)))) -
               fonts.textWidth(markedAsDrawn(encodeUtf8(drawn.substr(letter, 1))));
    };
    // With the caret at the end, the letter is empty and the start is the full drawn width. A
    // caret beyond the end would make substr throw, which the limit in store prevents.
    if (!runsFromRight(m_text))
        return startOf(m_text, caret);
    // Behind the letter before it, or else before the first. Two letters may be drawn as one, in the second's place.
    const DrawnLine line = drawnLine(m_text);
    const std::size_t letter = caret > 0 ? caret - 1 : 0;
    std::size_t place = 0;
    // Looks for the drawn place with the smallest source that is not before the letter, so a
    // letter merged into the next one finds the joint shape.
    for (std::size_t i = 1; i < line.sources.size(); ++i) {
        if (line.sources[i] >= letter && (line.sources[place] < letter || line.sources[i] < line.sources[place]))
            place = i;
    }
    // Behind a letter means its right edge, or its left edge if it runs from the right; before the
    // first letter it is the other way round. The right edge is where the next place starts, hence
    // the 1.
    return startOf(line.text, place + ((caret > 0) != line.fromRight[place] ? 1 : 0));
}

float GEdit::textLeft() const {
    const float room = w - 2 * kPadding;
    const float spare = room - engine().fonts.drawnWidth(getText());
    // A text too long for the field ignores its alignment and shifts just enough to show the
    // caret: with room for 100 and the caret at 130, it starts at 4 - 30 = -26, which puts the
    // caret at 104.
    if (spare < 0)
        return kPadding + std::min(room - caretOffset(m_caret), 0.0F);
    if (m_align == Align::Usual || m_align == Align::Centre)
        return kPadding + spare / 2;
    return kPadding + (m_align == Align::Right ? spare : 0);
}

void GEdit::draw(IGRender& render) {
    if (!visible)
        return;
    const DrawScope scope(render, *this);
    // Keeps a text that is scrolled or too long inside the field.
    const CutScope cut(render, Cut::Box, {0, 0, w, h});
    render.setRGB(m_backgroundColor);
    render.drawStateRect(0, 0, w, h);
    selectFont();
    const float left = textLeft();
    render.setColor(m_textColor);
    render.drawText(getText(), left, h / 2);
    // The caret shows for the first 500 ms of each period of 1000.
    if (hasKeyboard() && m_blinkTime < kBlinkPeriodMs / 2) {
        const float height = kCaretHeight * static_cast<float>(m_fontSize);
        render.setRGB(m_textColor);
        render.drawStateRect(left + caretOffset(m_caret), (h - height) / 2, kCaretWidth, height);
    }
}

} // namespace tessarine::viewer
