/*
 * Loads the stored settings into two tabs and writes them back only in accept(). Theme and style
 * sheet are the exception in that they take effect on screen while the dialog is open, though they
 * too are stored only by accept(). reject() therefore has to apply the theme once more.
 */
#include "textcomposer/app/dialogs/TOptionsDialog.h"

#include "common/ui/Controls.h"
#include "common/ui/StyleSheets.h"

namespace tessarine::texts {

TOptionsDialog::TOptionsDialog(EditorOptions options, QWidget* parent)
    : QDialog(parent, Qt::Dialog | Qt::WindowStaysOnTopHint), m_options(std::move(options)) {
    constexpr QSize kSize(526, 250);
    setWindowTitle(tr("Options"));
    setLayout(column({tabs({{tr("Editor Settings"), editorPage()}, {tr("Autosave Settings"), autosavePage()}}),
                      okCancelButtons(*this)}));
    resize(kSize);

    // Both connections are made after the pages are filled, so loading the stored values doesn't
    // set off a preview.
    connect(m_levelComposerTheme, &QCheckBox::toggled, this, [this](bool checked) {
        m_styleSheets->setEnabled(!checked);
        m_options.applyTheme(checked);
    });
    connect(m_styleSheets, &QComboBox::currentTextChanged, this, &applyStyleSheet);
}

QLayout* TOptionsDialog::editorPage() {
    m_levelComposerTheme->setChecked(settings::kLoadLevelComposerTheme.get());
    m_deleteWarning->setChecked(settings::kDeleteRecordWarning.get());
    m_styleSheets->addItems(styleSheetNames());
    m_styleSheets->setCurrentIndex(m_styleSheets->findText(settings::kStyleSheet.get()));
    m_styleSheets->setEnabled(!m_levelComposerTheme->isChecked());

    // An empty setting stands for the shipped file, whose path is shown instead. accept() turns
    // that path back into an empty setting.
    const QString chosen = settings::kDictionaryPath.get();
    m_dictionaryPath->setPath(chosen.isEmpty() ? shippedDictionaryConfig() : chosen);
    return column({m_levelComposerTheme, form({{tr("Style sheet:"), m_styleSheets}}), m_deleteWarning,
                   group("dictionaryGroup", tr("Dictionary path"), column({m_dictionaryPath})), kStretch});
}

QLayout* TOptionsDialog::autosavePage() {
    m_autosaveAlert->setChecked(settings::kAutosaveWarning.get());
    // No range is set, so the spin box keeps its default of 0 to 99 and clamps the stored value to
    // it.
    m_autosaveMinutes->setValue(settings::kAutosaveMinutes.get());
    return form({{{}, m_autosaveAlert}, {tr("Autosave time (min.)"), m_autosaveMinutes}});
}

void TOptionsDialog::accept() {
    // The settings are written before the base call closes the dialog, so whoever waits for the
    // result already finds the new values.
    settings::kLoadLevelComposerTheme.set(m_levelComposerTheme->isChecked());
    settings::kStyleSheet.set(m_styleSheets->currentText());
    settings::kDeleteRecordWarning.set(m_deleteWarning->isChecked());
    // Stored, the shipped path would lead to the old place once the programs have been moved or updated.
    const QString dictionaries = m_dictionaryPath->path().trimmed();
    settings::kDictionaryPath.set(dictionaries == shippedDictionaryConfig() ? QString() : dictionaries);
    settings::kAutosaveWarning.set(m_autosaveAlert->isChecked());
    settings::kAutosaveMinutes.set(m_autosaveMinutes->value());
    QDialog::accept();
}

// Escape and the window's close button end up here too, so they undo a preview just as Cancel
// does.
void TOptionsDialog::reject() {
    m_options.applyTheme();
    QDialog::reject();
}

} // namespace tessarine::texts
