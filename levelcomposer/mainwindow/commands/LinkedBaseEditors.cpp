/*
 * Lets AssetComposer and TextComposer import into their bases while a modal dialog follows their
 * progress. The dialog acts through the callbacks it is given and learns of stops, starts and
 * results from the link's signals. Once it is accepted, the base is read again here, because
 * another program has changed it.
 */
#include "levelcomposer/mainwindow/commands/LinkedBaseEditors.h"

#include "common/ui/Windows.h"
#include "levelcomposer/dialogs/exchange/ImportResourceDialog.h"

#include <QApplication>
#include <QMainWindow>

namespace tessarine::level {

namespace {

/// The caller may show the wait cursor, but the dialog waits for the user.
bool isAccepted(QDialog& dialog) {
    // Qt keeps override cursors on a stack, so the restore must match this call. It brings back
    // the caller's wait cursor, if there was one.
    QApplication::setOverrideCursor(Qt::ArrowCursor);
    const int result = dialog.exec();
    QApplication::restoreOverrideCursor();
    return result == QDialog::Accepted;
}

} // namespace

std::optional<ImportedResources> LinkedBaseEditors::importResources(const QString& path, Source source) {
    EditorDataTransfer& link = m_bench.link;
    // The callbacks capture locals by reference. That holds because the dialog is a local too and
    // runs to its end inside this function.
    ImportResourceDialog dialog({.task = QObject::tr("AssetComposer imports the images, sounds and other resources."),
                                 .awaitHub = [&](auto then) { link.connection().whenRegistered(std::move(then)); },
                                 .stop = [&] { link.stopAssetComposer(); },
                                 .start = [&] { m_bench.editors.callAssetComposer(); },
                                 .sendImport = [&] { link.importResources(path, source == Source::HiddenConfig); }},
                                windowInUse(&m_bench.window));
    // With the dialog as receiver, these connections end when it is destroyed.
    QObject::connect(&link, &EditorDataTransfer::assetComposerStopped, &dialog, &ImportResourceDialog::editorStopped);
    QObject::connect(&link, &EditorDataTransfer::assetComposerStarted, &dialog, &ImportResourceDialog::editorStarted);
    QObject::connect(&link, &EditorDataTransfer::assetComposerEndImport, &dialog, &ImportResourceDialog::importEnded);
    if (!isAccepted(dialog))
        return std::nullopt;
    m_bench.bases.updateResources();
    // Given back even if the import is incomplete, so the caller has to look at `complete`.
    return dialog.imported();
}

// Takes the new resource ids along, so the resources have to be imported first.
std::optional<IdMap> LinkedBaseEditors::importTexts(const QString& path, const IdMap& resourceIds, Source source) {
    EditorDataTransfer& link = m_bench.link;
    ImportResourceDialog dialog(
        {.task = QObject::tr("TextComposer imports the texts."),
         .awaitHub = [&](auto then) { link.connection().whenRegistered(std::move(then)); },
         .stop = [&] { link.stopTextComposer(); },
         .start = [&] { m_bench.editors.callTextComposer(); },
         .sendImport = [&] { link.importTexts(path, resourceIds, source == Source::HiddenConfig); }},
        windowInUse(&m_bench.window));
    QObject::connect(&link, &EditorDataTransfer::textComposerStopped, &dialog, &ImportResourceDialog::editorStopped);
    QObject::connect(&link, &EditorDataTransfer::textComposerStarted, &dialog, &ImportResourceDialog::editorStarted);
    // The signal carries only the id map, while the dialog also expects a second value, for which
    // `kNoId` stands in.
    QObject::connect(&link, &EditorDataTransfer::textComposerEndImport, &dialog,
                     [&dialog](const std::optional<IdMap>& newIds) { dialog.importEnded(newIds, kNoId); });
    if (!isAccepted(dialog))
        return std::nullopt;
    m_bench.bases.updateTexts();
    const ImportedResources& texts = dialog.imported();
    // Unlike `importResources`, an incomplete import gives nothing here, although the texts have
    // been read again by then.
    return texts.complete ? std::optional(texts.newIds) : std::nullopt;
}

} // namespace tessarine::level
