#pragma once

#include "common/environment/ProcessStarter.h"
#include "common/environment/Prompts.h"

#include <QList>
#include <QMenu>
#include <QSettings>

#include <functional>

namespace tessarine {

/// One of the user's own tools: a program, a batch file or a Python script.
struct Utility {
    QString name;
    QString path;

    /// The name, or the file's when there is none.
    [[nodiscard]] QString title() const;
    bool operator==(const Utility&) const = default;
};

[[nodiscard]] QList<Utility> readUtilities(const QSettings& store);
void writeUtilities(QSettings& store, const QList<Utility>& utilities);

/// The "Utilities" menu of an editor, which starts the user's own tools.
class UtilitiesMenu : public QMenu {
    Q_OBJECT

public:
    /// `arguments` gives what a tool is started with, at the moment when it is chosen.
    UtilitiesMenu(Prompts& prompts, ProcessStarter& starter, std::function<QStringList()> arguments,
                  QWidget* parent = nullptr);

    /// Replaces the entries: the editor's own, which the menu does not own, then the tools whose files exist.
    /// False when that leaves the menu empty.
    bool createMenu(const QList<Utility>& utilities, const QList<QAction*>& ownEntries = {});

    /// Does nothing for a file that is neither a program nor a Python script.
    void launchUtility(const QString& path);

private:
    Prompts& m_prompts;
    ProcessStarter& m_starter;
    std::function<QStringList()> m_arguments;
};

} // namespace tessarine
