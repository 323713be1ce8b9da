#include "tests/support/qt/QtTesting.h"

#include "common/environment/EditorProjectOptions.h"

#include <QSettings>

#include <linux/capability.h>
#include <sys/syscall.h>
#include <unistd.h>

namespace tessarine {
namespace {

using testing::IsEmpty;

/// While it lives, root may write no more than any other user.
class WithoutRootsPower {
public:
    WithoutRootsPower() {
        syscall(SYS_capget, &m_header, m_rights);
        __user_cap_data_struct fewer[2]{m_rights[0], m_rights[1]};
        fewer[0].effective &= ~(1U << CAP_DAC_OVERRIDE);
        syscall(SYS_capset, &m_header, fewer);
    }
    ~WithoutRootsPower() { syscall(SYS_capset, &m_header, m_rights); }

private:
    __user_cap_header_struct m_header{_LINUX_CAPABILITY_VERSION_3, 0};
    __user_cap_data_struct m_rights[2]{};
};

TEST(ProjectOptions, BeginWithAnAdministratorsWhereTheUserMayNotChangeThem) {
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

    QFile::setPermissions(folder.path(), QFile::ReadOwner | QFile::ExeOwner);
    const WithoutRootsPower user;
    EditorProjectOptions own = read("/games/A/A.ridova");
    EXPECT_EQ(std::pair(own.workMode, own.editorLogMode), std::pair(WorkMode::MultiUser, 4));
    EXPECT_THAT(own.unfinishedExportPaths, IsEmpty());
    own.editorLogMode = 1;
    EXPECT_TRUE(own.writeEditorOptions());

    own = read("/games/A/A.ridova");
    EXPECT_EQ(std::pair(own.workMode, own.editorLogMode), std::pair(WorkMode::MultiUser, 1));
    EXPECT_EQ(folder.read("projects.ini"), before);
    QFile::setPermissions(folder.path(), QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
}

} // namespace
} // namespace tessarine
