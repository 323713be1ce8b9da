/*
 * Keeps the user waiting while Asset Composer saves, and closes by itself on signals from the
 * link.
 */
#include "levelcomposer/dialogs/project/ResourceSaveOngoingDialog.h"

#include "common/ui/Controls.h"
#include "levelcomposer/link/EditorDataTransfer.h"

namespace tessarine::level {

ResourceSaveOngoingDialog::ResourceSaveOngoingDialog(const EditorDataTransfer& link, QWidget* parent)
    : QDialog(parent) {
    // Cancel rejects the dialog, which tells the caller that the wait was broken off; the save
    // itself is not touched here.
    fillDialog(*this, tr("Dialog"), {centredLabel(tr("Asset Composer is saving now.\n Please wait."))},
               QDialogButtonBox::Cancel);
    connect(&link, &EditorDataTransfer::assetComposerSaveOngoing, this, [this](bool saving) {
        if (!saving)
            accept();
    });
    // Nobody is left to report the end of the save.
    for (const auto gone : {&EditorDataTransfer::assetComposerStopped, &EditorDataTransfer::hubLost})
        connect(&link, gone, this, &QDialog::accept);
}

} // namespace tessarine::level
