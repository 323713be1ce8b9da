#include "extensions/glue/java/Bridge.h"

#include <algorithm>

namespace tessarine::extensions {

namespace {

Bridge bridge;
jobject instance = nullptr;

std::vector<RequiredMethod*>& requiredMethods() {
    static std::vector<RequiredMethod*> methods;
    return methods;
}

/// Tells whether the library has a line for that step.
template <typename... Values>
bool traceStep(InitStep step, Values... values) {
    bool traced = false;
    for (const InitTrace& each : bridge.traces) {
        traced = traced || each.step == step;
        // The 0 is for no "%": it only keeps the compiler from taking the line for a forgotten text.
        if (each.step == step && each.line)
            s3eEdkTvmTrace(each.channel ? each.channel : identity().channel, each.line, values..., 0);
    }
    return traced;
}

/// Passes on whether something was found, and traces the step when it was.
bool reached(InitStep step, const void* found) {
    if (found)
        traceStep(step);
    return found != nullptr;
}

Local<> findInstance(const Jni& jni, jclass type) {
    if (bridge.instanceField) {
        const std::string signature = 'L' + std::string(bridge.javaClass) + ';';
        const jfieldID field = jni.staticField(type, bridge.instanceField, signature.c_str());
        return jni.adopt(reached(InitStep::WayToInstanceFound, field) ? jni->GetStaticObjectField(type, field)
                                                                      : nullptr);
    }
    const jmethodID constructor = jni.method(type, "<init>", "()V");
    if (!constructor)
        traceStep(InitStep::MethodMissing, "<init>", "()V");
    return jni.adopt(reached(InitStep::WayToInstanceFound, constructor) ? jni->NewObject(type, constructor) : nullptr);
}

bool findMethods(const Jni& jni, jclass type, bool late) {
    return std::ranges::all_of(requiredMethods(), [&](RequiredMethod* method) {
        if ((std::ranges::count(bridge.lateMethods, method->name) > 0) != late)
            return true;
        const jmethodID id = jni.method(type, method->name, method->signature.c_str());
        if (id)
            method->id = id;
        else
            traceStep(InitStep::MethodMissing, method->name, method->signature.c_str());
        return id != nullptr;
    });
}

bool registerNatives(const Jni& jni, jclass type) {
    std::vector<JNINativeMethod> table;
    for (const Native& native : bridge.natives)
        table.push_back({const_cast<char*>(native.name), const_cast<char*>(native.signature.c_str()), native.function});
    const jint code =
        table.empty() ? JNI_OK : jni->RegisterNatives(type, table.data(), static_cast<jint>(table.size()));
    if (code != JNI_OK)
        traceStep(InitStep::NativesRefused, code);
    return code == JNI_OK;
}

bool lookupFailed() {
    traceStep(InitStep::LookupFailed);
    return false;
}

bool connect(const Jni& jni) {
    const Local<jclass> type = jni.findClass(bridge.javaClass);
    if (!reached(InitStep::ClassFound, type))
        return lookupFailed();
    const Local<> object = findInstance(jni, type);
    if (!reached(InitStep::InstanceFound, object) || !findMethods(jni, type, false))
        return lookupFailed();
    traceStep(InitStep::MethodsFound);
    if (!registerNatives(jni, type))
        return false;
    if (!findMethods(jni, type, true))
        return lookupFailed();
    releaseInstance();
    instance = jni->NewGlobalRef(object);
    return instance != nullptr;
}

} // namespace

RequiredMethod::RequiredMethod(const char* name, std::string signature) : name(name), signature(std::move(signature)) {
    requiredMethods().push_back(this);
}

void setBridge(Bridge described) {
    releaseInstance();
    bridge = std::move(described);
}

s3eResult initBridge() {
    traceStep(InitStep::Begun);
    const Jni jni;
    if (connect(jni)) {
        traceStep(InitStep::Succeeded);
        return S3E_RESULT_SUCCESS;
    }
    traceStep(InitStep::Failed);
    if (jni.tvmClearJNIException() && !traceStep(InitStep::ExceptionLeft))
        s3eEdkTvmTrace(identity().name, kMethodsMissing);
    return S3E_RESULT_ERROR;
}

jobject javaInstance() {
    return instance;
}

void releaseInstance() {
    if (instance)
        Jni()->DeleteGlobalRef(std::exchange(instance, nullptr));
}

bool unregisterNatives() {
    const Jni jni;
    const Local<jclass> type = jni.findClass(bridge.javaClass);
    return !type || jni->UnregisterNatives(type) >= 0;
}

} // namespace tessarine::extensions
