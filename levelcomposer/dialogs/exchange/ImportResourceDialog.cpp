#include "levelcomposer/dialogs/exchange/ImportResourceDialog.h"

#include "common/ui/Controls.h"

#include <QLabel>
#include <QPointer>
#include <QPushButton>

namespace tessarine::level {

ImportResourceDialog::ImportResourceDialog(Editor editor, QWidget* parent)
    : QDialog(parent), m_editor(std::move(editor)) {
    setWindowTitle(tr("Dialog"));
    auto* task = new QLabel(m_editor.task);
    auto* label =
        new QLabel(tr("Press Start to import resources. \n Press Cancel if you don't want to import resources."));
    auto* offline = new QLabel(tr("The project is not connected to EditorHub, which an import needs."));
    task->setAlignment(Qt::AlignCenter);
    label->setAlignment(Qt::AlignCenter);
    offline->setAlignment(Qt::AlignCenter);
    auto* start = named<QPushButton>("startButton", tr("Start"));
    auto* cancel = named<QPushButton>("cancelButton", tr("Cancel"));
    setLayout(column({task, label, offline, rowWidget({kStretch, start, cancel})}));
    offline->hide();

    connect(cancel, &QPushButton::clicked, this, &QDialog::reject);
    connect(this, &QDialog::finished, this, [this] { m_state = State::Done; });
    connect(start, &QPushButton::clicked, this, [this, start, offline] {
        start->hide();
        offline->hide();
        m_editor.awaitHub([=, this, dialog = QPointer(this)](bool reached) {
            if (!dialog || !advance(State::Waiting, reached ? State::Stopping : State::Waiting))
                return;
            start->setHidden(reached);
            offline->setHidden(reached);
            if (reached)
                m_editor.stop();
        });
    });
}

bool ImportResourceDialog::advance(State from, State to) {
    if (m_state != from)
        return false;
    m_state = to;
    return true;
}

void ImportResourceDialog::editorStopped() {
    if (advance(State::Stopping, State::Starting))
        m_editor.start();
}

void ImportResourceDialog::editorStarted() {
    if (advance(State::Starting, State::Importing))
        m_editor.sendImport();
}

void ImportResourceDialog::importEnded(const std::optional<IdMap>& newIds, int configId) {
    if (!advance(State::Importing, State::Done))
        return;
    m_imported = {newIds.has_value(), newIds.value_or(IdMap()), configId};
    m_editor.stop();
    accept();
}

} // namespace tessarine::level
