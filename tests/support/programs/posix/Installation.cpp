/*
 * Gives a test its own installation: the programs, a home folder and an environment that points
 * into it. start() runs a program there, directly or through Wine, and hands back a RunningProgram
 * that gathers the output and judges the end. When the installation goes, whatever still runs from
 * its program folder is killed, found by the paths in /proc.
 */
#include "tests/support/programs/Installation.h"

#include "tests/support/files/TestFolders.h"

#include <QDir>

#include <csignal>

namespace tessarine::test {

namespace fs = std::filesystem;

namespace {

constexpr char kWine[] = "wine";

/// Programs are large and never written to, so they are linked where the file system allows it.
void copyPortableFolder(const fs::path& source, const fs::path& target) {
    fs::create_directory(target);
    for (const fs::directory_entry& entry : fs::directory_iterator(source)) {
        const fs::path copy = target / entry.path().filename();
        const bool isProgram =
            !entry.is_directory() && (entry.status().permissions() & fs::perms::owner_exec) != fs::perms::none;
        std::error_code notLinked;
        // A hard link, unlike a symbolic one, leaves /proc naming the path in the copy, which
        // processesBelow() searches for. A failure lands in notLinked, and the file is copied
        // instead.
        if (isProgram)
            fs::create_hard_link(entry.path(), copy, notLinked);
        if (!isProgram || notLinked)
            fs::copy(entry.path(), copy, fs::copy_options::recursive);
    }
}

} // namespace

RunningProgram::RunningProgram(const QString& path, const QStringList& arguments, const QString& workingFolder,
                               const QProcessEnvironment& environment) {
    m_process.setProcessChannelMode(QProcess::MergedChannels);
    m_process.setProcessEnvironment(environment);
    m_process.setWorkingDirectory(workingFolder);
    m_process.start(path, arguments);
    EXPECT_TRUE(m_process.waitForStarted(kDeadlineMs)) << path << ": " << m_process.errorString();
}

// Killing comes first, so that the output read afterwards is complete and a sanitizer's report
// fails the test even if nobody asked for the output.
RunningProgram::~RunningProgram() {
    m_process.kill();
    m_process.waitForFinished();
    EXPECT_FALSE(output().contains("Sanitizer") || output().contains("runtime error:")) << output();
    if (testing::Test::HasFailure())
        std::cerr << "Output of " << m_process.program() << ":\n" << output() << '\n';
}

void RunningProgram::requestEnd() {
    if (m_process.program() != kWine)
        return m_process.terminate();
    // Windows asks a program's windows.
    QProcess request;
    request.setProcessEnvironment(m_process.processEnvironment());
    // start() puts the path of the .exe first among the arguments, and taskkill wants the bare
    // file name.
    request.start(kWine, {"taskkill", "/im", QFileInfo(m_process.arguments().first()).fileName()});
    EXPECT_TRUE(request.waitForFinished(kDeadlineMs));
}

// Gives the exit code, or -1 if the program still runs at the deadline or a signal ended it. After
// a signal, exitCode() holds the signal's number.
int RunningProgram::awaitExit(int deadlineMs) {
    const bool ended = waitUntil([this] { return !isRunning(); }, deadlineMs);
    if (ended && m_process.exitStatus() == QProcess::NormalExit)
        return m_process.exitCode();
    // Wine kills a program that has ended but is still there a second later, as happens on a busy machine.
    if (ended && m_process.program() == kWine && m_process.exitCode() == SIGKILL)
        return 0;
    std::cerr << (ended ? "Ended by signal " + std::to_string(m_process.exitCode()) : "Still running") << '\n';
    return -1;
}

QString RunningProgram::output() {
    if (m_process.isOpen())
        m_output += m_process.readAll();
    // The bytes of all reads are decoded together, as a character of several bytes may be split
    // between two of them.
    return QString::fromUtf8(m_output);
}

Installation::Installation(const Display* display) {
    const QString windowsPrograms = Wine::programs();
    copyPortableFolder(windowsPrograms.isEmpty() ? test::binFolder() : toPath(windowsPrograms), toPath(binFolder()));
    // create_directory() makes one level, so the home folder has to come before the folders in it.
    const std::pair<const char*, const char*> folders[] = {{"HOME", ""},
                                                           {"XDG_CONFIG_HOME", "/config"},
                                                           {"XDG_DATA_HOME", "/data"},
                                                           {"XDG_RUNTIME_DIR", "/run"},
                                                           {"TMPDIR", "/tmp"}};
    for (const auto& [variable, name] : folders) {
        fs::create_directory(toPath(homeFolder() + name));
        fs::permissions(toPath(homeFolder() + name), fs::perms::owner_all);
        m_environment.insert(variable, homeFolder() + name);
    }
    m_environment.remove("QT_QPA_PLATFORM");
    // Tests already run side by side; the software driver's thread for each core would only wait for the others.
    m_environment.insert("LP_NUM_THREADS", "0");
    if (display) {
        m_environment.insert("DISPLAY", display->name());
        m_environment.remove("SDL_VIDEODRIVER");
    }
    // The temporary QSettings writes its file when it is destroyed at the end of this statement,
    // before a program can look for it.
    settings(programName(Program::EditorHub))->setValue("editor_port", hubPort());
    if (!windowsPrograms.isEmpty())
        m_wine.emplace(homeFolder() + "/wine", m_environment);
}

// Looks again after each round of kills, since a program may have started another in the meantime.
// A round that finds nothing ends the wait.
Installation::~Installation() {
    const bool allGone = waitUntil([this] {
        // The slash keeps out a neighbour whose name merely begins alike, as /a/bin2 does with
        // /a/bin.
        const QList<qint64> processes = processesBelow(binFolder() + '/');
        for (const qint64 process : processes)
            kill(static_cast<pid_t>(process), SIGKILL);
        return processes.isEmpty();
    });
    EXPECT_TRUE(allGone);
}

RunningProgram& Installation::start(Program program, const QStringList& arguments, const QString& workingFolder) {
    return start(programFileName(program), arguments, workingFolder);
}

RunningProgram& Installation::start(const QString& fileName, const QStringList& arguments,
                                    const QString& workingFolder) {
    QString program = binFolder() + '/' + fileName;
    QStringList itsArguments = arguments;
    if (m_wine && !QFileInfo::exists(program + ".exe")) {
        program = fromPath(test::binFolder()) + '/' + fileName;
    } else if (m_wine) {
        m_wine->takeSettings(settingsFolder());
        // The program is put in front after this step, so its path keeps the slashes by which
        // requestEnd() finds the file name.
        std::ranges::transform(itsArguments, itsArguments.begin(), &Wine::pathFor);
        itsArguments.prepend(program + ".exe");
        program = kWine;
    }
    return m_programs.emplace_back(program, itsArguments, workingFolder.isEmpty() ? homeFolder() : workingFolder,
                                   m_environment);
}

QString Installation::settingsFolder() const {
    return QString("%1/config/%2").arg(homeFolder(), kOrganisationName);
}

std::unique_ptr<QSettings> Installation::settings(const QString& application) const {
    return std::make_unique<QSettings>(QString("%1/%2.conf").arg(settingsFolder(), application),
                                       QSettings::NativeFormat);
}

// In Wine, /proc names Wine's own loader as the executable, so paths tell nothing there.
QList<qint64> Installation::processesOf(Program program) const {
    return m_wine ? m_wine->processesOf(programName(program))
                  : processesBelow(binFolder() + '/' + programFileName(program));
}

QList<qint64> Installation::processesBelow(const QString& pathStart) const {
    QList<qint64> processes;
    for (const QString& id : QDir("/proc").entryList({"[1-9]*"}, QDir::Dirs)) {
        // A process that has just ended, or that belongs to another user, gives an empty path,
        // which does not match.
        std::error_code gone;
        if (fromPath(fs::read_symlink(toPath("/proc/" + id + "/exe"), gone)).startsWith(pathStart))
            processes << id.toLongLong();
    }
    return processes;
}

} // namespace tessarine::test
