/*
 * Builds a small prefix for Wine beside a shared one: the registry and the user folders are its
 * own, the system's files are links. The constructor adds variables to an environment that it
 * borrows, so that programs started with it, and the tools that run() starts, work in this prefix.
 * Settings travel from .conf files into the registry by an import, and running programs are found
 * in /proc by name and prefix.
 */
#include "tests/support/programs/Wine.h"

#include "common/environment/Programs.h"
#include "tests/support/qt/QtTesting.h"

#include <QDir>
#include <QProcess>
#include <QSettings>

namespace tessarine::test {
namespace {

/// These report a size of 0, so only reading to the end gives their content.
QByteArray readProcFile(const QString& path) {
    // A file that cannot be opened, as when its process has just ended, counts as empty and
    // matches no name.
    QFile file(path);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

} // namespace

QString Wine::programs() {
    return qEnvironmentVariable("TESSARINE_WINDOWS_PROGRAMS");
}

Wine::Wine(QString folder, QProcessEnvironment& environment) : m_folder(std::move(folder)), m_environment(environment) {
    namespace fs = std::filesystem;
    const fs::path shared = toPath(qEnvironmentVariable("WINEPREFIX"));
    const fs::path own = toPath(m_folder);
    // A step that fails is passed over; the check further down asks for the registry and the
    // Windows folder.
    std::error_code error;
    fs::create_directories(own / "dosdevices", error);
    fs::create_directories(own / "drive_c", error);
    fs::create_directory_symlink("../drive_c", own / "dosdevices/c:", error);
    // pathFor() counts on this drive to reach the whole file system.
    fs::create_directory_symlink("/", own / "dosdevices/z:", error);
    // Copies, not links, as takeSettings() changes the registry.
    for (const char* file : {"system.reg", "user.reg", "userdef.reg", ".update-timestamp"})
        fs::copy(shared / file, own / file, error);
    for (const char* part : {"windows", "Program Files", "Program Files (x86)", "ProgramData"})
        fs::create_directory_symlink(shared / "drive_c" / part, own / "drive_c" / part, error);
    // Nobody else's saved games and settings.
    for (const fs::directory_entry& user : fs::directory_iterator(shared / "drive_c/users", error)) {
        // Without the last three, dialogs that open files crash.
        for (const char* part : {"AppData/Local", "AppData/LocalLow", "AppData/Roaming", "Documents", "Temp", "Desktop",
                                 "Favorites", "Links"})
            fs::create_directories(own / "drive_c/users" / user.path().filename() / part, error);
    }
    EXPECT_TRUE(fs::exists(own / "system.reg") && fs::exists(own / "drive_c/windows"))
        << "WINEPREFIX names no prefix of Wine";

    m_environment.insert("WINEPREFIX", m_folder);
    // Some editions of Windows lack those that play films.
    m_environment.insert("WINEDLLOVERRIDES", "mscoree=;mshtml=;evr,mf,mfplat=");
    // Keeps Wine's own messages out of the programs' output.
    m_environment.insert("WINEDEBUG", "-all");
}

// Waiting for the server's end means that nothing in the prefix still writes to the folder
// afterwards.
Wine::~Wine() {
    run("wineserver", {"--kill"});
    run("wineserver", {"--wait"});
}

void Wine::takeSettings(const QString& folder) const {
    // Without a panel on the screen, it would be a window of its own that takes the keyboard.
    QString entries = "\n[HKEY_CURRENT_USER\\Software\\Wine\\X11 Driver]\n\"ShowSystray\"=\"N\"\n";
    for (const QFileInfo& file : QDir(folder).entryInfoList({"*.conf"}, QDir::Files)) {
        const QSettings settings(file.filePath(), QSettings::NativeFormat);
        entries += QString("\n[HKEY_CURRENT_USER\\Software\\%1\\%2]\n").arg(kOrganisationName, file.completeBaseName());
        // Each value goes in as a string, with backslashes doubled as .reg files demand: C:\a
        // becomes C:\\a.
        for (const QString& key : settings.allKeys())
            entries += QString("\"%1\"=\"%2\"\n").arg(key, settings.value(key).toString().replace('\\', "\\\\"));
    }
    const QString list = m_folder + "/settings.reg";
    EXPECT_TRUE(writeFile(list, ("Windows Registry Editor Version 5.00\n" + entries).toUtf8()));
    run("wine", {"reg", "import", pathFor(list)});
}

// With programs for Windows, /tmp/a becomes Z:\tmp\a, while -v stays. replace() changes the string
// itself, hence the copy.
QString Wine::pathFor(const QString& argument) {
    return argument.startsWith('/') && !programs().isEmpty() ? "Z:" + QString(argument).replace('/', '\\') : argument;
}

QList<qint64> Wine::processesOf(const QString& programName) const {
    // The system keeps so much of a process's name.
    constexpr int kNameLength = 15;
    // A program called ProgramRunner is looked for as ProgramRunner.e, for example.
    const QByteArray name = (programName + ".exe").left(kNameLength).toUtf8();
    // Compared with a whole entry, so /a/wine2 is not taken for /a/wine.
    const QByteArray prefix = "WINEPREFIX=" + m_folder.toUtf8();
    QList<qint64> processes;
    for (const QString& id : QDir("/proc").entryList({"[1-9]*"}, QDir::Dirs)) {
        const QString process = "/proc/" + id;
        if (readProcFile(process + "/comm").trimmed() == name &&
            readProcFile(process + "/environ").split('\0').contains(prefix))
            processes << id.toLongLong();
    }
    return processes;
}

void Wine::run(const QString& tool, const QStringList& arguments) const {
    QProcess process;
    process.setProcessEnvironment(m_environment);
    process.setProcessChannelMode(QProcess::MergedChannels);
    process.start(tool, arguments);
    EXPECT_TRUE(process.waitForFinished(kDeadlineMs)) << tool << ' ' << arguments.join(' ');
}

} // namespace tessarine::test
