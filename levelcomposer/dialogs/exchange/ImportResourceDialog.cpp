#include "levelcomposer/dialogs/exchange/ImportResourceDialog.h"

#include "levelcomposer/dialogs/options/FormFields.h"

#include <QApplication>
#include <QLabel>
#include <QMainWindow>
#include <QPushButton>

namespace tessarine::level {

namespace {

/// The caller may show the wait cursor, but the dialog waits for the user.
bool isAccepted(QDialog& dialog) {
    QApplication::setOverrideCursor(Qt::ArrowCursor);
    const int result = dialog.exec();
    QApplication::restoreOverrideCursor();
    return result == QDialog::Accepted;
}

} // namespace

ImportResourceDialog::ImportResourceDialog(Editor editor, QWidget* parent)
    : QDialog(parent), m_editor(std::move(editor)) {
    setWindowTitle(tr("Dialog"));
    auto* label =
        new QLabel(tr("Press Start to import resources. \n Press Cancel if you don't want to import resources."));
    auto* offline = new QLabel(tr("The project is not connected to EditorHub, which an import needs."));
    label->setAlignment(Qt::AlignCenter);
    offline->setAlignment(Qt::AlignCenter);
    auto* start = named(new QPushButton(tr("Start")), "startButton");
    auto* cancel = named(new QPushButton(tr("Cancel")), "cancelButton");
    setLayout(boxOf(QBoxLayout::TopToBottom, {label, offline, row({nullptr, start, cancel})}));
    offline->hide();

    connect(cancel, &QPushButton::clicked, this, &QDialog::reject);
    connect(this, &QDialog::finished, this, [this] { m_state = State::Done; });
    connect(start, &QPushButton::clicked, this, [this, start, offline] {
        const bool asked = m_editor.stop();
        m_state = asked ? State::Stopping : State::Waiting;
        start->setHidden(asked);
        offline->setHidden(asked);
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

void ImportResourceDialog::importEnded(const IdMap& newIds, int configId) {
    if (!advance(State::Importing, State::Done))
        return;
    m_imported = {newIds, configId};
    m_editor.stop();
    accept();
}

std::optional<ImportedResources> LinkedBaseEditors::importResources(const QString& path, Source source) {
    EditorDataTransfer& link = m_bench.link;
    ImportResourceDialog dialog({.stop = [&] { return link.stopAssetComposer(); },
                                 .start = [&] { m_bench.editors.callAssetComposer(); },
                                 .sendImport = [&] { link.importResources(path, source == Source::HiddenConfig); }},
                                &m_bench.window);
    QObject::connect(&link, &EditorDataTransfer::assetComposerStopped, &dialog, &ImportResourceDialog::editorStopped);
    QObject::connect(&link, &EditorDataTransfer::assetComposerStarted, &dialog, &ImportResourceDialog::editorStarted);
    QObject::connect(&link, &EditorDataTransfer::assetComposerEndImport, &dialog, &ImportResourceDialog::importEnded);
    if (!isAccepted(dialog))
        return std::nullopt;
    m_bench.bases.updateResources();
    return dialog.imported();
}

std::optional<IdMap> LinkedBaseEditors::importTexts(const QString& path, const IdMap& resourceIds, Source source) {
    EditorDataTransfer& link = m_bench.link;
    ImportResourceDialog dialog(
        {.stop = [&] { return link.stopTextComposer(); },
         .start = [&] { m_bench.editors.callTextComposer(); },
         .sendImport = [&] { link.importTexts(path, resourceIds, source == Source::HiddenConfig); }},
        &m_bench.window);
    QObject::connect(&link, &EditorDataTransfer::textComposerStopped, &dialog, &ImportResourceDialog::editorStopped);
    QObject::connect(&link, &EditorDataTransfer::textComposerStarted, &dialog, &ImportResourceDialog::editorStarted);
    QObject::connect(&link, &EditorDataTransfer::textComposerEndImport, &dialog,
                     [&dialog](const IdMap& newIds) { dialog.importEnded(newIds, kNoId); });
    if (!isAccepted(dialog))
        return std::nullopt;
    m_bench.bases.updateTexts();
    return dialog.imported().newIds;
}

} // namespace tessarine::level
