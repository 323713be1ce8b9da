/*
 * Chooses and plays the sounds for what happens on a board. Ids come from lists by token number or
 * chain position, or from single parameters. Landing is the one sound with a memory: the start of
 * a fall arms it, and the first step that counts as a landing plays it and disarms it.
 */
#include "viewer/games/match3/board/BoardSounds.h"

#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/media/sound/ISoundManager.h"

namespace tessarine::viewer::match3 {

void BoardSounds::read(const GData& params) {
    m_removals = IdList(params, "toksnddel", "snd");
    m_births = IdList(params, "toksnddel", "snd2");
    m_selections = m_style.showsChain ? IdList(params, "toksndsel", "snd") : IdList();
    m_select = params.getInt("sndp", kNoId);
    m_swap = params.getInt("sndm", kNoId);
    m_swapBack = params.getInt("sndb", kNoId);
    m_land = params.getInt("sndd", kNoId);
}

void BoardSounds::select(int position) const {
    // A position without an entry falls back to the common selection sound. Without a chain style
    // the list is empty, so that sound serves for all positions.
    m_engine.playSound(m_selections.at(position).value_or(m_select));
}

void BoardSounds::swap() const {
    m_engine.playSound(m_swap);
}

void BoardSounds::swapBack() const {
    m_engine.playSound(m_swapBack);
}

void BoardSounds::remove(int number) const {
    const int sound = m_removals.at(number).value_or(kNoId);
    // Tokens removed together often share a sound. Unless the style lets sounds overlap, one that
    // is still playing is not started again.
    if (sound >= 0 && m_engine.sound && (m_style.soundsOverlap || !m_engine.sound->isSoundFilePlaying(sound)))
        m_engine.playSound(sound);
}

void BoardSounds::commit() const {
    m_engine.playSound(m_removals.at(0).value_or(kNoId));
}

void BoardSounds::bear(int number) const {
    m_engine.playSound(m_births.at(number).value_or(kNoId));
}

void BoardSounds::land(bool atRest, bool pastFirstCell) {
    const bool isEarly = pastFirstCell && m_style.landing == Style::Landing::AfterFirstCell;
    // Called on each step of a slide, so without the flag the sound would repeat on each step at
    // rest.
    if (!m_isFalling || m_style.landing == Style::Landing::Silent || !(atRest || isEarly))
        return;
    m_isFalling = false;
    if (isEarly)
        consoleLog("%d Znamenie!", static_cast<int>(m_engine.clock.now()));
    m_engine.playSound(m_land);
}

} // namespace tessarine::viewer::match3
