#pragma once

#include "levelcomposer/exchange/BaseEditors.h"
#include "levelcomposer/mainwindow/workbench/Workbench.h"

#include <QDialog>

namespace tessarine::level {

/// Has another editor import a file over the hub: stops it, starts it on the project's base, sends the command and
/// waits. It is accepted when the editor has answered; there is no time limit.
class ImportResourceDialog : public QDialog {
    Q_OBJECT

public:
    /// How one of the two editors is driven.
    struct Editor {
        /// False when the hub cannot be reached.
        std::function<bool()> stop;
        std::function<void()> start;
        std::function<void()> sendImport;
    };

    ImportResourceDialog(Editor editor, QWidget* parent);

    // What the hub reports of the editor. Each counts once, and only in its turn.
    void editorStopped();
    void editorStarted();
    void importEnded(const IdMap& newIds, int configId);

    [[nodiscard]] const ImportedResources& imported() const { return m_imported; }

private:
    enum class State { Waiting, Stopping, Starting, Importing, Done };

    [[nodiscard]] bool advance(State from, State to);

    Editor m_editor;
    State m_state = State::Waiting;
    ImportedResources m_imported;
};

/// The real AssetComposer and TextComposer, each behind such a dialog.
class LinkedBaseEditors : public BaseEditors {
public:
    explicit LinkedBaseEditors(const Workbench& bench) : m_bench(bench) {}

    [[nodiscard]] std::optional<ImportedResources> importResources(const QString& path, Source source) override;
    [[nodiscard]] std::optional<IdMap> importTexts(const QString& path, const IdMap& resourceIds,
                                                   Source source) override;

private:
    const Workbench& m_bench;
};

} // namespace tessarine::level
