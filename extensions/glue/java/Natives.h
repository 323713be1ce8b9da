#pragma once

// Calls from Java into a library. They come on any Java thread, and reach the game through the host's queue.

#include "extensions/glue/java/Answer.h"
#include "extensions/glue/java/Bridge.h"
#include "extensions/glue/java/JavaTypes.h"

namespace tessarine::extensions {

namespace natives {

template <auto handler, typename Result, typename... Arguments>
Native bind(const char* name, Result (*)(Jni, Arguments...)) {
    const auto entry = [](JNIEnv* env, jobject, Arguments... arguments) { return handler(Jni(env), arguments...); };
    return {name, signatureOf<Result(Arguments...)>(), reinterpret_cast<void*>(+entry)};
}

template <int notification, auto handler, typename... Arguments>
void ifRegistered(Jni jni, Arguments... arguments) {
    if (s3eEdkCallbacksIsRegistered(notification))
        handler(jni, arguments...);
}

template <int notification, auto handler, typename... Arguments>
Native bindIfRegistered(const char* name, void (*shape)(Jni, Arguments...)) {
    return bind<ifRegistered<notification, handler, Arguments...>>(name, shape);
}

} // namespace natives

/// Binds a Java native to `handler(Jni, arguments...)`, whose types give its signature.
template <auto handler>
[[nodiscard]] Native native(const char* name) {
    return natives::bind<handler>(name, handler);
}

/// The same for a native that builds nothing unless the game has a callback for its notification.
template <int notification, auto handler>
[[nodiscard]] Native nativeIfRegistered(const char* name) {
    return natives::bindIfRegistered<notification, handler>(name, handler);
}

// The handlers that many libraries share.

template <int notification>
void sendNothing(Jni) {
    s3eEdkCallbacksEnqueue({notification});
}

template <int notification, typename Value>
void sendValue(Jni, Value value) {
    enqueueCopy(notification, value);
}

template <int notification>
void sendText(Jni jni, jstring text) {
    Answer answer(jni);
    answer.sendText(notification, answer.text(text));
}

/// A native without arguments, for a game that has a callback.
template <int notification>
[[nodiscard]] Native signalIfRegistered(const char* name) {
    return nativeIfRegistered<notification, sendNothing<notification>>(name);
}

} // namespace tessarine::extensions
