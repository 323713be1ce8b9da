/*
 * Links a game to a Java activity for Google Play Games. Calls go out through the table that
 * RegisterExt fills, nearly all of them forwarded unchanged. Reports come in through natives,
 * whose handlers copy Java strings and objects into a record and queue it for the game's callback.
 * Players and requests are read by a RecordReader, while step counts have their own reader because
 * they fill two parallel arrays. On shutdown, terminate undoes the link to Java.
 */
#include "extensions/googleplaygames/extGooglePlayGames.h"

#include "extensions/glue/java/Calls.h"
#include "extensions/glue/java/Natives.h"
#include "extensions/glue/java/RecordReader.h"

using namespace tessarine::extensions;

namespace {

using Player = extGooglePlayGamesPlayer;
using Request = extGooglePlayGamesRequest;

// The nested classes are built from this name, so a change of package or activity is made only
// here.
constexpr Name kClass = "com/ideaworks3d/marmalade/extgoogleplaygames/extGooglePlayGamesActivity";
constexpr Name kPlayerClass = kClass + "$ProxyPlayer";
constexpr Name kRequestClass = kClass + "$ProxyNativeRequest";
constexpr Name kFitClass = kClass + "$FitResult";

// The class must have these, though nothing calls them.
RequiredMethod uncalled[] = {{"<init>", "()V"}, {"s3eGPGRegisterCallback", "()V"}, {"s3eGPGUnRegisterCallback", "()V"}};

// The member types decide the Java types: score is read from an int, installed from a boolean, and
// the rest from Strings.
constexpr Field<Player> kPlayerFields[] = {{"playerId", &Player::playerId},
                                           {"displayName", &Player::displayName},
                                           {"iconImageUrl", &Player::iconImageUrl},
                                           {"hiResImageUrl", &Player::hiResImageUrl},
                                           {"data", &Player::data},
                                           {"score", &Player::score},
                                           {"installed", &Player::installed}};

// The two timestamps are uint32 so that they are read from Java longs. As int32 members they would
// be looked up as ints, and fields declared long would not be found.
constexpr Field<Request> kRequestFields[] = {{"id", &Request::id},
                                             {"senderId", &Request::senderId},
                                             {"receiverId", &Request::receiverId},
                                             {"data", &Request::data},
                                             {"type", &Request::type},
                                             {"recipientStatus", &Request::recipientStatus},
                                             {"creationTimestamp", &Request::creationTimestamp},
                                             {"expirationTimestamp", &Request::expirationTimestamp},
                                             {"isConsumed", &Request::isConsumed}};

// Stands in the table in place of a plain forward so that the requested range is traced before
// Java is called.
void s3eGPGFitnessDataRequest(int timeDiff) {
    trace("s3eGPGFitnessDataRequest_platform");
    trace("s3eGPGStepCount_platform timeRange - %d", timeDiff);
    callJava<"s3eGPGFitnessDataRequest">(timeDiff);
}

void onInitialization(Jni jni, s3eGPGInitializationResultEnum status, jstring errorMsg) {
    Answer answer(jni);
    answer.sendRecord(S3EGPG_INITIALIZATION, s3eGPGInitializationResult{status, answer.text(errorMsg)});
}

// The stateKey goes back to the game unchanged beside the three texts, so one callback can serve
// several saves.
void onCloud(Jni jni, s3eGPGCloudResultEnum status, jint statusCode, jint stateKey, jstring version, jstring localData,
             jstring serverData) {
    Answer answer(jni);
    answer.sendRecord(S3EGPG_CLOUD, s3eGPGCloudResult{status, statusCode, stateKey, answer.text(version),
                                                      answer.text(localData), answer.text(serverData)});
}

// The class named in the parameter becomes part of the native's signature, so it must agree with
// the Java declaration. An empty array is still reported, with a count of 0 and a null list.
void onPlayers(Jni jni, s3eGPGPlayersResultEnum status, jint statusCode, Array<Object<kPlayerClass>> players) {
    Answer answer(jni);
    Player* list = RecordReader<Player>(answer, kPlayerClass.text, kPlayerFields).readAll(players);
    answer.sendRecord(S3EGPG_PLAYERS, s3eGPGPlayersResult{status, statusCode, jni.length(players), list});
}

// The status tells which kind of request event this is, so that one native and one record serve
// them all.
void onRequests(Jni jni, s3eGPGRequestsResultEnum status, jint statusCode, Array<Object<kRequestClass>> requests) {
    Answer answer(jni);
    Request* list = RecordReader<Request>(answer, kRequestClass.text, kRequestFields).readAll(requests);
    answer.sendRecord(S3EGPG_REQUESTS, s3eGPGRequestsResult{status, statusCode, jni.length(requests), list});
}

/// An entry that cannot be read stays 0 and 0.
void readSteps(const Jni& jni, jobjectArray entries, const s3eGPGFitResult& result) {
    // Traces the name of whatever is null and passes the answer on, so that a check and its
    // message fit in one condition.
    const auto isThere = [](const void* found, const char* name) {
        if (!found)
            trace("s3eGPG_FITNESS_DATA %s is null", name);
        return found != nullptr;
    };
    const Local<jclass> type = jni.findClass(kFitClass.text);
    if (!isThere(type, "j_orderclass"))
        return;
    const jfieldID time = jni.field(type, "timeSeconds", "J");
    const jfieldID steps = jni.field(type, "steps", "I");
    // Checked ahead of the condition below, so that when both fields are missing both are traced.
    // Inside the condition, a missing steps field would end the test early.
    const bool hasTime = isThere(time, "jf_time");
    if (!isThere(steps, "jf_steps") || !hasTime)
        return;
    for (int index = 0; index < result.size; ++index) {
        // A null entry is skipped rather than ending the loop, so index i in the arrays still
        // stands for entry i in Java.
        if (const Local<> entry = jni.element(entries, index); isThere(entry, "fitObject")) {
            // Keeps the low 32 bits as a signed number: 4294967297 becomes 1, and 2147483648
            // becomes negative.
            result.timeSeconds[index] = static_cast<int32>(jni->GetLongField(entry, time));
            result.steps[index] = jni->GetIntField(entry, steps);
        }
        // Outside the condition, so a skipped entry is traced as well, with its zeros. The
        // widening to long is what %ld expects, as int32 may be narrower.
        trace("s3eGPG_FITNESS_DATA results[%d] : %ld  , %d", index, long{result.timeSeconds[index]},
              result.steps[index]);
    }
}

void onFitnessData(Jni jni, Array<Object<kFitClass>> entries) {
    // If the class or a field cannot be found, the record is still sent with its full size and
    // zeros in both arrays. A game therefore cannot take the size as the number of entries that
    // were read.
    const int size = jni.length(entries);
    trace("s3eGPG_FITNESS_DATA");
    trace("s3eGPG_FITNESS_DATA fitResult %d ", size);
    Answer answer(jni);
    // Both arrays get the same length, which the loop in readSteps relies on. The record is const,
    // but the arrays it points at are not, so readSteps can fill them.
    const s3eGPGFitResult result{size, answer.make<int32>(size), answer.make<int>(size)};
    if (size > 0)
        readSteps(jni, entries, result);
    answer.sendRecord(S3EGPG_FITNESS_DATA, result);
}

// The natives are unregistered before the instance is released. A failure there is only traced, so
// the instance is released either way.
void terminate() {
    trace("GOOGLEPLAYGAMES terminate");
    if (!unregisterNatives())
        trace("GOOGLEPLAYGAMES failed to unregister natives");
    releaseInstance();
    trace("GOOGLEPLAYGAMES terminate success");
}

} // namespace

void RegisterExt(s3eEdkExternalFuncsT funcs) {
    // Filled by position, in the order of the struct. Many slots have the same type, so two
    // swapped names would compile and call the wrong Java method.
    const extGooglePlayGamesFunctions table{
        forward<"s3eGPGInitialize">,
        forward<"s3eGPGDeInitialize">,
        registerCallback,
        unregisterCallback,
        forward<"s3eGPGUnlockAchievement">,
        forward<"s3eGPGUnlockIncrementalAchievement">,
        forward<"s3eGPGShowAchievementsUI">,
        forward<"s3eGPGSubmitLeaderboardScore">,
        forward<"s3eGPGShowLeaderboardUI">,
        forward<"s3eGPGIsSignedIn">,
        forward<"s3eGPGShowAllLeaderBoardsUI">,
        forward<"s3eGPGShareOnWall">,
        forward<"s3eGPGCloudSave">,
        forward<"s3eGPGCloudLoad">,
        forward<"s3eGPGCloudDelete">,
        forward<"s3eGPGCloudResolve">,
        forward<"s3eGPGGetMe">,
        forward<"s3eGPGGetFriends">,
        forward<"s3eGPGGetInvitableFriends">,
        forward<"s3eGPGGetRequests">,
        forward<"s3eGPGPostRequest">,
        forward<"s3eGPGDeleteRequest">,
        forward<"s3eGPGInstalled">,
        forward<"s3eGPGShowSettingsUI">,
        forward<"s3eGPGLogEvent">,
        forward<"s3eGPGFitnessAvailable">,
        s3eGPGFitnessDataRequest,
    };
    // The first four natives do nothing unless the game has a callback for their notification,
    // which saves copying whole lists for nobody. The number given there must be the one the
    // handler sends, or its reports would depend on the wrong callback. Step counts are built and
    // sent without that check.
    registerBridge(funcs, {"extGooglePlayGames", 0xADBD9350, S3EGPG_MAX_ID, "GOOGLEPLAYGAMES"}, table,
                   {.javaClass = kClass.text,
                    .instanceField = "m_Activity",
                    .natives = {nativeIfRegistered<S3EGPG_INITIALIZATION, onInitialization>("native_INITIALIZATION"),
                                nativeIfRegistered<S3EGPG_CLOUD, onCloud>("native_CLOUD"),
                                nativeIfRegistered<S3EGPG_PLAYERS, onPlayers>("native_PLAYERS"),
                                nativeIfRegistered<S3EGPG_REQUESTS, onRequests>("native_REQUESTS"),
                                native<onFitnessData>("native_FITNESS_DATA")},
                    .traces = {{InitStep::NativesRefused, "GOOGLEPLAYGAMES RegisterNatives failed error:%d"},
                               {InitStep::Succeeded, "GOOGLEPLAYGAMES init success"},
                               {InitStep::ExceptionLeft, "GOOGLEPLAYGAMES: One or more java methods could not be found",
                                "extGooglePlayGames"}},
                    .terminate = terminate});
}
