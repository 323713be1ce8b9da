/*
 * Keeps the user's tools in the settings as two lists, one of paths and one of names, matched by
 * position. The menu is built from the tools read back, and each entry carries its own path to
 * launchUtility(), which picks the way to start it by the file's suffix. The arguments are asked
 * for only there, so the function that gives them must not be empty.
 */
#include "common/ui/UtilitiesMenu.h"

#include "common/environment/Log.h"
#include "common/environment/LogLevels.h"
#include "common/environment/Scripts.h"
#include "common/ui/Icons.h"

#include <QFileInfo>

namespace tessarine {

namespace {

constexpr char kPathsKey[] = "editor_utilities";
constexpr char kNamesKey[] = "editor_utilities_names";

bool isProgram(const QFileInfo& file) {
    return file.isExecutable() || QStringList{"exe", "bat", "cmd"}.contains(file.suffix());
}

} // namespace

QString Utility::title() const {
    // baseName() ends at the first dot: "my.tool.exe" is shown as "my".
    return name.isEmpty() ? QFileInfo(path).baseName() : name;
}

QList<Utility> readUtilities(const QSettings& store) {
    const QStringList names = store.value(kNamesKey).toStringList();
    QList<Utility> utilities;
    // The paths decide how many tools there are. The size of the list so far is the index of the
    // next name, and value() gives an empty one where the names run out.
    for (const QString& path : store.value(kPathsKey).toStringList())
        utilities << Utility{names.value(utilities.size()), path};
    return utilities;
}

void writeUtilities(QSettings& store, const QList<Utility>& utilities) {
    QStringList names;
    QStringList paths;
    for (const Utility& utility : utilities) {
        names << utility.name;
        paths << utility.path;
    }
    store.setValue(kPathsKey, paths);
    store.setValue(kNamesKey, names);
}

UtilitiesMenu::UtilitiesMenu(Prompts& prompts, ProcessStarter& starter, std::function<QStringList()> arguments,
                             QWidget* parent)
    : QMenu(parent), m_prompts(prompts), m_starter(starter), m_arguments(std::move(arguments)) {}

bool UtilitiesMenu::createMenu(const QList<Utility>& utilities, const QList<QAction*>& ownEntries) {
    // This also deletes the entries that the menu made for tools before, but not the editor's own,
    // which have another owner.
    clear();
    setTitle(tr("Utilities"));
    addActions(ownEntries);
    if (!ownEntries.isEmpty() && !utilities.isEmpty())
        addSeparator();
    for (const Utility& utility : utilities) {
        // The entry copies the path, as the list may be gone by the time the user clicks.
        if (QFileInfo::exists(utility.path))
            addAction(tessarine::icon("utilities"), utility.title(), this,
                      [this, path = utility.path] { launchUtility(path); });
        else
            writeLog(kFailureLogLevel, QString("UtilitiesMenu::createMenu file %1 doesn't exist").arg(utility.path));
    }
    return !actions().isEmpty();
}

void UtilitiesMenu::launchUtility(const QString& path) {
    const QFileInfo file(path);
    if (file.suffix() == "py" || file.suffix() == "pyw") {
        // The interpreter is the program here, so the script has to come first among the
        // arguments. It runs in its own folder.
        const QStringList arguments = QStringList{file.absoluteFilePath()} + m_arguments();
        if (!m_starter.startDetached({pythonInterpreter(), arguments, file.absolutePath()}))
            m_prompts.warn(tr("Error"), tr("Viewer params editor is unable to launch!"));
    } else if (isProgram(file) || !file.exists()) {
        // A file that has vanished since the menu was built also comes here, so that a failed
        // start is reported and not passed over.
        if (!m_starter.startDetached({file.absoluteFilePath(), m_arguments(), {}}))
            m_prompts.warn(tr("Error"), tr("Asset Composer cannot be running!"));
    }
}

} // namespace tessarine
