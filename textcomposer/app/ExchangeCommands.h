#pragma once

#include "textcomposer/app/dialogs/TImportExportFileDialog.h"

namespace tessarine::texts {

/// Moves texts between the open base and other files, each after a dialog. Without a base the commands do nothing.
class ExchangeCommands {
public:
    using Mode = TImportExportFileDialog::Mode;

    ExchangeCommands(TextsSession& session, QWidget* window) : m_session(session), m_window(window) {}

    void importOrExport(Mode mode);
    void importFromOtherBase();
    void createTextRecordsFromFolder();
    void addTextRecordsFromResource();
    /// Makes and opens a new base for the images of a resource base. Needs no open base.
    void openResourceFile();
    void selectLanguages();
    void convertArabic();

private:
    /// Empty when cancelled.
    [[nodiscard]] QString askResourceFile();
    [[nodiscard]] Prompts& prompts() const { return m_session.services().prompts; }
    void announceChange();

    TextsSession& m_session;
    QWidget* m_window;
};

} // namespace tessarine::texts
