#pragma once

#include "levelcomposer/exchange/BaseEditors.h"

#include <QDialog>

#include <functional>

namespace tessarine::level {

/// Has another editor import a file over the hub: stops it, starts it on the project's base, sends the command and
/// waits. It is accepted when the editor has answered; there is no time limit.
class ImportResourceDialog : public QDialog {
    Q_OBJECT

public:
    /// How one of the two editors is driven.
    struct Editor {
        /// Says which program it is, and what it takes over.
        QString task;
        /// Calls back once the hub has answered, which may just be starting, or cannot be reached.
        std::function<void(std::function<void(bool reached)>)> awaitHub;
        std::function<void()> stop;
        std::function<void()> start;
        std::function<void()> sendImport;
    };

    ImportResourceDialog(Editor editor, QWidget* parent);

    // What the hub reports of the editor. Each counts once, and only in its turn.
    void editorStopped();
    void editorStarted();
    void importEnded(const std::optional<IdMap>& newIds, int configId);

    [[nodiscard]] const ImportedResources& imported() const { return m_imported; }

private:
    enum class State { Waiting, Stopping, Starting, Importing, Done };

    [[nodiscard]] bool advance(State from, State to);

    Editor m_editor;
    State m_state = State::Waiting;
    ImportedResources m_imported;
};

} // namespace tessarine::level
