/*
 * Forwards the plug-in's C functions to one Cabinet that all of them share. RVP_Initialize
 * prepares the unloading before it touches the cabinet; after that the game polls for events,
 * takes them one by one and reports back its state, time and scores.
 */
#include "plugin/RVPPlugin.h"

#include "plugin/Unloading.h"
#include "plugin/cabinet/Cabinet.h"

#include <cstddef>

// The game may be built separately, so the layout is pinned: three integers take 12 bytes, eight
// texts of 20 take 160, and four single bytes bring it to 176.
static_assert(sizeof(RVPEvent) == 176);
static_assert(offsetof(RVPEvent, value) == 4 && offsetof(RVPEvent, value2) == 8);
static_assert(offsetof(RVPEvent, text1) == 12 && offsetof(RVPEvent, text2) == 32 && offsetof(RVPEvent, options) == 52);
static_assert(offsetof(RVPEvent, flag) == 172 && offsetof(RVPEvent, firstPlay) == 173);

namespace {

/// Goes, with its threads, when the library is unloaded or the game exits.
tessarine::plugin::Cabinet& cabinet() {
    // Built by the first call that needs it, not when the library is loaded.
    static tessarine::plugin::Cabinet instance;
    return instance;
}

} // namespace

void RVP_Initialize(bool offline, const char* pickValuesPath) {
    tessarine::plugin::prepareForUnloading();
    cabinet().initialize(offline, pickValuesPath);
}

int32_t RVP_Shutdown() {
    return cabinet().shutdown() ? 0 : 1;
}

int32_t RVP_IsThereEvent() {
    return cabinet().events().isEmpty() ? 0 : 1;
}

RVPEvent* RVP_GetNextEvent() {
    return &cabinet().events().takeNext();
}

int32_t RVP_GetState() {
    return cabinet().state();
}

void RVP_SetState(int32_t state) {
    cabinet().setState(state);
}

void RVP_EndGame() {
    cabinet().endGame();
}

void RVP_AddTimeToTimer(int32_t seconds) {
    cabinet().addTime(seconds);
}

void RVP_StopTimer(int32_t seconds) {
    cabinet().stopTime(seconds);
}

void RVP_ChangeCharacter(int32_t character) {
    cabinet().report("SelectedCharacter", character);
}

void RVP_CompletedDiagnostic(uint8_t code) {
    // The code widens to an int and is sent as digits: 7 gives the line "DiagnosticCompleted 7".
    cabinet().report("DiagnosticCompleted", code);
}

void RVP_ReceivedBonus() {
    cabinet().report("ReceivedBonus");
}

void RVP_UpdateLeaderboardScore(int32_t score) {
    cabinet().report("LeaderboardScore", score);
}

void RVP_UpdateScore(int32_t score) {
    cabinet().report("Score", score);
}
