/*
 * Checks how settings, exports and logs behave when the installation's folder cannot be written
 * to. A guard object closes a temporary folder while it lives, so what a test writes before it
 * plays the administrator and what follows plays the user. The user's options must start from the
 * administrator's, without the list of unfinished exports, and must be saved without touching the
 * closed file.
 */
#include "tests/support/qt/QtTesting.h"

#include "common/environment/Folders.h"
#include "common/environment/Log.h"
#include "project/settings/EditorSettings.h"

#include <QDir>
#include <QScopeGuard>

#include <linux/capability.h>
#include <sys/syscall.h>
#include <unistd.h>

namespace tessarine::level {
namespace {

using testing::IsEmpty;

/// Nobody may write into the folder while this lives, not even root.
class Closed {
public:
    explicit Closed(QString folder) : m_folder(std::move(folder)) {
        QFile::setPermissions(m_folder, QFile::ReadOwner | QFile::ExeOwner);
        syscall(SYS_capget, &m_header, m_rights);
        __user_cap_data_struct fewer[2]{m_rights[0], m_rights[1]};
        // Root passes permission bits by through this capability, so taking away the write bit is
        // not enough. Only the effective set shrinks; the permitted set keeps the bit, which lets
        // the destructor raise it again.
        fewer[0].effective &= ~(1U << CAP_DAC_OVERRIDE);
        syscall(SYS_capset, &m_header, fewer);
    }
    ~Closed() {
        syscall(SYS_capset, &m_header, m_rights);
        QFile::setPermissions(m_folder, QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
    }

private:
    QString m_folder;
    // Version 3 carries 64 capability bits in two structs of 32, hence the arrays of two. Pid 0
    // means the calling thread.
    __user_cap_header_struct m_header{_LINUX_CAPABILITY_VERSION_3, 0};
    __user_cap_data_struct m_rights[2]{};
};

TEST(AClosedInstallation, GivesTheUserAnAdministratorsProjectOptionsToStartWith) {
    const test::QtTemporaryFolder folder;
    const PlatformSets platforms;
    const auto read = [&](const QString& game) {
        EditorProjectOptions options(platforms);
        options.readEditorOptions(folder.path(), game, false);
        return options;
    };
    EditorProjectOptions shared = read("/games/A/A.ridova");
    shared.workMode = WorkMode::MultiUser;
    shared.editorLogMode = 4;
    shared.unfinishedExportPaths << "/administrator";
    ASSERT_TRUE(shared.writeEditorOptions());
    const QByteArray before = folder.read("projects.ini");

    const Closed closed(folder.path());
    EditorProjectOptions own = read("/games/A/A.ridova");
    EXPECT_EQ(std::pair(own.workMode, own.editorLogMode), std::pair(WorkMode::MultiUser, 4));
    EXPECT_THAT(own.unfinishedExportPaths, IsEmpty());
    own.editorLogMode = 1;
    EXPECT_TRUE(own.writeEditorOptions());

    own = read("/games/A/A.ridova");
    EXPECT_EQ(std::pair(own.workMode, own.editorLogMode), std::pair(WorkMode::MultiUser, 1));
    EXPECT_EQ(folder.read("projects.ini"), before);
}

TEST(AClosedInstallation, LeavesTheUserAPlaceForExportsAndLogs) {
    // The system folder outlasts the test, so it is put back. Declared first, the guard runs last,
    // after the folder is open again and gone.
    const QScopeGuard restore([shipped = systemDir()] { setSystemDir(shipped.chopped(1)); });
    const test::QtTemporaryFolder folder;
    const Closed closed(folder.path());
    EditorOptions options("_closed");
    options.customSysPath = folder.path();
    options.readEditorOptions();
    ASSERT_EQ(systemDir(), folder / "");
    EXPECT_TRUE(makeFolder(options.defaultExportDir)) << options.defaultExportDir;
    initLogFile("LevelComposer", QDateTime::currentDateTime());
    writeLog("one");
    EXPECT_THAT(QDir(logFileDir()).entryList(QDir::Files), testing::SizeIs(1)) << logFileDir();
}

} // namespace
} // namespace tessarine::level
