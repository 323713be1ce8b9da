#include "extensions/gamecircle/extGameCircle.h"

#include "extensions/glue/java/Calls.h"
#include "extensions/glue/java/Natives.h"
#include <set>

using namespace tessarine::extensions;

namespace {

using Strings = Array<jstring>;

template <extGameCircleCallback notification>
void onStatus(Jni, jint status) {
    if (notification == EXT_GAMECIRCLE_INITIALIZATION && status == EXT_GAMECIRCLE_CANNOT_INITIALIZE)
        trace("ERROR: api_key.txt file is not in valid format or not set.");
    s3eEdkCallbacksEnqueue({notification, reinterpret_cast<void*>(std::intptr_t{status})});
}

void onProgress(Jni jni, s3eResult result, jboolean unlocked) {
    Answer(jni).sendRecord(EXT_GAMECIRCLE_ACHIEVEMENT_UPDATE_PROGRESS,
                           extGameCircleAchievementUpdateResult{result, unlocked != JNI_FALSE});
}

void onAchievements(Jni jni, Strings dates, Strings descriptions, Strings ids, Strings urls, jintArray pointArray,
                    jintArray positionArray, jfloatArray progressArray, Strings titles, jbooleanArray hiddenArray,
                    jbooleanArray unlockedArray) {
    const int count = jni.length(ids);
    const auto points = valuesOf(jni, pointArray, count);
    const auto positions = valuesOf(jni, positionArray, count);
    const auto progresses = valuesOf(jni, progressArray, count);
    const auto hidden = valuesOf(jni, hiddenArray, count);
    const auto unlocked = valuesOf(jni, unlockedArray, count);
    Answer answer(jni);
    auto* list = answer.makeList<extGameCircleAchievement>(count);
    for (int i = 0; i < count; ++i) {
        list[i] = {answer.text(dates, i),
                   answer.text(descriptions, i),
                   answer.text(ids, i),
                   answer.text(urls, i),
                   points[i],
                   positions[i],
                   progresses[i],
                   answer.text(titles, i),
                   hidden[i] != JNI_FALSE,
                   unlocked[i] != JNI_FALSE};
    }
    answer.sendRecord(EXT_GAMECIRCLE_GET_ACHIEVEMENTS, extGameCircleAchievementList{count, list});
}

void onLeaderboards(Jni jni, Strings names, Strings displayTexts, Strings ids, Strings urls) {
    const int count = jni.length(names);
    Answer answer(jni);
    auto* list = answer.makeList<extGameCircleLeaderboard>(count);
    for (int i = 0; i < count; ++i)
        list[i] = {answer.text(names, i), answer.text(displayTexts, i), answer.text(ids, i), answer.text(urls, i)};
    answer.sendRecord(EXT_GAMECIRCLE_GET_LEADERBOARDS, extGameCircleLeaderboardList{count, list});
}

void onScoreSubmitted(Jni jni, jbooleanArray improved, jintArray ranks) {
    extGameCircleLeaderboardSubmitScoreResponse response{.m_Rank = {-1, -1, -1, -1}};
    if (improved) {
        std::ranges::copy(valuesOf(jni, improved, EXT_GAMECIRCLE_FILTER_MAX), response.m_RankImproved);
        std::ranges::copy(valuesOf(jni, ranks, EXT_GAMECIRCLE_FILTER_MAX), response.m_Rank);
    }
    Answer(jni).sendRecord(EXT_GAMECIRCLE_LEADERBOARD_SUBMIT_SCORE, response);
}

void onScores(Jni jni, jintArray scoreArray, jintArray rankArray, Strings aliases) {
    const int count = jni.length(scoreArray);
    const auto scores = valuesOf(jni, scoreArray, count);
    const auto ranks = valuesOf(jni, rankArray, count);
    Answer answer(jni);
    auto* list = answer.makeList<extGameCircleLeaderboardScore>(count);
    for (int i = 0; i < count; ++i)
        list[i] = {scores[i], ranks[i], answer.text(aliases, i)};
    answer.sendRecord(EXT_GAMECIRCLE_ALL_SCORES, extGameCircleLeaderboardScores{count, list});
}

void onLocalPlayerScore(Jni jni, jint score, jint rank) {
    Answer(jni).sendRecord(EXT_GAMECIRCLE_LOCAL_PLAYER_SCORE, extGameCircleLeaderboardLocalPlayerScore{score, rank});
}

void onKeys(Jni jni, Strings keys) {
    Answer answer(jni);
    answer.sendRecord(EXT_GAMECIRCLE_WHISPERSYNC_KEYS,
                      extGameCircleGameDataMapKeys{jni.length(keys), answer.texts(keys)});
}

void onNumberList(Jni jni, jdoubleArray numbers, extGameCircleGameDataMapType type) {
    const int count = jni.length(numbers);
    Answer answer(jni);
    double* items = numbers ? answer.make<double>(count) : nullptr;
    if (count > 0)
        jni->GetDoubleArrayRegion(numbers, 0, count, items);
    answer.sendRecord(EXT_GAMECIRCLE_WHISPERSYNC_DATA_LIST, extGameCircleWhispersyncDataList{type, count, items});
}

void onStringList(Jni jni, Strings texts, extGameCircleGameDataMapType type) {
    Answer answer(jni);
    answer.sendRecord(EXT_GAMECIRCLE_WHISPERSYNC_DATA_LIST,
                      extGameCircleWhispersyncDataList{type, jni.length(texts), answer.texts(texts)});
}

/// Answers the game as Java would when it has nothing to tell.
template <typename... Arguments>
void answerEmpty(void (*handler)(Jni, Arguments...)) {
    handler(Jni(), Arguments()...);
}

void onProgressFailure(Jni jni) {
    onProgress(jni, S3E_RESULT_ERROR, JNI_FALSE);
}

/// A slot about one achievement or leaderboard. Without its id the game still gets an answer, from `handler`.
template <Name name, Name subject, auto handler, typename... More>
void withId(const char* id, More... more) {
    if (id)
        return callJava<name>(id, more...);
    trace("Provided %s ID is NULL.", subject.text);
    answerEmpty(handler);
}

template <Name name, typename Value>
void setValue(const char* key, Value* value) {
    if (!key || !value)
        trace("Name and Value should be not NULL.");
    else if constexpr (std::is_same_v<Value, double>)
        callJava<name>(key, *value);
    else
        callJava<name>(key, value);
}

template <Name name, typename Result>
Result getValue(const char* key) {
    if (key)
        return callJava<name, Result>(key);
    trace("Name should be not NULL.");
    return Result();
}

const char* getLatestString(const char* key) {
    static std::set<std::string> everyTextGiven;
    const Text text = getValue<"extGameCircleWhispersyncGetLatestString", Text>(key);
    return text ? everyTextGiven.insert(*text).first->c_str() : nullptr;
}

} // namespace

void RegisterExt(s3eEdkExternalFuncsT funcs) {
    const extGameCircleFunctions table{
        registerCallback,
        unregisterCallback,
        forward<"extGameCircleInitialize">,
        forward<"extGameCircleTerminate">,
        forward<"extGameCircleIsReady">,
        forward<"extGameCircleShowSignInPage">,
        forward<"extGameCircleGetPlayerAlias">,
        forward<"extGameCircleGetPlayerID">,
        forward<"extGameCircleShowAchievementsOverlay">,
        withId<"extGameCircleUpdateAchievementProgress", "achievement", onProgressFailure>,
        forward<"extGameCircleGetAllAchievements">,
        withId<"extGameCircleGetAchievement", "achievement", onAchievements>,
        forward<"extGameCircleSetPopUpLocation">,
        forward<"extGameCircleShowLeaderboardOverlay">,
        forward<"extGameCircleGetLeaderboardsList">,
        withId<"extGameCircleSubmitScore", "leaderboard", onScoreSubmitted>,
        withId<"extGameCircleGetScores", "leaderboard", onScores>,
        withId<"extGameCircleGetLocalPlayerScore", "leaderboard", onLocalPlayerScore>,
        forward<"extGameCircleWhispersyncFlush">,
        forward<"extGameCircleWhispersyncSynchronize">,
        forward<"extGameCircleWhispersyncGetKeys">,
        setValue<"extGameCircleWhispersyncSetAccumulatingNumber">,
        setValue<"extGameCircleWhispersyncSetHighestNumber">,
        setValue<"extGameCircleWhispersyncSetHighNumberList">,
        setValue<"extGameCircleWhispersyncSetLatestNumber">,
        setValue<"extGameCircleWhispersyncSetLatestNumberList">,
        setValue<"extGameCircleWhispersyncSetLatestString">,
        setValue<"extGameCircleWhispersyncSetLatestStringList">,
        setValue<"extGameCircleWhispersyncSetLowestNumber">,
        setValue<"extGameCircleWhispersyncSetLowNumberList">,
        setValue<"extGameCircleWhispersyncSetStringSet">,
        getValue<"extGameCircleWhispersyncGetAccumulatingNumber">,
        getValue<"extGameCircleWhispersyncGetHighestNumber">,
        getValue<"extGameCircleWhispersyncGetLatestNumber">,
        getLatestString,
        getValue<"extGameCircleWhispersyncGetLowestNumber">,
        getValue<"extGameCircleWhispersyncGetHighNumberList">,
        getValue<"extGameCircleWhispersyncGetLatestNumberList">,
        getValue<"extGameCircleWhispersyncGetLatestStringList">,
        getValue<"extGameCircleWhispersyncGetLowNumberList">,
        getValue<"extGameCircleWhispersyncGetStringSet">,
    };
    registerBridge(
        funcs, {"extGameCircle", 0x1B7F827C, EXT_GAMECIRCLE_CALLBACK_MAX, "GAMECIRCLE"}, table,
        {.javaClass = "extGameCircle",
         .natives = {native<onStatus<EXT_GAMECIRCLE_INITIALIZATION>>("native_INITIALIZATION"),
                     native<onStatus<EXT_GAMECIRCLE_WHISPERSYNC_STATUS>>("native_WHISPERSYNC_STATUS"),
                     native<sendText<EXT_GAMECIRCLE_PLAYER_ALIAS>>("native_GET_PLAYER_ALIAS"),
                     native<sendText<EXT_GAMECIRCLE_PLAYER_ID>>("native_GET_PLAYER_ID"),
                     native<onStatus<EXT_GAMECIRCLE_ACHIEVEMENTS_OVERLAY>>("native_ACHIEVEMENTS_OVERLAY"),
                     native<onProgress>("native_ACHIEVEMENT_UPDATE_PROGRESS"),
                     native<onAchievements>("native_GET_ACHIEVEMENTS"),
                     native<onStatus<EXT_GAMECIRCLE_LEADERBOARD_OVERLAY>>("native_LEADERBOARDS_OVERLAY"),
                     native<onLeaderboards>("native_GET_LEADERBOARS"),
                     native<onScoreSubmitted>("native_LEADERBOAR_SUBMIT_SCORE"),
                     native<onScores>("native_LEADERBOARD_GET_SCORES"),
                     native<onLocalPlayerScore>("native_LEADERBOAR_LOCAL_PLAYER_SCORE"),
                     native<onKeys>("native_WHISPERSYNC_KEYS"),
                     native<onNumberList>("native_WHISPERSYNC_GOT_NUMBER_LIST"),
                     native<onStringList>("native_WHISPERSYNC_GOT_STRING_LIST")},
         .traces = {{InitStep::Succeeded, "GAMECIRCLE init success"}, {InitStep::ExceptionLeft, kMethodsMissing}},
         .terminate = table.extGameCircleTerminate});
}
