#include "extensions/glue/java/Answer.h"

#include "extensions/glue/Host.h"

#include <algorithm>
#include <cstring>

namespace tessarine::extensions {

namespace {

template <typename JavaArray, typename Value>
std::vector<Value> read(const Jni& jni, void (JNIEnv::*readRegion)(JavaArray, jsize, jsize, Value*), JavaArray array,
                        int count) {
    std::vector<Value> values(static_cast<std::size_t>(count));
    if (const int present = std::min(count, jni.length(array)); present > 0)
        (jni.operator->()->*readRegion)(array, 0, present, values.data());
    return values;
}

} // namespace

Answer::Content::~Content() {
    if (report)
        report();
}

char* Answer::text(std::string_view utf8) {
    char* copy = make<char>(static_cast<int>(utf8.size()) + 1);
    utf8.copy(copy, utf8.size());
    return copy;
}

char** Answer::texts(jobjectArray strings) {
    const int count = m_jni.length(strings);
    char** copies = strings ? make<char*>(count) : nullptr;
    for (int index = 0; index < count; ++index)
        copies[index] = text(strings, index);
    return copies;
}

void Answer::send(int notification, const void* data, std::size_t size) {
    if (!hasQueue())
        return m_content.reset();
    // Freed through the completion data, since the system data may be the host's copy.
    const auto release = [](uint32, int32, void*, void*, int32, void* content) {
        delete static_cast<Content*>(content);
    };
    s3eEdkCallbacksEnqueue({notification, data, size, nullptr, false, release, m_content.release()});
}

void Answer::sendText(int notification, const char* text) {
    send(notification, text, text ? std::strlen(text) + 1 : 0);
}

std::vector<jint> valuesOf(const Jni& jni, jintArray array, int count) {
    return read(jni, &JNIEnv::GetIntArrayRegion, array, count);
}

std::vector<jboolean> valuesOf(const Jni& jni, jbooleanArray array, int count) {
    return read(jni, &JNIEnv::GetBooleanArrayRegion, array, count);
}

std::vector<jfloat> valuesOf(const Jni& jni, jfloatArray array, int count) {
    return read(jni, &JNIEnv::GetFloatArrayRegion, array, count);
}

} // namespace tessarine::extensions
