/*
 * Runs one JVM inside the test process and puts a changed copy of the JNI function table in front
 * of the real one. Libraries get their environment from SDL_AndroidGetJNIEnv, so their calls on
 * the starting thread pass through that copy, where lookups can be made to fail and global
 * references are counted. The harness's own lookups in command() go straight to the real table and
 * use up no planned failure. Warnings are collected apart from this, under a lock, as the JVM may
 * print from any thread.
 */
#include "tests/support/extensions/Java.h"

#include <cstdio>
#include <mutex>
#include <regex>
#include <stdexcept>
#include <utility>
#include <vector>

// Answers in place of SDL's function of that name. If nothing has started the JVM before, this
// call does, with JNI checks on.
extern "C" void* SDL_AndroidGetJNIEnv() {
    return tessarine::test::Java::instance().env();
}

// The JVM takes SIGSEGV for itself and frees little. A short context keeps its name out of a native's own leaks.
extern "C" [[gnu::no_sanitize_address]] const char* __asan_default_options() {
    return "handle_segv=0:malloc_context_size=2:print_suppressions=0";
}
// The sanitizer asks for this and the options above from within its own runtime, so neither may be
// instrumented.
extern "C" [[gnu::no_sanitize_address]] const char* __lsan_default_suppressions() {
    return "leak:libjvm.so\nleak:libjava.so\nleak:libjimage.so\nleak:libzip.so\n";
}

namespace tessarine::test {

namespace {

// No failure is planned. It must be -1, because that is what orMissing() leaves behind when it
// counts down from 0.
constexpr int kNever = -1;
// Must not be 0, which JVMTI reports for objects without a tag.
constexpr jlong kGameThreadTag = 1;

std::mutex warningsMutex;
std::string warnings;

const JNINativeInterface_* realFunctions = nullptr;
JNINativeInterface_ watchedFunctions;
int lookupsLeft = kNever;
int globals = 0;

jint JNICALL keepWarning(FILE*, const char* format, va_list arguments) {
    char text[1024];
    // Text beyond 1023 characters is cut, but the full length is returned, as vfprintf would.
    const int size = std::vsnprintf(text, sizeof text, format, arguments);
    const std::lock_guard lock(warningsMutex);
    warnings += text;
    std::fputs(text, stderr);
    return size;
}

// After failLookupAfter(2), two lookups pass while the counter goes from 2 to 0. The third gets
// "missing" and leaves -1, which is kNever, so the lookups after it succeed again.
const char* orMissing(const char* name) {
    return lookupsLeft != kNever && lookupsLeft-- == 0 ? "missing" : name;
}

// The JVM really searches for the wrong name, so the caller meets a genuine null and a pending
// exception.
template <auto function, typename Id>
Id JNICALL findMember(JNIEnv* env, jclass type, const char* name, const char* signature) {
    return (realFunctions->*function)(env, type, orMissing(name), signature);
}

void watch(JNIEnv* env) {
    // The whole table is copied first, so that every function not replaced below still works.
    watchedFunctions = *(realFunctions = env->functions);
    watchedFunctions.FindClass = [](JNIEnv* env, const char* name) {
        return realFunctions->FindClass(env, orMissing(name));
    };
    watchedFunctions.GetMethodID = findMember<&JNINativeInterface_::GetMethodID>;
    watchedFunctions.GetFieldID = findMember<&JNINativeInterface_::GetFieldID>;
    watchedFunctions.GetStaticFieldID = findMember<&JNINativeInterface_::GetStaticFieldID>;
    watchedFunctions.RegisterNatives = [](JNIEnv* env, jclass type, const JNINativeMethod* natives, jint count) {
        // The caller's table is const, hence the copy. One wrong name is enough to make the
        // registration fail, and there must be at least one entry.
        std::vector<JNINativeMethod> table(natives, natives + count);
        table.front().name = const_cast<char*>(orMissing(table.front().name));
        return realFunctions->RegisterNatives(env, type, table.data(), count);
    };
    watchedFunctions.NewGlobalRef = [](JNIEnv* env, jobject object) {
        return ++globals, realFunctions->NewGlobalRef(env, object);
    };
    watchedFunctions.DeleteGlobalRef = [](JNIEnv* env, jobject object) {
        --globals, realFunctions->DeleteGlobalRef(env, object);
    };
    // This changes the environment of the calling thread only. Other threads keep the real table,
    // which is why the counters need no lock.
    env->functions = &watchedFunctions;
}

// Must run on the thread whose local references are to be counted, since the tag marks that thread
// in the heap walk.
jvmtiEnv* inspectThisThread(JavaVM* vm) {
    jvmtiEnv* inspector = nullptr;
    const jvmtiCapabilities capabilities{.can_tag_objects = 1};
    jthread thread = nullptr;
    if (vm->GetEnv(reinterpret_cast<void**>(&inspector), JVMTI_VERSION_1_2) != JNI_OK ||
        inspector->AddCapabilities(&capabilities) != JVMTI_ERROR_NONE ||
        inspector->GetCurrentThread(&thread) != JVMTI_ERROR_NONE ||
        inspector->SetTag(thread, kGameThreadTag) != JVMTI_ERROR_NONE)
        throw std::runtime_error("the JVM does not show its references");
    return inspector;
}

// A byte array carries any text unchanged, whereas JNI's string functions expect modified UTF-8
// and end at a zero.
jbyteArray bytesOf(JNIEnv* env, const std::string& text) {
    const auto size = static_cast<jsize>(text.size());
    const jbyteArray bytes = env->NewByteArray(size);
    env->SetByteArrayRegion(bytes, 0, size, reinterpret_cast<const jbyte*>(text.data()));
    return bytes;
}

} // namespace

Java& Java::instance(bool checked) {
    static Java java(checked);
    return java;
}

Java::Java(bool checked) {
    std::vector<JavaVMOption> options{{const_cast<char*>("vfprintf"), reinterpret_cast<void*>(keepWarning)}};
    for (const char* option : {"-Djava.class.path=" TESSARINE_STAND_INS, "-Xmx256m", "-XX:+UseSerialGC",
                               "-XX:-UsePerfData", "-XX:TieredStopAtLevel=1"})
        options.push_back({const_cast<char*>(option), nullptr});
    if (checked)
        options.push_back({const_cast<char*>("-Xcheck:jni"), nullptr});
    // JNI_FALSE makes an option that the JVM does not know an error instead of skipping it.
    JavaVMInitArgs arguments{JNI_VERSION_1_8, static_cast<jint>(options.size()), options.data(), JNI_FALSE};
    JNIEnv* env = nullptr;
    if (JNI_CreateJavaVM(&m_vm, reinterpret_cast<void**>(&env), &arguments) != JNI_OK)
        throw std::runtime_error("the JVM does not start");
    watch(env);
    if (checked)
        m_inspector = inspectThisThread(m_vm);
}

JNIEnv* Java::env() const {
    thread_local void* env = nullptr;
    // For a thread that is attached already, this just returns its environment. A daemon thread
    // does not hold up the JVM's end.
    if (!env)
        m_vm->AttachCurrentThreadAsDaemon(&env, nullptr);
    return static_cast<JNIEnv*>(env);
}

std::string Java::command(const char* name, const std::string& argument) const {
    JNIEnv* jni = env();
    // Checked before any other call, so that an exception left by a library is not taken for a
    // failure of this command.
    if (jni->ExceptionCheck())
        throw std::runtime_error("a library has left an exception pending");
    // Popping this frame frees the references made here, which would otherwise show up in
    // localReferences(). The result is copied out first, as its array goes with the frame.
    jni->PushLocalFrame(16);
    const jclass stage = realFunctions->FindClass(jni, "stage/Stage");
    const jmethodID method = realFunctions->GetStaticMethodID(jni, stage, "command", "([B[B)[B");
    const auto bytes =
        static_cast<jbyteArray>(jni->CallStaticObjectMethod(stage, method, bytesOf(jni, name), bytesOf(jni, argument)));
    if (jni->ExceptionCheck()) {
        jni->ExceptionDescribe();
        throw std::runtime_error(name + (" failed for " + argument));
    }
    std::string result(static_cast<std::size_t>(jni->GetArrayLength(bytes)), '\0');
    jni->GetByteArrayRegion(bytes, 0, static_cast<jsize>(result.size()), reinterpret_cast<jbyte*>(result.data()));
    jni->PopLocalFrame(nullptr);
    return result;
}

std::string Java::takeWarnings() {
    const std::lock_guard lock(warningsMutex);
    // This is how the JVM begins to describe an exception, which is no warning.
    static const std::regex description(R"(Exception in thread "[^"]*" )");
    return std::regex_replace(std::exchange(warnings, {}), description, "");
}

void Java::failLookupAfter(int successes) const {
    lookupsLeft = successes;
}

bool Java::hasLookupFailed() const {
    // Ends the plan either way. Five allowed lookups of which three were made leave 2, so the
    // answer is false.
    return std::exchange(lookupsLeft, kNever) == kNever;
}

int Java::localReferences() const {
    jvmtiHeapCallbacks callbacks{};
    callbacks.heap_reference_callback = [](jvmtiHeapReferenceKind kind, const jvmtiHeapReferenceInfo* info, jlong,
                                           jlong, jlong, jlong*, jlong*, jint, void* count) {
        if (kind == JVMTI_HEAP_REFERENCE_JNI_LOCAL && info->jni_local.thread_tag == kGameThreadTag)
            ++*static_cast<int*>(count);
        // The roots are enough: follow none of them.
        return 0;
    };
    int count = 0;
    // Starts at the heap roots, as no object is given. It needs the inspector, which exists only
    // in a JVM started with `checked`.
    m_inspector->FollowReferences(0, nullptr, nullptr, &callbacks, &count);
    return count;
}

int Java::globalReferences() {
    return globals;
}

} // namespace tessarine::test
