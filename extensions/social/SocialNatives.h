#pragma once

// The natives that VK and Viber share.

#include "extensions/glue/java/Natives.h"
#include "extensions/glue/java/RecordReader.h"
#include "extensions/social/SocialResponse.h"

namespace tessarine::extensions {

template <int notification, Name classPath>
void sendResponse(Jni jni, Object<classPath> object) {
    using Response = extSocialResponse;
    static constexpr Field<Response> kFields[] = {{"m_data", &Response::m_data},
                                                  {"m_id", &Response::m_id},
                                                  {"m_from", &Response::m_from},
                                                  {"m_to", &Response::m_to},
                                                  {"m_message", &Response::m_message}};
    Answer answer(jni);
    answer.send(notification, RecordReader<Response>(answer, classPath.text, kFields).readOne(object));
}

template <int notification, Name classPath>
[[nodiscard]] Native responseNative(const char* name) {
    return nativeIfRegistered<notification, sendResponse<notification, classPath>>(name);
}

template <int notification>
[[nodiscard]] Native textNative(const char* name) {
    return nativeIfRegistered<notification, sendText<notification>>(name);
}

} // namespace tessarine::extensions
