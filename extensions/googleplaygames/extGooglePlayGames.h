/*
 * Lays down the functions a game can call and the records it gets back. A request returns at once
 * or with a simple answer, and fuller results come through the callback registered for their
 * notification. Register before making requests: apart from step counts, a report is dropped if no
 * callback is registered when Java delivers it. Records and what they point at are readable only
 * during the callback.
 */
#pragma once

// Google Play Games: sign-in, achievements, leaderboards, cloud saves, players, requests and step counts.

#include "extensions/glue/s3eTypes.h"

/// Each comes with the record of its name below.
enum s3eGPGCallbackType : int32 {
    S3EGPG_INITIALIZATION = 0,
    S3EGPG_CLOUD = 1,
    S3EGPG_PLAYERS = 2,
    S3EGPG_REQUESTS = 3,
    S3EGPG_FITNESS_DATA = 4,
    // One past the last notification, and passed on when the library registers. A new notification
    // goes before it and raises it.
    S3EGPG_MAX_ID = 5
};

enum s3eGPGInitializationResultEnum : int32 {
    INITIALIZING = 0,
    SERVICE_CONNECTED = 1,
    SERVICE_FAILED = 2,
    SERVICE_YARRRR = 3
};

// Taken from Java without a check, as are the other status enums here, so a game should expect
// values outside the list.
enum s3eGPGCloudResultEnum : int32 {
    CLOUD_UPDATE = 0,
    CLOUD_LOAD = 1,
    CLOUD_CONFLICT = 2,
    CLOUD_RESOLVE = 3,
    CLOUD_DELETE = 4
};

enum s3eGPGPlayersResultEnum : int32 { PLAYERS_ME = 0, PLAYERS_FRIENDS = 1 };

enum s3eGPGRequestsResultEnum : int32 {
    REQUESTS_GET = 0,
    REQUESTS_POST = 1,
    REQUESTS_DELETE = 2,
    REQUESTS_RECEIVED = 3,
    REQUESTS_REMOVED = 4
};

struct extGooglePlayGamesPlayer {
    char* playerId;
    char* displayName;
    char* iconImageUrl;
    char* hiResImageUrl;
    char* data;
    // Holds 0 when the Java field is missing, which looks the same as a real score of 0.
    int score;
    bool installed;
};

/// The times are the low 32 bits of Java's.
struct extGooglePlayGamesRequest {
    char* id;
    char* senderId;
    char* receiverId;
    char* data;
    int type;
    int recipientStatus;
    uint32 creationTimestamp;
    // Only the low half of a Java long, so 4294967306 arrives as 10. Compare it with values cut
    // down in the same way.
    uint32 expirationTimestamp;
    bool isConsumed;
};

struct s3eGPGInitializationResult {
    s3eGPGInitializationResultEnum status;
    char* errorMsg;
};

struct s3eGPGCloudResult {
    s3eGPGCloudResultEnum status;
    int statusCode;
    int stateKey;
    char* version;
    char* localData;
    char* serverData;
};

struct s3eGPGPlayersResult {
    s3eGPGPlayersResultEnum status;
    int statusCode;
    int num;
    // Points at num players in a row, and is null when num is 0.
    extGooglePlayGamesPlayer* list;
};

struct s3eGPGRequestsResult {
    s3eGPGRequestsResultEnum status;
    int statusCode;
    int num;
    // Points at num requests in a row, and is null when num is 0.
    extGooglePlayGamesRequest* list;
};

// Two parallel arrays of size elements: timeSeconds[2] and steps[2] describe the same entry. An
// entry that could not be read has 0 in both.
struct s3eGPGFitResult {
    int size;
    int32* timeSeconds;
    int* steps;
};

/// The slots, in the order in which the host gets them.
struct extGooglePlayGamesFunctions {
    s3eResult (*s3eGPGInitialize)(bool appstate, int clientList);
    void (*s3eGPGDeInitialize)();
    // Returns nothing, so a game gets no sign here of a registration that failed.
    void (*s3eGPGRegisterCallback)(s3eGPGCallbackType callbackID, s3eCallback callbackFn, void* userData);
    void (*s3eGPGUnRegisterCallback)(s3eGPGCallbackType callbackID, s3eCallback callbackFn);
    void (*s3eGPGUnlockAchievement)(const char* id);
    void (*s3eGPGUnlockIncrementalAchievement)(const char* id, int increment);
    void (*s3eGPGShowAchievementsUI)();
    void (*s3eGPGSubmitLeaderboardScore)(const char* leaderboardID, int score, const char* scoreTag);
    void (*s3eGPGShowLeaderboardUI)(const char* leaderboardID);
    bool (*s3eGPGIsSignedIn)();
    void (*s3eGPGShowAllLeaderBoardsUI)();
    void (*s3eGPGShareOnWall)(const char* text, const char* url);
    void (*s3eGPGCloudSave)(int stateKey, const char* data);
    void (*s3eGPGCloudLoad)(int stateKey);
    void (*s3eGPGCloudDelete)(int stateKey);
    void (*s3eGPGCloudResolve)(int stateKey, const char* version, const char* data);
    void (*s3eGPGGetMe)(const char* leaderboardID);
    void (*s3eGPGGetFriends)(const char* leaderboardID);
    void (*s3eGPGGetInvitableFriends)(int limit);
    void (*s3eGPGGetRequests)();
    void (*s3eGPGPostRequest)(int type, const char* data, const char* description, const char* userIds);
    void (*s3eGPGDeleteRequest)(const char* messageId);
    bool (*s3eGPGInstalled)();
    void (*s3eGPGShowSettingsUI)();
    void (*s3eGPGLogEvent)(const char* eventName);
    bool (*s3eGPGFitnessAvailable)();
    // The counts do not come back from this call but later, as an s3eGPGFitResult under
    // S3EGPG_FITNESS_DATA.
    void (*s3eGPGFitnessDataRequest)(int timeDiff);
};
