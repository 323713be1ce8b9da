/*
 * Paints in two passes, all cells first and then the letters, so that no cell image covers a
 * letter on its way. What is chosen, held or busy is read from the field on each draw. The painter
 * itself keeps only the font, border and looks from its constructor, and a word's type picks the
 * look for both passes.
 */
#include "viewer/games/words/WordPainter.h"

#include "viewer/core/DrawScope.h"
#include "viewer/games/words/WordField.h"
#include "viewer/media/render/IGRender.h"

#include <algorithm>
#include <numeric>

namespace tessarine::viewer::words {

WordPainter::WordPainter(const GObject& game)
    : m_font(game.getParamInt("font_id")),
      m_fontSize(game.getParamInt("font_size", 16)), m_border{game.getParamInt("border_size", 1),
                                                              game.getParamColor("border_color", 0x66000000),
                                                              game.getParamColor("font_color", kBlack.argb())} {
    // Parameters count from 1, so "cell1" and "cell1_color" end up at index 0. lookOf needs all
    // kLooks entries.
    for (int number = 1; number <= kLooks; ++number) {
        const std::string key = "cell" + std::to_string(number);
        m_looks.push_back({GClip(game.engine().images), game.getParamColor(key + "_color", 0xFF333333)});
        m_looks.back().image.setRes(game.getParamInt(key, kNoId));
    }
}

float WordPainter::Look::scaleFor(float cellSide) const {
    // The longer side decides: 80 by 60 in a cell of 40 gives 0.5, while 20 by 20 stays at 1. An
    // image without size also gives 1, which avoids a division by zero.
    const float imageSide = std::max(image.w(), image.h());
    return imageSide > 0 ? std::min(cellSide / imageSide, 1.0F) : 1;
}

const WordPainter::Look& WordPainter::lookOf(const WordField& field, LetterId letter) const {
    const WordGrid& grid = field.rules().grid();
    // Type 1 gives 0, type 8 gives 7 and type 9 begins again at 0. Adding kLooks keeps type 0 from
    // yielding -1.
    return m_looks[(grid.words[grid.letters[letter].word].type - 1 + kLooks) % kLooks];
}

void WordPainter::draw(IGRender& render, const WordField& field) const {
    const std::vector<Letter>& letters = field.rules().grid().letters;
    std::vector<LetterId> order(letters.size());
    std::iota(order.begin(), order.end(), 0);
    for (const LetterId letter : order)
        drawCell(render, field, letter);

    const std::optional<LetterId> held = field.held();
    // What sorts last is painted on top: the held letter, below it the rest of its word, and among
    // equals busy letters above still ones.
    std::ranges::stable_sort(order, {}, [&](LetterId letter) {
        return std::tuple(held == letter, held && letters[*held].word == letters[letter].word,
                          field.machine(letter).isBusy());
    });
    render.setFont(m_font);
    render.setFontSize(m_fontSize);
    for (const LetterId letter : order)
        drawLetter(render, field, letter);
}

void WordPainter::drawCell(IGRender& render, const WordField& field, LetterId letter) const {
    constexpr float kChosenAlpha = 0.5F;
    const LetterMachine& machine = field.machine(letter);
    const Look& look = lookOf(field, letter);
    const GVec2f centre = field.centreOf(letter);
    const float scale = look.scaleFor(field.cellSide());
    const DrawScope scope(render);
    render.translate(centre.x, centre.y);
    render.scale(scale, scale);
    if ((machine.isChosen() || field.dropTarget() == letter) && !machine.isHint)
        render.setAlpha(render.alpha() * kChosenAlpha);
    look.image.draw(render);
}

void WordPainter::drawLetter(IGRender& render, const WordField& field, LetterId letter) const {
    const LetterMachine& machine = field.machine(letter);
    if (!machine.visible)
        return;
    const WordGrid& grid = field.rules().grid();
    const Look& look = lookOf(field, letter);
    // A copy, because the text colour differs by letter: clues, solved words and letters in mode
    // Correct take the look's colour.
    IGTextEffectBorder border = m_border;
    if (!grid.isInPlay(letter) || machine.mode() == LetterMachine::Mode::Correct)
        border.textColor = look.clueColor;
    const std::string text = encodeUtf8({&grid.letters[letter].character, 1});
    const float scale = look.scaleFor(field.cellSide());

    const DrawScope scope(render, machine);
    render.scale(scale, scale);
    render.setColor(border.textColor);
    render.addTextEffect(border);
    render.drawText(text, -render.textWidth(text) / 2, 0);
    render.clearTextEffects();
}

} // namespace tessarine::viewer::words
