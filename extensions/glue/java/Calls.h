#pragma once

// Calls from the game into Java.

#include "extensions/glue/Slot.h"
#include "extensions/glue/java/Bridge.h"
#include "extensions/glue/java/JavaTypes.h"

namespace tessarine::extensions {

namespace calls {

/// A value as JNI's variadic calls take it. A reference that is made here lasts to the end of the call.
template <typename T>
auto toJava(const Jni& jni, T value) {
    if constexpr (requires { typename PassedAs<T>::As; })
        return toJava(jni, PassedAs<T>::convert(value));
    else if constexpr (std::is_same_v<T, const char*>)
        return jni.newString(value);
    else if constexpr (std::is_same_v<T, TextList>)
        return jni.newStringArray(value.texts, value.count);
    else if constexpr (signatures::isAnyOf<T, bool, s3eBool>)
        return jint{value != 0};
    else if constexpr (std::is_enum_v<T>)
        return static_cast<jint>(value);
    else
        return value;
}

template <typename T>
T plain(T value) {
    return value;
}

template <typename Reference>
jobject plain(Local<Reference>&& reference) {
    return reference.get();
}

/// What a call gives whose method has thrown. A result code must not read as success.
template <typename Result>
Result failed(const Jni& jni) {
    if constexpr (std::is_same_v<Result, s3eResult>)
        return S3E_RESULT_ERROR;
    else if constexpr (std::is_same_v<Result, IntOrMinusOne>)
        return IntOrMinusOne{-1};
    else if constexpr (std::is_void_v<Result> || std::is_default_constructible_v<Result>)
        return Result();
    else
        return Result(jni.operator->(), nullptr);
}

template <typename Result>
Result invoke(const Jni& jni, jobject object, jmethodID method, auto... arguments) {
    [[maybe_unused]] const auto checked = [&](auto value) {
        return jni.tvmCheckJNIForException() ? failed<Result>(jni) : static_cast<Result>(value);
    };
    if constexpr (std::is_void_v<Result>) {
        jni->CallVoidMethod(object, method, arguments...);
        jni.tvmCheckJNIForException();
    } else if constexpr (signatures::isAnyOf<Result, bool, s3eBool>) {
        return checked(jni->CallBooleanMethod(object, method, arguments...) != JNI_FALSE);
    } else if constexpr (std::is_same_v<Result, double>) {
        return checked(jni->CallDoubleMethod(object, method, arguments...));
    } else if constexpr (std::is_same_v<Result, int64>) {
        return checked(jni->CallLongMethod(object, method, arguments...));
    } else if constexpr (std::is_scalar_v<Result>) {
        return checked(jni->CallIntMethod(object, method, arguments...));
    } else if constexpr (std::is_same_v<Result, Text>) {
        return jni.text(jni.adopt<jstring>(jni->CallObjectMethod(object, method, arguments...)));
    } else {
        return jni.adopt<decltype(std::declval<Result>().get())>(jni->CallObjectMethod(object, method, arguments...));
    }
}

template <Name name, typename Signature>
inline RequiredMethod required{name.text, signatureOf<Signature>()};

} // namespace calls

/// Calls a method of any object, and converts what goes in and out. A null object or method counts as a failed call.
template <typename Result = void, typename... Arguments>
Result callMethod(const Jni& jni, jobject object, jmethodID method, Arguments... arguments) {
    if (!object || !method)
        return calls::failed<Result>(jni);
    return calls::invoke<Result>(jni, object, method, calls::plain(calls::toJava(jni, arguments))...);
}

/// The same by the method's name, which is looked up for this one call.
template <typename Result = void, typename... Arguments>
Result callMethod(const Jni& jni, jobject object, jclass type, const char* name, Arguments... arguments) {
    const jmethodID method = jni.method(type, name, signatureOf<Result(Arguments...)>().c_str());
    return callMethod<Result>(jni, object, method, arguments...);
}

/// Calls a method of the library's own Java object. Writing such a call is what makes `initBridge` require the
/// method, with the signature that these types give.
template <Name name, typename Result = void, typename... Arguments>
Result callJava(Arguments... arguments) {
    return callMethod<Result>(Jni(), javaInstance(), calls::required<name, Result(Arguments...)>.id, arguments...);
}

namespace slots {

template <Name name>
struct Forwarding {
    template <typename Result, typename... Arguments>
    static Result call(Arguments... arguments) {
        return callJava<name, Result>(arguments...);
    }
};

} // namespace slots

/// A slot that hands its arguments to the Java method of this name, and the result back.
template <Name name>
inline constexpr Slot<slots::Forwarding<name>> forward;

} // namespace tessarine::extensions
