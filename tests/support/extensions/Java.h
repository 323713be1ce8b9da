#pragma once

#include <jvmti.h>

#include <string>

namespace tessarine::test {

/// The process's JVM, with the stand-ins for an application's classes. It starts when it is first asked for.
class Java {
public:
    /// With `checked`, which holds from the first call on, the JVM warns of every misuse of JNI.
    static Java& instance(bool checked = true);

    /// The calling thread's.
    [[nodiscard]] JNIEnv* env() const;
    /// Runs one of the methods "for the tests" in Stage.java.
    std::string command(const char* name, const std::string& argument = {}) const;
    [[nodiscard]] std::string takeCalls() const { return command("takeCalls"); }
    void answer(const std::string& literal) const { command("answer", literal); }
    [[nodiscard]] static std::string takeWarnings();

    /// Lets that many of this thread's lookups of a class, a field or a method succeed, and the next one fail as for
    /// something that is missing. Registering natives counts as one too.
    void failLookupAfter(int successes) const;
    /// Ends that, and tells whether the failure came.
    [[nodiscard]] bool hasLookupFailed() const;
    /// Made less deleted, on this thread.
    [[nodiscard]] static int globalReferences();
    /// Those that the thread which started the JVM holds. The JVM's own warning of too many misses a slow leak.
    [[nodiscard]] int localReferences() const;

private:
    explicit Java(bool checked);

    JavaVM* m_vm = nullptr;
    jvmtiEnv* m_inspector = nullptr;
};

} // namespace tessarine::test
