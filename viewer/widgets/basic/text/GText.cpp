/*
 * Lays a text out into words on pages, or into letters along a path, and shows it as a machine of
 * states. Both reset and beginAnew lead to showFirstPage, which calls format and enters the first
 * state; from there timer leads through Beg, Open, Run, Pause, Wait and Close to End. Requests for
 * a state arrive in enterState, while type and nextWord record theirs directly to keep their place
 * in the page. The whole page is drawn while it is typed; typing moves only the second colour.
 * Changed values are noticed by follow, which lays the text out anew on the same page.
 */
#include "viewer/widgets/basic/text/GText.h"

#include "viewer/core/DrawScope.h"
#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/core/scene/OnceTold.h"
#include "viewer/media/fonts/DrawnText.h"
#include "viewer/media/fonts/IGFontManager.h"
#include "viewer/media/render/IGRender.h"
#include "viewer/media/resources/GResTxt.h"
#include "viewer/media/sound/ISoundManager.h"
#include "viewer/widgets/basic/Look.h"

#include <algorithm>
#include <limits>

namespace tessarine::viewer {
namespace {

constexpr int kVoiceFadeMs = 1000;
/// How long a page stays at least when its voice is missing, which would have told when it has been heard.
constexpr float kUnheardPageMs = 3000;
constexpr int kDefaultStrokeSize = 2;
constexpr int kDefaultBorderSize = 2;
constexpr std::uint32_t kDefaultColor1 = 0xFF5555FF;
constexpr std::uint32_t kDefaultColor2 = 0xFF000055;
constexpr std::uint32_t kDefaultBorderColor = 0xFF000000;
constexpr std::uint32_t kDefaultBorderedColor = 0xFFFFFFFF;
constexpr std::size_t kWholeWord = std::numeric_limits<std::size_t>::max();

/// The options are an object too, but a text means none of these by it.
bool isOfObject(std::string_view key) {
    constexpr std::string_view kFields[] = {"id", "type", "x", "y", "z", "w", "h"};
    return std::ranges::find(kFields, key) != std::end(kFields);
}

/// Puts values in the place of their names. What a value holds is no name.
std::string withValues(std::string_view text, std::span<const std::pair<std::string, std::string>> variables) {
    if (variables.empty())
        return std::string(text);
    const auto& [name, value] = variables.front();
    const auto others = variables.subspan(1);
    std::string result;
    // The first variable is put in here and the others only into the text around it, so a value is
    // not searched again. With A=B and B=1 the text "A B" becomes "B 1" and not "1 1". An empty
    // name would be found at 0 each time, and the loop would not end.
    for (auto at = text.find(name); !name.empty() && at != text.npos; at = text.find(name)) {
        result += withValues(text.substr(0, at), others) + value;
        text.remove_prefix(at + name.size());
    }
    return result + withValues(text, others);
}

} // namespace

StateNames GText::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Beg, "beg", "Hides it and shows it anew"},
        {State::Start, "start", "Starts from the first page, as at the start of the screen"},
        {State::Open, "open", "Fades it in"},
        {State::Run, "run", "Types the page letter by letter"},
        {State::Pause, "pause"},
        {State::Wait, "wait", "Shows the whole page"},
        {State::Next, "next", "Shows the next page. No page turns by itself until \"start\""},
        {State::Prev, "prev", "Shows the page before. No page turns by itself until \"start\""},
        {State::First, "first", "Shows the first page. No page turns by itself until \"start\""},
        {State::Last, "last", "Shows the last page. No page turns by itself until \"start\""},
        {State::Close, "close", "Fades it out"},
        {State::End, "end", "Hides it at once"},
        {State::UpdateSound, "update_snd", "Speaks the page's voice. No page turns by itself until \"wait\""},
        {State::Cross, "cross", "Crosses the text out. No page turns by itself until \"wait\""},
    };
    static_assert(inOrder(kStates));
    return kStates;
}

void GText::readParams() {
    m_fade = Fade(*this);
    m_wasVisible = visible;
    readStyle();
}

void GText::reset() {
    setSender(this);
    setAlpha(0);
    m_crossed = false;
    showFirstPage(State::Beg);
}

bool GText::needsReset() const {
    // Scripts show a text once more by showing it.
    return visible != m_wasVisible || isAnyGiven({"txtID", "sense", "txt", "state", "auto"}) ||
           ((is(State::Close) || is(State::End)) && GObject::needsReset());
}

void GText::readStyle() {
    m_font = getParamInt("fn");
    m_fontSize = readFontSize(*this);
    m_color1 = getParamColor("fc1", kDefaultColor1);
    m_color2 = getParamColor("fc2", kDefaultColor2);
    m_light = static_cast<Light>(std::clamp(getParamInt("light"), 0, static_cast<int>(Light::AllSoFar)));
    const auto time = [this](std::string_view key) { return static_cast<float>(getParamInt(key)); };
    m_tmBeg = time("tmBeg");
    m_tmShw = time("tmShw");
    m_tmCls = time("tmCls");
    m_tmLt = time("tmLt");
    m_tmWd = time("tmWd");
    m_tmSn = time("tmSn");
    m_strokeImage.setRes(getParamInt("crRes", kNoId));
    m_border.reset();
    if (const GData* border = params().findChild("effBorder")) {
        m_border = {border->getInt("bSize", kDefaultBorderSize),
                    IGColor::fromArgb(border->getHex("bCol", kDefaultBorderColor)),
                    IGColor::fromArgb(border->getHex("tCol", kDefaultBorderedColor))};
    }
}

void GText::readContent() {
    m_voices.clear();
    for (const GDataPtr& voice : params().findGroup("voice")) {
        // A negative id is skipped and leaves no gap: 5, -1, 7 gives the voice 7 to the second
        // page.
        if (const int sound = voice->getInt("id", kNoId); sound >= 0)
            m_voices.push_back(sound);
    }
    m_path.fromString(getParamStr("spl"));
}

void GText::readVariables() {
    for (const GDataPtr& variable : params().findGroup("var")) {
        GObject* source = getObject(variable->getInt("obj", kNoId));
        if (source && variable->has("nm") && variable->has("par"))
            setVariable(variable->getStr("nm"), source->ensureInit().getParam(variable->getStr("par")));
    }
}

void GText::enterInitialState(State fallback) {
    const std::string named = getParamStr("state");
    // Start is left to the fallback, since entering it calls beginAnew, which would come back here
    // without end.
    if (named.empty() || named == "beg" || named == "start" || named == "init")
        state(fallback);
    else
        state(named, sender());
    // A text that begins past its fade-in would never become visible, and one without it must not blink.
    const bool fadesIn = m_tmBeg > 0 || m_tmShw > 0;
    if (!fadesIn || (!is(State::Beg) && !is(State::Open)))
        setAlpha(m_fade.shownAlpha(*this));
}

void GText::showFirstPage(State fallback) {
    m_page = 0;
    m_autoAdvance = getParamBool("auto");
    stopVoice(kVoiceFadeMs);
    format();
    if (getParamBool("rnd") && m_layout.pageCount() > 1)
        m_page = engine().random.below(m_layout.pageCount());
    enterInitialState(fallback);
}

void GText::start() {
    if (begins())
        return beginAnew();
    goOn();
    // If the voice was over when the screen was left, sayToAll has set the channel to -1. A
    // channel here therefore means a voice that was cut short.
    if (m_voiceChannel >= 0)
        playVoice();
    GObject::start();
}

void GText::beginAnew() {
    ensureInit();
    showFirstPage(m_tmBeg == 0 ? State::Open : State::Beg);
    // A text whose first state is "run" skips the end of Open, where timer would start the voice.
    if (is(State::Run))
        playVoice();
    GObject::start();
}

void GText::goOn() {
    // The text itself may be another by now.
    format();
    m_page = std::min(m_page, lastPage());
    // Keeps the place in a page that is being typed as long as the new layout has it there. With a
    // page of words 4 to 9, word 6 stays and word 12 becomes 4.
    if (const TextLayout::Range page = m_layout.page(m_page); m_word < page.first || m_word >= page.end)
        m_word = page.first;
}

void GText::sayToAll(Broadcast message) {
    // What is cut short by leaving is said again at the return.
    if (message == Broadcast::Leave && !engine().isSoundPlaying(m_voiceChannel))
        m_voiceChannel = -1;
    GObject::sayToAll(message);
}

void GText::getResources(ResourceLists& lists) {
    GObject::getResources(lists);
    addImageParams(lists, {"crRes"});
}

void GText::setText(std::string_view text, Marks marks) {
    // The copy and the parameter must both be in place before setTextId, which lays the text out
    // at once. As isGiven compares them, a script that later changes "txt" or "txtID" turns the
    // text into an option or a row again.
    m_given = text;
    m_marks = marks;
    setParam("txt", text);
    setTextId(kNoId, getParamInt("sense"));
}

void GText::setTextId(int row, int sense) {
    setParamInt("txtID", row);
    setParamInt("sense", sense);
    setSender(this);
    beginAnew();
    // Overrides the first state that the parameters name: the first page is shown without fade-in,
    // delay or random choice, and does not turn by itself. For an empty text enterState ignores
    // the request.
    state(State::First);
}

void GText::setVariable(std::string_view name, std::string_view value) {
    const auto found = std::ranges::find(m_variables, name, &std::pair<std::string, std::string>::first);
    if (found != m_variables.end())
        found->second = value;
    else
        m_variables.emplace_back(name, value);
}

bool GText::isGiven() const {
    return m_given && getParamInt("txtID", kNoId) < 0 && getParamStr("txt") == *m_given;
}

std::string GText::sourceText() {
    if (isGiven())
        return *m_given;
    const int row = getParamInt("txtID", kNoId);
    const GResTxt* texts = row >= 0 ? engine().texts : nullptr;
    if (texts && texts->textIndex(row, 0) >= 0) {
        // A row of the table brings its own voices, one for each part, in place of those from
        // readContent. The parts end at the first negative index.
        m_voices.clear();
        for (int part = 0; texts->textIndex(row, part) >= 0; ++part)
            m_voices.push_back(texts->textIndex(row, part));
    }
    if (std::string text = texts ? texts->getText(row, getParamInt("sense")) : ""; !text.empty())
        return text;
    const std::string key = getParamStr("txt");
    const GOptions* options = key.empty() ? nullptr : engine().options();
    if (!options)
        return key;
    return options->getPlayerStr(key, isOfObject(key) ? key : options->getStr(key, key));
}

void GText::selectFont() const {
    IGFontManager& fonts = engine().fonts;
    fonts.select(m_font, m_fontSize);
    fonts.clearEffects();
    if (m_border)
        fonts.addEffect(*m_border);
}

std::string GText::currentText() {
    // Reads the sources first, so that each call sees their present values. A given text without
    // marks is shown letter for letter, with no names replaced.
    readVariables();
    const std::string text = sourceText();
    return isGiven() && m_marks == Marks::None ? text : withValues(text, m_variables);
}

std::string GText::sourceName() const {
    return getParamStr("txtID") + ' ' + getParamStr("sense") + ' ' + getParamStr("txt");
}

void GText::follow() {
    const bool showsValues = params().findChild("var") || getParamInt("txtID", kNoId) < 0;
    // Another text waits until it is asked for.
    if (showsValues && sourceName() == m_sourceName && currentText() != m_text)
        goOn();
}

void GText::format() {
    // Emptied first, so that an empty text leaves hasText false, which stops enterState and the
    // steps of timer.
    m_layout = {};
    m_letters.clear();
    m_sourceName = sourceName();
    // Must come before currentText, where a row of the table replaces these voices by its own.
    readContent();
    m_text = currentText();
    if (m_text.empty())
        return;

    // A longer text may have been shrunk to fit its path.
    m_fontSize = readFontSize(*this);
    selectFont();
    m_lineHeight = engine().fonts.getSize();
    // Fills either the letters or the layout. Along a path the layout has no words, so type finds
    // the page at its end and goes straight to Wait.
    if (m_path.count() > 1)
        layOutLetters(m_text);
    else
        layOutLines(m_text);
    engine().fonts.clearEffects();
    storeBounds();
}

void GText::layOutLines(const std::string& text) {
    const TextLayout::Style style{.size = {w, h},
                                  .margin = {getParamFloat("dx"), getParamFloat("dy")},
                                  .shift = {getParamFloat("shx"), getParamFloat("shy")},
                                  .pivot = {clip.getDx(), clip.getDy()},
                                  .lineHeight = m_lineHeight,
                                  .lineGap = getParamFloat("skip"),
                                  .horizontal = getParamStr("ha", "c"),
                                  .vertical = getParamStr("va", "c"),
                                  .marks = isGiven() ? m_marks : Marks::All};
    m_layout = TextLayout(text, style, engine().fonts);
}

void GText::layOutLetters(const std::string& text) {
    const auto measure = [this] {
        for (TextLetter& letter : m_letters)
            letter.width = engine().fonts.charWidth(letter.character);
    };
    for (const char32_t character : decodeUtf8(drawnText(text)))
        m_letters.push_back({character});
    measure();
    const float excess = placeOnSpline(m_letters, m_path, getParamBool("splPos"), getParamFloat("splLap"));
    if (excess > 1) {
        // The letters keep their places and shrink instead: a size of 30 with an excess of 1.5
        // becomes 20, and none falls below 1. As drawLetters centres each letter by its width,
        // they are measured again.
        m_fontSize = std::max(truncateToInt(m_fontSize / static_cast<double>(excess)), 1);
        selectFont();
        measure();
    }
}

void GText::storeBounds() {
    const GRectf bounds = m_layout.bounds(m_lineHeight);
    for (const auto& [key, value] : {std::pair{"textWidth", bounds.w},
                                     {"textHeight", bounds.h},
                                     {"textPivotX", bounds.centre().x},
                                     {"textPivotY", bounds.centre().y}})
        params().setValueFloat(key, value, value == std::trunc(value) ? 0 : 2);
}

void GText::enterState(int code) {
    const auto request = static_cast<State>(code);
    if (!hasText() || (request == State::Close && (is(State::Close) || is(State::End))))
        return;
    m_crossed = m_crossed || request == State::Cross;
    const bool isFading = is(State::Beg) || is(State::Open) || is(State::Close);
    // Worked out before recordState, while the former state can still be asked for. It relies on
    // the order of State: Beg, Start and Open come first and bring their own fade. A Run in the
    // middle of Open counts as cut short; a Close does not, as it fades by itself.
    const bool isCutShort = isFading && request > State::Open && request != State::Close && request != State::End;
    const bool isShownAgain = is(State::End) && (request == State::Run || request == State::Wait);
    // Nothing else would make a text visible whose fade is cut short, or which has faded out.
    if (isCutShort || isShownAgain)
        setAlpha(m_fade.shownAlpha(*this));
    if (request == State::Beg || request == State::Open)
        Fade::unhide(*this);
    // Comes before the switch, because beginAnew and showPage enter a state of their own. Done
    // afterwards, it would put Start or Next over that state, and timer has no step for these.
    recordState(code);
    m_lettersShown = 0;
    switch (request) {
    case State::Start:
        beginAnew();
        break;
    case State::Next:
    case State::Prev:
    case State::First:
    case State::Last:
        showPage(request);
        break;
    case State::End:
        stopVoice(getParamInt("fd", kVoiceFadeMs));
        break;
    case State::UpdateSound:
        playVoice();
        break;
    default:
        m_word = m_layout.page(m_page).first;
    }
}

int GText::pageFor(State request) {
    if (request == State::First || request == State::Last)
        return request == State::First ? 0 : lastPage();
    // The step is at least 1 and less than the page count, so the page differs from the present
    // one. Of 4 pages with page 2 shown, steps of 1 to 3 lead to 3, 0 or 1.
    if (getParamBool("rnd") && lastPage() > 0)
        return (m_page + 1 + engine().random.below(lastPage())) % m_layout.pageCount();
    return std::clamp(m_page + (request == State::Next ? 1 : -1), 0, lastPage());
}

void GText::showPage(State request) {
    const int former = std::exchange(m_page, pageFor(request));
    m_word = m_layout.page(m_page).first;
    m_autoAdvance = false;
    setAlpha(m_fade.shownAlpha(*this));
    if (request == State::Next || m_page != former)
        playVoice();
    recordState(State::Run);
}

void GText::timer(float dt) {
    m_wasVisible = visible;
    if (!visible || is(State::End))
        return;
    GObject::timer(dt);
    follow();
    if (!hasText())
        return;
    if (is(State::Beg) && stateTime >= m_tmBeg) {
        state(State::Open);
    } else if (is(State::Open) && stateTime >= m_tmShw) {
        setAlpha(m_fade.shownAlpha(*this));
        // Texts without a first state have always been silent here.
        if (getParamStr("state") == "beg")
            playVoice();
        else // Or the page would be gone at once.
            m_isUnheard = m_tmLt <= 0 && m_tmSn <= 0 && !m_voices.empty() && getParamInt("snd", 1) != 0;
        state(m_tmLt > 0 ? State::Run : State::Wait);
    } else if (is(State::Open)) {
        // The branch above takes a fade time of 0, so nothing is divided by zero here. With 400 ms
        // for the fade, 100 ms give a quarter of the full alpha.
        setAlpha(m_fade.shownAlpha(*this) * stateTime / m_tmShw);
    } else if (is(State::Run)) {
        type();
    } else if (is(State::Pause) && stateTime > m_tmWd) {
        nextWord();
    } else if (is(State::Wait) && (isScrolledAway || (parent() && !parent()->isInSight()))) {
        // The page waits for its reader.
        stateTime = 0;
    } else if (is(State::Wait) && m_autoAdvance && stateTime >= std::max(m_tmSn, m_isUnheard ? kUnheardPageMs : 0) &&
               !engine().isSoundPlaying(m_voiceChannel)) {
        // Reached when the voice is over and "tmSn" has passed. With a "tmSn" of 500, a page whose
        // voice is missing stays for 3000 ms.
        turnPage();
    } else if (is(State::Close)) {
        if (m_tmCls > 0 && alpha() > 0)
            setAlpha(m_fade.shownAlpha(*this) * (1 - stateTime / m_tmCls));
        if (stateTime > m_tmCls)
            state(State::End);
    }
}

void GText::type() {
    if (m_tmLt <= 0 || m_word >= m_layout.page(m_page).end) {
        state(State::Wait);
        return;
    }
    const std::size_t length = decodeUtf8(m_layout.words()[m_word].text).size();
    // Takes off the time of one letter after another and keeps the rest for the next tick, so that
    // no typing time is lost. For a word of 3 letters at 50 ms each, 120 ms give a count of 2 and
    // leave 20. The count stops one short of the length, because drawWords lights one letter more
    // than it.
    for (; stateTime >= m_tmLt; stateTime -= m_tmLt, ++m_lettersShown) {
        if (m_lettersShown + 1 >= length) {
            recordState(State::Pause);
            return;
        }
    }
}

void GText::nextWord() {
    m_lettersShown = 0;
    const bool more = m_word + 1 < m_layout.page(m_page).end;
    m_word += more ? 1 : 0;
    // Recorded directly: through state(), enterState would set m_word back to the first word, and
    // the page would be typed without end.
    recordState(more ? State::Run : State::Wait);
}

void GText::turnPage() {
    if (m_page < lastPage() || getParamBool("loop")) {
        m_page = m_page < lastPage() ? m_page + 1 : 0;
        playVoice();
        // Goes through enterState, which moves m_word to the first word of the page, so m_page
        // must be the new one by now.
        state(State::Run);
    } else if (m_tmCls >= 0) {
        state(State::Close);
        // Else a bar that has shown it would do so at each visit.
        OnceTold::of(*this).handOn(*this, "", true);
    }
}

void GText::playVoice() {
    // Also clears m_isUnheard, so that a page without a voice, or with its sound switched off,
    // does not wait for one.
    stopVoice(kVoiceFadeMs);
    if (getParamInt("snd", 1) == 0 || m_page >= std::ssize(m_voices))
        return;
    if (engine().sound) {
        // The text itself fades its voice out when it ends.
        const auto isSeen = [text = Handle<GText>(this)] {
            const GObject* around = text ? text->parent() : nullptr;
            // A text that is gone, hidden or on another screen counts as unseen. The handle is
            // tested because the sound may outlive the text.
            return around && around->isInSight() && text->isVisible() &&
                   text->getRoot().id() == text->engine().navigation.currentScreenId;
        };
        m_voiceChannel = engine().sound->playSound(m_voices[static_cast<std::size_t>(m_page)],
                                                   {.category = SoundCategory::Voice, .waits = true, .isSeen = isSeen});
    }
    m_isUnheard = !engine().isSoundPlaying(m_voiceChannel);
}

void GText::stopVoice(int fadeMs) {
    engine().stopSoundChannel(std::exchange(m_voiceChannel, -1), fadeMs);
    m_isUnheard = false;
}

void GText::draw(IGRender& render) {
    if (!visible || (is(State::Beg) && m_tmBeg > 0) || is(State::End))
        return;
    // A table fills its one row anew for each cell.
    follow();
    const DrawScope scope(render, *this);
    clip.draw(render);
    if (hasText()) {
        selectFont();
        render.setColor(m_color1);
        drawWords(render);
        drawLetters(render);
        if (m_crossed)
            drawStrokes(render);
        render.clearTextEffects();
    }
    GObject::draw(render);
}

void GText::drawWords(IGRender& render) const {
    const bool typing = is(State::Run) || is(State::Pause);
    // AllSoFar lights the whole page outside typing, so a page that is still to be faded in or
    // typed is held back here.
    const bool isComing = (is(State::Beg) || is(State::Open)) && (m_tmBeg > 0 || m_tmShw > 0 || m_tmLt > 0);
    const TextLayout::Range page = m_layout.page(m_page);
    // Each word of the page is drawn, lit or not. With AllSoFar, word 2 being typed and a count of
    // 1, words 0 and 1 are lit whole, word 2 has two lit letters and the rest have none.
    for (std::size_t i = page.first; i < page.end; ++i) {
        const TextLayout::Word& word = m_layout.words()[i];
        std::size_t lit = 0;
        if (typing && i == m_word && m_light != Light::None)
            lit = m_light == Light::Word ? kWholeWord : m_lettersShown + 1;
        else if (m_light == Light::AllSoFar && (typing ? i < m_word : !isComing))
            lit = kWholeWord;
        drawWord(render, word, lit);
    }
}

void GText::drawWord(IGRender& render, const TextLayout::Word& word, std::size_t lit) const {
    const std::size_t length = decodeUtf8(word.text).size();
    lit = std::min(lit, length);
    // A word read from the right is lit from its right end. With 2 of 5 letters lit, its left part
    // has 3 letters in the first colour; read from the left, it has 2 in the second.
    const std::string_view left = utf8Prefix(word.text, word.fromRight ? length - lit : lit);
    const std::string_view right = std::string_view(word.text).substr(left.size());
    if (!left.empty()) {
        render.setColor(word.fromRight ? m_color1 : m_color2);
        render.drawText(markedAsDrawn(left), word.pos.x, word.pos.y);
    }
    if (!right.empty()) {
        render.setColor(word.fromRight ? m_color2 : m_color1);
        const std::string drawn = markedAsDrawn(right);
        // Set against the right edge of the word, so that the word keeps its width even if its
        // parts, measured alone, do not add up to it.
        render.drawText(drawn, word.pos.x + (left.empty() ? 0 : word.width - render.textWidth(drawn)), word.pos.y);
    }
}

void GText::drawLetters(IGRender& render) const {
    for (const TextLetter& letter : m_letters) {
        const DrawScope own(render);
        render.translate(letter.pos.x, letter.pos.y);
        render.rotate(letter.angle);
        render.drawText(encodeUtf8({&letter.character, 1}), -letter.width / 2, 0);
    }
}

void GText::drawStrokes(IGRender& render) const {
    const GVec2f shift{getParamFloat("shCrX"), getParamFloat("shCrY")};
    const float thickness = getParamFloat("str_s", kDefaultStrokeSize);
    for (const TextLayout::Range line : m_layout.lines()) {
        const GRectf extent = m_layout.extent(line);
        // The shift moves the left end and leaves the right one at the end of the line: from 10
        // with a width of 100, a shift of 5 gives 15 to 110.
        const GRectf stroke{extent.x + shift.x, extent.y + shift.y - thickness / 2, extent.w - shift.x, thickness};
        if (m_strokeImage.w() <= 0) {
            render.setRGB(m_color1);
            render.drawStateRect(stroke.x, stroke.y, stroke.w, stroke.h);
            continue;
        }
        const DrawScope own(render);
        render.translate(stroke.centre().x, stroke.centre().y);
        render.scale(stroke.w / m_strokeImage.w(), 1);
        render.translate(m_strokeImage.getDx() - m_strokeImage.w() / 2, m_strokeImage.getDy() - m_strokeImage.h() / 2);
        m_strokeImage.draw(render);
    }
}

} // namespace tessarine::viewer
