#pragma once

// Which Java type each C++ type stands for. Every JNI signature of the libraries is made from these.

#include "extensions/glue/java/Jni.h"

#include <algorithm>
#include <cstdint>
#include <type_traits>

namespace tessarine::extensions {

/// A text that can be a template's argument.
template <std::size_t size>
struct Name {
    constexpr Name() = default;
    constexpr Name(const char (&literal)[size]) { std::copy_n(literal, size, text); }

    template <std::size_t more>
    [[nodiscard]] constexpr Name<size + more - 1> operator+(const char (&ending)[more]) const {
        Name<size + more - 1> joined;
        std::copy_n(ending, more, std::copy_n(text, size - 1, joined.text));
        return joined;
    }

    char text[size]{};
};

template <Name classPath>
struct Instance : _jobject {};
/// A reference to an object of that class.
template <Name classPath>
using Object = Instance<classPath>*;
using AnyObject = Object<"java/lang/Object">;

template <typename Element>
struct ArrayInstance : _jobjectArray {};
/// A reference to an array of objects or strings.
template <typename Element>
using Array = ArrayInstance<Element>*;

/// A game's list of texts on its way to Java.
struct TextList {
    const char* const* texts;
    int count;
};

/// A Java int that is -1 when its method has thrown.
enum class IntOrMinusOne : int {};

/// Specialise it for a handle that reaches Java as one of the types below: `using As = ...; static As convert(T)`.
template <typename T>
struct PassedAs;

namespace signatures {

template <typename T, typename... Types>
inline constexpr bool isAnyOf = (std::is_same_v<T, Types> || ...);

template <typename T>
struct Of {
    static std::string text() {
        if constexpr (requires { typename PassedAs<T>::As; })
            return Of<typename PassedAs<T>::As>::text();
        else if constexpr (std::is_void_v<T>)
            return "V";
        else if constexpr (isAnyOf<T, bool, jboolean>)
            return "Z";
        else if constexpr (std::is_floating_point_v<T>)
            return sizeof(T) == sizeof(jfloat) ? "F" : "D";
        else if constexpr (std::is_integral_v<T> || std::is_enum_v<T>)
            return sizeof(T) == sizeof(jlong) ? "J" : (sizeof(T) == sizeof(jshort) ? "S" : "I");
        else if constexpr (isAnyOf<T, const char*, jstring, Text>)
            return "Ljava/lang/String;";
        else if constexpr (std::is_same_v<T, TextList>)
            return "[Ljava/lang/String;";
        else if constexpr (isAnyOf<T, jbooleanArray, jintArray>)
            return std::is_same_v<T, jintArray> ? "[I" : "[Z";
        else {
            static_assert(isAnyOf<T, jfloatArray, jdoubleArray>, "Java has no type for this one");
            return std::is_same_v<T, jfloatArray> ? "[F" : "[D";
        }
    }
};

template <Name classPath>
struct Of<Instance<classPath>*> {
    static std::string text() { return 'L' + std::string(classPath.text) + ';'; }
};

template <typename Element>
struct Of<ArrayInstance<Element>*> {
    static std::string text() { return '[' + Of<Element>::text(); }
};

template <typename Reference>
struct Of<Local<Reference>> : Of<Reference> {};

template <typename Result, typename... Arguments>
struct Of<Result(Arguments...)> {
    static std::string text() { return (std::string("(") + ... + Of<Arguments>::text()) + ')' + Of<Result>::text(); }
};

} // namespace signatures

/// Of a type, or of a method when `T` is a function type.
template <typename T>
[[nodiscard]] std::string signatureOf() {
    return signatures::Of<T>::text();
}

} // namespace tessarine::extensions
