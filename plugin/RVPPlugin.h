#pragma once

/* The scoring plug-in as a game sees it, in C or C++. Call every function on one thread. */

#include <stdbool.h>
#include <stdint.h>

#ifdef __cplusplus
extern "C" {
#endif

enum RVPEventType {
    RVP_EVENT_CASHOUT = 0,
    RVP_EVENT_TIME_REMAINING = 1,
    RVP_EVENT_DESIRED_VOLUME = 2,
    RVP_EVENT_SELECTED_CHARACTER = 3,
    RVP_EVENT_LOAD_MAP = 4,
    RVP_EVENT_GAME_START = 5,
    RVP_EVENT_GAME_STOP = 6,
    RVP_EVENT_HARD_RESET = 7
};

enum RVPGameState {
    RVP_STATE_WAITING = 0,
    RVP_STATE_CHARACTER_SELECT = 1,
    RVP_STATE_READY_TO_PLAY = 2,
    RVP_STATE_INFO = 3,
    RVP_STATE_PLAYING = 4
};

enum { RVP_TEXT_SIZE = 20, RVP_OPTION_COUNT = 6 };

/* Every byte that an event's type does not use is 0. Only a map uses more than `value`. */
typedef struct RVPEvent {
    int32_t type;
    int32_t value;
    int32_t value2;
    char text1[RVP_TEXT_SIZE];
    char text2[RVP_TEXT_SIZE];
    char options[RVP_OPTION_COUNT][RVP_TEXT_SIZE];
    uint8_t flag;
    uint8_t firstPlay;
    uint8_t reserved[2];
} RVPEvent;

/* Offline, the plug-in plays the server's part, with the map of the pick-values file or, for NULL, random ones. */
void RVP_Initialize(bool offline, const char* pickValuesPath);
/* 0, or 1 when the connection could not be shut down. */
int32_t RVP_Shutdown(void);

int32_t RVP_IsThereEvent(void);
/* Call it only while an event waits. The record is good until the next call. */
RVPEvent* RVP_GetNextEvent(void);

int32_t RVP_GetState(void);
void RVP_SetState(int32_t state);
void RVP_EndGame(void);
void RVP_AddTimeToTimer(int32_t seconds);
void RVP_StopTimer(int32_t seconds);

void RVP_ChangeCharacter(int32_t character);
void RVP_CompletedDiagnostic(uint8_t code);
void RVP_ReceivedBonus(void);
void RVP_UpdateLeaderboardScore(int32_t score);
void RVP_UpdateScore(int32_t score);

#ifdef __cplusplus
}
#endif
