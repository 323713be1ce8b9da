/*
 * Offers a path field with a browse button for a resource file, and leaves checking the path to
 * the caller.
 */
#include "textcomposer/app/dialogs/TOpenResourceDialog.h"

#include "common/ui/Controls.h"
#include "textcomposer/app/session/FileQuestions.h"

namespace tessarine::texts {

// The browse callback keeps a reference to the chooser, which must outlive the dialog.
TOpenResourceDialog::TOpenResourceDialog(FileChooser& files, QWidget* parent)
    : QDialog(parent, Qt::Dialog | Qt::WindowStaysOnTopHint),
      m_file(new PathField([&files] { return resourceFileToOpen(files); })) {
    constexpr QSize kSize(400, 77);
    setWindowTitle(tr("Choose resource file"));
    setLayout(column({form({{tr("File"), m_file}}), okCancelButtons(*this)}));
    resize(kSize);
}

} // namespace tessarine::texts
