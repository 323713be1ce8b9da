#include "extensions/glue/java/Jni.h"

#include "extensions/glue/java/Utf.h"

#include <algorithm>

/// The host's SDL library has it. Like SDL's own declaration, this one needs no jni.h.
extern "C" void* SDL_AndroidGetJNIEnv();

namespace tessarine::extensions {

namespace {

/// Calls JNI unchecked, or a failure here would be reported in turn. Stops at the first that fails.
void sendErrorReport(JNIEnv* env) {
    const Local<jclass> system(env, env->FindClass("com/tarvelmont/extensions/extTvmSystem/extTvmSystem"));
    const jfieldID field =
        system ? env->GetStaticFieldID(system, "instance", "Lcom/tarvelmont/extensions/extTvmSystem/extTvmSystem;")
               : nullptr;
    const Local<> instance(env, field ? env->GetStaticObjectField(system, field) : nullptr);
    const jmethodID send =
        instance ? env->GetMethodID(system, "extTvmSystemSendError", "(Ljava/lang/String;Ljava/lang/String;)V")
                 : nullptr;
    const Local<> message(env, send ? env->NewStringUTF("java::JNI exception") : nullptr);
    const Local<> stack(env, message ? env->NewStringUTF("") : nullptr);
    if (stack)
        env->CallVoidMethod(instance, send, message.get(), stack.get());
}

template <typename Id>
Id lookUp(const Jni& jni, Id (JNIEnv::*find)(jclass, const char*, const char*), jclass owner, const char* name,
          const char* signature) {
    const Id id = owner ? (jni.operator->()->*find)(owner, name, signature) : nullptr;
    return jni.tvmCheckJNIForException() ? nullptr : id;
}

} // namespace

Jni::Jni() : m_env(static_cast<JNIEnv*>(SDL_AndroidGetJNIEnv())) {}

bool Jni::tvmClearJNIException() const {
    if (!m_env->ExceptionCheck())
        return false;
    m_env->ExceptionDescribe();
    m_env->ExceptionClear();
    return true;
}

bool Jni::reportException() const {
    tvmClearJNIException();
    sendErrorReport(m_env);
    tvmClearJNIException();
    return true;
}

Local<jclass> Jni::findClass(const char* path) const {
    return adopt<jclass>(m_env->FindClass(path));
}

jmethodID Jni::method(jclass owner, const char* name, const char* signature) const {
    return lookUp(*this, &JNIEnv::GetMethodID, owner, name, signature);
}

jfieldID Jni::field(jclass owner, const char* name, const char* signature) const {
    return lookUp(*this, &JNIEnv::GetFieldID, owner, name, signature);
}

jfieldID Jni::staticField(jclass owner, const char* name, const char* signature) const {
    return lookUp(*this, &JNIEnv::GetStaticFieldID, owner, name, signature);
}

Local<> Jni::construct(jclass type) const {
    const jmethodID constructor = method(type, "<init>", "()V");
    return adopt(constructor ? m_env->NewObject(type, constructor) : nullptr);
}

Local<jstring> Jni::newString(const char* text) const {
    jstring string = nullptr;
    if (text && isAscii(text)) {
        string = m_env->NewStringUTF(text);
    } else if (text) {
        const std::u16string units = toUtf16(text);
        string = m_env->NewString(reinterpret_cast<const jchar*>(units.data()), static_cast<jsize>(units.size()));
    }
    if (text && !string)
        tvmCheckJNIForException();
    return {m_env, string};
}

Local<jobjectArray> Jni::newStringArray(const char* const* texts, int count) const {
    const Local<jclass> string = findClass("java/lang/String");
    auto array = adopt<jobjectArray>(string ? m_env->NewObjectArray(std::max(count, 0), string, nullptr) : nullptr);
    for (int index = 0; array && texts && index < count; ++index)
        m_env->SetObjectArrayElement(array, index, newString(texts[index]));
    return array;
}

Text Jni::text(jstring string) const {
    char* copy = JStringToChar(string);
    Text result = copy ? Text(copy) : std::nullopt;
    delete[] copy;
    return result;
}

char* Jni::JStringToChar(jstring string) const {
    if (!string)
        return nullptr;
    const auto size = static_cast<std::size_t>(m_env->GetStringUTFLength(string));
    char* copy = new char[size + 1];
    m_env->GetStringUTFRegion(string, 0, m_env->GetStringLength(string), copy);
    copy[joinSurrogates(copy, size)] = '\0';
    return copy;
}

} // namespace tessarine::extensions
