#pragma once

#include <QProcess>

#include <memory>
#include <optional>

namespace tessarine::test {

/// Does a part of a test in a process of its own, which keeps what came of it until it is killed. It is this test
/// program, started anew, so it shares no memory with the test. TESSARINE_OTHER_PROGRAM can give the command that
/// starts another system's build of it.
class OtherProcess {
public:
    /// What can be done so. Make it a global variable, which the other process finds by its name. A copy of the test
    /// program that has a part's name as its own does that part too, wherever somebody starts it.
    struct Part {
        /// Gives what is to be kept; null when it failed.
        using Work = std::shared_ptr<void> (*)(const QStringList& arguments);

        Part(const char* partName, Work partWork);

        const char* name;
        Work work;
    };

    explicit OtherProcess(const Part& part, const QStringList& arguments = {},
                          QProcessEnvironment environment = QProcessEnvironment::systemEnvironment());
    ~OtherProcess() { kill(); }

    enum class Outcome { Done, Failed, Died };
    /// Waits until the part is over.
    [[nodiscard]] Outcome await();
    void kill();

    /// For the start of every test program: when it is such a process, this does its part and does not return.
    static void doPart();

private:
    QProcess m_process;
};

} // namespace tessarine::test
