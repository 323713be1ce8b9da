#pragma once

// Amazon GameCircle: the player, achievements, leaderboards and Whispersync data.

#include "extensions/glue/s3eTypes.h"

/// The two overlays, the initialisation and the Whispersync status carry a number in place of the pointer, and the
/// alias and the id a text. Each of the others has its record below.
enum extGameCircleCallback : int32 {
    EXT_GAMECIRCLE_INITIALIZATION = 0,
    EXT_GAMECIRCLE_PLAYER_ALIAS = 1,
    EXT_GAMECIRCLE_PLAYER_ID = 2,
    EXT_GAMECIRCLE_ACHIEVEMENTS_OVERLAY = 3,
    EXT_GAMECIRCLE_ACHIEVEMENT_UPDATE_PROGRESS = 4,
    EXT_GAMECIRCLE_GET_ACHIEVEMENTS = 5,
    EXT_GAMECIRCLE_GET_LEADERBOARDS = 6,
    EXT_GAMECIRCLE_LEADERBOARD_OVERLAY = 7,
    EXT_GAMECIRCLE_LEADERBOARD_SUBMIT_SCORE = 8,
    EXT_GAMECIRCLE_ALL_SCORES = 9,
    EXT_GAMECIRCLE_LOCAL_PLAYER_SCORE = 10,
    EXT_GAMECIRCLE_WHISPERSYNC_STATUS = 11,
    EXT_GAMECIRCLE_WHISPERSYNC_KEYS = 12,
    EXT_GAMECIRCLE_WHISPERSYNC_DATA_LIST = 13,
    EXT_GAMECIRCLE_CALLBACK_MAX = 14
};

enum extGameCirclePopUpLocation : int32 {
    EXT_GAMECIRCLE_LOCATION_BOTTOM_CENTER = 0,
    EXT_GAMECIRCLE_LOCATION_BOTTOM_LEFT = 1,
    EXT_GAMECIRCLE_LOCATION_BOTTOM_RIGHT = 2,
    EXT_GAMECIRCLE_LOCATION_TOP_CENTER = 3,
    EXT_GAMECIRCLE_LOCATION_TOP_LEFT = 4,
    EXT_GAMECIRCLE_LOCATION_TOP_RIGHT = 5,
    EXT_GAMECIRCLE_LOCATION_MAX = 6
};

enum extGameCircleLeaderboardFilter : int32 {
    EXT_GAMECIRCLE_FILTER_FRIENDS_ALL_TIME = 0,
    EXT_GAMECIRCLE_FILTER_GLOBAL_ALL_TIME = 1,
    EXT_GAMECIRCLE_FILTER_GLOBAL_DAY = 2,
    EXT_GAMECIRCLE_FILTER_GLOBAL_WEEK = 3,
    EXT_GAMECIRCLE_FILTER_MAX = 4
};

enum extGameCircleGameDataMapType : int32 {
    S3E_GAMEDATA_ACCUMULATING_NUMBER = 0,
    S3E_GAMEDATA_HIGHEST_NUMBER = 1,
    S3E_GAMEDATA_HIGH_NUMBER_LIST = 2,
    S3E_GAMEDATA_LATEST_NUMBER = 3,
    S3E_GAMEDATA_LATEST_NUMBER_LIST = 4,
    S3E_GAMEDATA_LATEST_STRING = 5,
    S3E_GAMEDATA_LATEST_STRING_LIST = 6,
    S3E_GAMEDATA_LOW_NUMBER_LIST = 7,
    S3E_GAMEDATA_LOWEST_NUMBER = 8,
    S3E_GAMEDATA_STRING_SET = 9,
    S3E_GAMEDATA_MAX = 10
};

enum extGameCircleStatus : int32 {
    EXT_GAMECIRCLE_INITIALIZING = 0,
    EXT_GAMECIRCLE_CANNOT_INITIALIZE = 1,
    EXT_GAMECIRCLE_SERVICE_CONNECTED = 2,
    EXT_GAMECIRCLE_NOT_AUTHORIZED = 7,
    EXT_GAMECIRCLE_NOT_AUTHENTICATED = 9,
    EXT_GAMECIRCLE_STATUS_MAX = 10
};

struct extGameCircleAchievementUpdateResult {
    s3eResult m_Result;
    bool m_NewlyUnlocked;
};

struct extGameCircleAchievement {
    char* m_DateUnlocked;
    char* m_Description;
    char* m_ID;
    char* m_ImageURL;
    int32 m_PointValue;
    int32 m_Position;
    float m_Progress;
    char* m_Title;
    bool m_Hidden;
    bool m_Unlocked;
};

struct extGameCircleAchievementList {
    int32 m_Count;
    extGameCircleAchievement* m_AchievementsList;
};

struct extGameCircleLeaderboard {
    char* m_Name;
    char* m_DisplayText;
    char* m_ID;
    char* m_ImageURL;
};

struct extGameCircleLeaderboardList {
    int32 m_Count;
    extGameCircleLeaderboard* m_LeaderboardsList;
};

/// An entry for each filter.
struct extGameCircleLeaderboardSubmitScoreResponse {
    bool m_RankImproved[EXT_GAMECIRCLE_FILTER_MAX];
    int32 m_Rank[EXT_GAMECIRCLE_FILTER_MAX];
};

struct extGameCircleLeaderboardScore {
    int32 m_Score;
    int32 m_Rank;
    char* m_PlayerAlias;
};

struct extGameCircleLeaderboardScores {
    int32 m_NumScores;
    extGameCircleLeaderboardScore* m_Scores;
};

struct extGameCircleLeaderboardLocalPlayerScore {
    int32 m_Score;
    int32 m_Rank;
};

struct extGameCircleGameDataMapKeys {
    int32 m_Count;
    char** m_Keys;
};

/// The items are texts for a string list or set, and doubles for any other type.
struct extGameCircleWhispersyncDataList {
    extGameCircleGameDataMapType m_Type;
    int32 m_Count;
    void* m_Items;
};

/// The slots, in the order in which the host gets them.
struct extGameCircleFunctions {
    s3eResult (*extGameCircleRegister)(extGameCircleCallback cbid, s3eCallback fn, void* userData);
    s3eResult (*extGameCircleUnRegister)(extGameCircleCallback cbid, s3eCallback fn);
    void (*extGameCircleInitialize)(int requestedFeatures);
    void (*extGameCircleTerminate)();
    bool (*extGameCircleIsReady)();
    void (*extGameCircleShowSignInPage)();
    void (*extGameCircleGetPlayerAlias)();
    void (*extGameCircleGetPlayerID)();
    void (*extGameCircleShowAchievementsOverlay)();
    void (*extGameCircleUpdateAchievementProgress)(const char* achievementID, int percentComplete);
    void (*extGameCircleGetAllAchievements)();
    void (*extGameCircleGetAchievement)(const char* achievementID);
    void (*extGameCircleSetPopUpLocation)(extGameCirclePopUpLocation location);
    void (*extGameCircleShowLeaderboardOverlay)(const char* leaderboardID);
    void (*extGameCircleGetLeaderboardsList)();
    void (*extGameCircleSubmitScore)(const char* leaderboardID, int score);
    void (*extGameCircleGetScores)(const char* leaderboardID, extGameCircleLeaderboardFilter filter);
    void (*extGameCircleGetLocalPlayerScore)(const char* leaderboardID, extGameCircleLeaderboardFilter filter);
    void (*extGameCircleWhispersyncFlush)();
    void (*extGameCircleWhispersyncSynchronize)();
    void (*extGameCircleWhispersyncGetKeys)(extGameCircleGameDataMapType type);
    void (*extGameCircleWhispersyncSetAccumulatingNumber)(const char* name, double* value);
    void (*extGameCircleWhispersyncSetHighestNumber)(const char* name, double* value);
    void (*extGameCircleWhispersyncSetHighNumberList)(const char* name, double* value);
    void (*extGameCircleWhispersyncSetLatestNumber)(const char* name, double* value);
    void (*extGameCircleWhispersyncSetLatestNumberList)(const char* name, double* value);
    void (*extGameCircleWhispersyncSetLatestString)(const char* name, const char* value);
    void (*extGameCircleWhispersyncSetLatestStringList)(const char* name, const char* value);
    void (*extGameCircleWhispersyncSetLowestNumber)(const char* name, double* value);
    void (*extGameCircleWhispersyncSetLowNumberList)(const char* name, double* value);
    void (*extGameCircleWhispersyncSetStringSet)(const char* name, const char* value);
    double (*extGameCircleWhispersyncGetAccumulatingNumber)(const char* name);
    double (*extGameCircleWhispersyncGetHighestNumber)(const char* name);
    double (*extGameCircleWhispersyncGetLatestNumber)(const char* name);
    /// The text lasts for the rest of the run.
    const char* (*extGameCircleWhispersyncGetLatestString)(const char* name);
    double (*extGameCircleWhispersyncGetLowestNumber)(const char* name);
    void (*extGameCircleWhispersyncGetHighNumberList)(const char* name);
    void (*extGameCircleWhispersyncGetLatestNumberList)(const char* name);
    void (*extGameCircleWhispersyncGetLatestStringList)(const char* name);
    void (*extGameCircleWhispersyncGetLowNumberList)(const char* name);
    void (*extGameCircleWhispersyncGetStringSet)(const char* name);
};
