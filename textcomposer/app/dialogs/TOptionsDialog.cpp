#include "textcomposer/app/dialogs/TOptionsDialog.h"

#include "common/environment/Folders.h"
#include "common/ui/StyleSheets.h"

#include <QFileDialog>
#include <QFormLayout>
#include <QGroupBox>
#include <QTabWidget>

namespace tessarine::texts {

TOptionsDialog::TOptionsDialog(EditorOptions options, QWidget* parent)
    : QDialog(parent, Qt::Dialog | Qt::WindowStaysOnTopHint), m_options(std::move(options)) {
    constexpr QSize kSize(526, 250);
    setWindowTitle(tr("Options"));
    auto* tabs = new QTabWidget(this);
    tabs->addTab(editorPage(), tr("Editor Settings"));
    tabs->addTab(autosavePage(), tr("Autosave Settings"));
    auto* layout = new QVBoxLayout(this);
    layout->addWidget(tabs);
    layout->addWidget(okCancelButtons(this));
    resize(kSize);

    connect(m_levelComposerTheme, &QCheckBox::toggled, this, [this](bool checked) {
        m_styleSheets->setEnabled(!checked);
        m_options.applyTheme(checked);
    });
    connect(m_styleSheets, &QComboBox::currentTextChanged, this, &applyStyleSheet);
}

QWidget* TOptionsDialog::editorPage() {
    m_levelComposerTheme->setChecked(settings::kLoadLevelComposerTheme.get());
    m_deleteWarning->setChecked(settings::kDeleteRecordWarning.get());
    m_styleSheets->addItems(styleSheetNames());
    m_styleSheets->setCurrentIndex(m_styleSheets->findText(settings::kStyleSheet.get()));
    m_styleSheets->setEnabled(!m_levelComposerTheme->isChecked());

    auto* dictionary = new QGroupBox(tr("Dictionary path"));
    const auto browse = [this] {
        return QFileDialog::getOpenFileName(this, tr("Select dir config file"), m_dictionaryPath->path(),
                                            tr("Dir config file (*.ini)"));
    };
    m_dictionaryPath = new PathField(browse, dictionary, tr("Open"));
    const QString chosen = settings::kDictionaryPath.get();
    m_dictionaryPath->edit().setText(chosen.isEmpty() ? systemDir() + "dicts/config.ini" : chosen);
    (new QVBoxLayout(dictionary))->addWidget(m_dictionaryPath);

    auto* page = new QWidget;
    auto* layout = new QVBoxLayout(page);
    for (QWidget* row : QWidgetList{m_levelComposerTheme, m_styleSheets, m_deleteWarning, dictionary})
        layout->addWidget(row);
    layout->addStretch();
    return page;
}

QWidget* TOptionsDialog::autosavePage() {
    m_autosaveAlert->setChecked(settings::kAutosaveWarning.get());
    m_autosaveMinutes->setValue(settings::kAutosaveMinutes.get());
    auto* page = new QWidget;
    auto* form = new QFormLayout(page);
    form->addRow(m_autosaveAlert);
    form->addRow(tr("Autosave time (min.)"), m_autosaveMinutes);
    return page;
}

void TOptionsDialog::accept() {
    settings::kLoadLevelComposerTheme.set(m_levelComposerTheme->isChecked());
    settings::kStyleSheet.set(m_styleSheets->currentText());
    settings::kDeleteRecordWarning.set(m_deleteWarning->isChecked());
    settings::kDictionaryPath.set(m_dictionaryPath->path());
    settings::kAutosaveWarning.set(m_autosaveAlert->isChecked());
    settings::kAutosaveMinutes.set(m_autosaveMinutes->value());
    QDialog::accept();
}

void TOptionsDialog::reject() {
    m_options.applyTheme();
    QDialog::reject();
}

} // namespace tessarine::texts
