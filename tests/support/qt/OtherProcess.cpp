/*
 * Runs a named part of a test in a second process. Parts enter themselves in a shared table, the
 * constructor hands the wanted name over in an environment variable, and doPart() in the new
 * process looks it up, runs it and prints one of two phrases. await() finds that phrase on
 * standard output, and the process then stays alive with its result until it is killed.
 */
#include "tests/support/qt/OtherProcess.h"

#include "tests/support/qt/QtTesting.h"

#include <QCoreApplication>
#include <QFileInfo>

#include <cstdio>
#include <cstdlib>
#include <map>

namespace tessarine::test {

namespace {

constexpr char kPart[] = "TESSARINE_TEST_PART";
constexpr char kDone[] = "the part is done";
constexpr char kFailed[] = "the part has failed";

// The table is made at its first use, so parts that are global variables in other source files can
// register in whatever order these are initialised.
std::map<QString, OtherProcess::Part::Work>& parts() {
    static std::map<QString, OtherProcess::Part::Work> all;
    return all;
}

} // namespace

OtherProcess::Part::Part(const char* partName, Work partWork) : name(partName), work(partWork) {
    parts()[name] = work;
}

OtherProcess::OtherProcess(const Part& part, const QStringList& arguments, QProcessEnvironment environment) {
    environment.insert(kPart, part.name);
    m_process.setProcessEnvironment(environment);
    m_process.setProcessChannelMode(QProcess::ForwardedErrorChannel);
    QStringList command = QProcess::splitCommand(qEnvironmentVariable("TESSARINE_OTHER_PROGRAM"));
    if (command.isEmpty())
        command << QCoreApplication::applicationFilePath();
    const QString program = command.takeFirst();
    m_process.start(program, command + arguments);
}

OtherProcess::Outcome OtherProcess::await() {
    QByteArray said;
    const bool over = waitUntil([&] {
        said += m_process.readAllStandardOutput();
        return said.contains(kDone) || said.contains(kFailed) || m_process.state() == QProcess::NotRunning;
    });
    EXPECT_TRUE(over);
    // Died also covers a deadline that passed without either phrase.
    return said.contains(kDone) ? Outcome::Done : said.contains(kFailed) ? Outcome::Failed : Outcome::Died;
}

void OtherProcess::kill() {
    m_process.kill();
    m_process.waitForFinished(kDeadlineMs);
}

void OtherProcess::doPart() {
    const QString ownName = QFileInfo(QCoreApplication::applicationFilePath()).baseName();
    const auto part = parts().find(qEnvironmentVariable(kPart, ownName));
    if (part == parts().end())
        return;
    const std::shared_ptr<void> kept = part->second(QCoreApplication::arguments().mid(1));
    std::puts(kept ? kDone : kFailed);
    // A pipe is buffered: without the flush the phrase would stay in this process while getchar()
    // blocks, and await() would see nothing.
    std::fflush(stdout);
    // Ends with the test, should that be killed.
    std::getchar();
    std::_Exit(EXIT_SUCCESS);
}

} // namespace tessarine::test
