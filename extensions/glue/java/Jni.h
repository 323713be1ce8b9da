#pragma once

#include <jni.h>

#include <optional>
#include <string>
#include <utility>

namespace tessarine::extensions {

/// A text from Java in UTF-8; nothing for Java's null.
using Text = std::optional<std::string>;

/// A local reference that goes with its scope. The game's thread never returns to Java, so what it leaves would stay.
template <typename Reference = jobject>
class Local {
public:
    Local(JNIEnv* env, jobject reference) : m_env(env), m_reference(static_cast<Reference>(reference)) {}
    Local(Local&& other) noexcept : m_env(other.m_env), m_reference(std::exchange(other.m_reference, nullptr)) {}
    ~Local() {
        if (m_reference)
            m_env->DeleteLocalRef(m_reference);
    }

    [[nodiscard]] Reference get() const { return m_reference; }
    operator Reference() const { return m_reference; }

private:
    JNIEnv* m_env;
    Reference m_reference;
};

/// One thread's JNI environment, with calls that leave no exception pending. A lookup that fails gives null, and so
/// does one in a null class.
class Jni {
public:
    /// The calling thread's, which the host knows.
    Jni();
    explicit Jni(JNIEnv* env) : m_env(env) {}

    /// For the calls that cannot throw.
    JNIEnv* operator->() const { return m_env; }

    /// Describes and clears a pending exception and reports it to the system extension's Java class. Tells whether
    /// there was one.
    bool tvmCheckJNIForException() const { return m_env->ExceptionCheck() && reportException(); }
    /// The same without the report.
    bool tvmClearJNIException() const;

    /// Checks the call that has just given this reference, and takes it over.
    template <typename Reference = jobject>
    [[nodiscard]] Local<Reference> adopt(jobject reference) const {
        return {m_env, tvmCheckJNIForException() ? nullptr : reference};
    }

    [[nodiscard]] Local<jclass> findClass(const char* path) const;
    [[nodiscard]] jmethodID method(jclass owner, const char* name, const char* signature) const;
    [[nodiscard]] jfieldID field(jclass owner, const char* name, const char* signature) const;
    [[nodiscard]] jfieldID staticField(jclass owner, const char* name, const char* signature) const;
    /// With the constructor that takes nothing.
    [[nodiscard]] Local<> construct(jclass type) const;

    /// Null stays null, and each byte that is no UTF-8 becomes U+FFFD.
    [[nodiscard]] Local<jstring> newString(const char* text) const;
    /// A negative count is 0, and a null list holds nulls.
    [[nodiscard]] Local<jobjectArray> newStringArray(const char* const* texts, int count) const;

    [[nodiscard]] Text text(jstring string) const;
    /// A copy that the caller frees with `delete[]`; null for null.
    [[nodiscard]] char* JStringToChar(jstring string) const;

    /// 0 for null.
    [[nodiscard]] int length(jarray array) const { return array ? m_env->GetArrayLength(array) : 0; }
    /// Null beyond the array.
    template <typename Reference = jobject>
    [[nodiscard]] Local<Reference> element(jobjectArray array, int index) const {
        return {m_env, index < length(array) ? m_env->GetObjectArrayElement(array, index) : nullptr};
    }

private:
    bool reportException() const;

    JNIEnv* m_env;
};

/// A frame of local references for the length of a scope.
class LocalFrame {
public:
    LocalFrame(Jni jni, int capacity) : m_jni(jni), m_pushed(jni->PushLocalFrame(capacity) == JNI_OK) {
        jni.tvmCheckJNIForException();
    }
    ~LocalFrame() {
        if (m_pushed)
            m_jni->PopLocalFrame(nullptr);
    }
    LocalFrame(const LocalFrame&) = delete;
    LocalFrame& operator=(const LocalFrame&) = delete;

    /// False when Java had no memory for it.
    explicit operator bool() const { return m_pushed; }

private:
    Jni m_jni;
    bool m_pushed;
};

} // namespace tessarine::extensions
