/*
 * Provides parts that dialogs share: a button row that closes the dialog, a path field with a
 * browse button, and a list of languages to tick. In the list, the row number is the language
 * number, and callers exchange language codes with it.
 */
#include "textcomposer/app/dialogs/FormParts.h"

#include "common/ui/Icons.h"
#include "textcomposer/base/Errors.h"
#include "textcomposer/base/Vocabulary.h"

#include <QDialog>
#include <QFileInfo>
#include <QHBoxLayout>
#include <QToolButton>

namespace tessarine::texts {

QDialogButtonBox* okCancelButtons(QDialog* dialog) {
    auto* buttons = new QDialogButtonBox(QDialogButtonBox::Ok | QDialogButtonBox::Cancel, dialog);
    QObject::connect(buttons, &QDialogButtonBox::accepted, dialog, &QDialog::accept);
    QObject::connect(buttons, &QDialogButtonBox::rejected, dialog, &QDialog::reject);
    return buttons;
}

PathField::PathField(const std::function<QString()>& browse, QWidget* parent, const QString& buttonText)
    : QWidget(parent), m_edit(new QLineEdit(this)) {
    auto* button = new QToolButton(this);
    button->setText(buttonText);
    connect(button, &QToolButton::clicked, this, [this, browse] {
        // An empty answer means that nothing was chosen, so the path already in the field is kept.
        if (const QString chosen = browse(); !chosen.isEmpty())
            m_edit->setText(chosen);
    });
    auto* row = new QHBoxLayout(this);
    row->setContentsMargins({});
    row->addWidget(m_edit);
    row->addWidget(button);
}

bool PathField::namesFile(bool mustExist, Prompts& prompts) const {
    // The tests go from empty to missing, so one call gives at most one warning.
    if (path().isEmpty())
        warnError(prompts, QObject::tr("Text file not chosen."));
    else if (mustExist && !QFileInfo::exists(path()))
        warnError(prompts, QObject::tr("Text file not found."));
    else
        return true;
    return false;
}

LanguageList::LanguageList(QWidget* parent) : QListWidget(parent) {
    setSelectionMode(NoSelection);
    // Rows are added in the order of the language numbers, and the other methods rely on it, so
    // the list must not be sorted.
    for (int language = 0; language < kLanguageCount; ++language) {
        addItem(QString("%1 - %2").arg(languageCodes()[language], languageName(language)));
        item(language)->setCheckState(Qt::Unchecked);
    }
    setCurrentRow(0);
}

QStringList LanguageList::checkedCodes() const {
    QStringList codes;
    for (int language = 0; language < kLanguageCount; ++language) {
        if (item(language)->checkState() == Qt::Checked)
            codes << languageCodes()[language];
    }
    return codes;
}

void LanguageList::check(const QStringList& codes) {
    // This only adds ticks; languages ticked earlier stay so.
    for (const int language : languagesOf(codes))
        item(language)->setCheckState(Qt::Checked);
}

void LanguageList::markEnabled(const QStringList& codes) {
    // The icon shows which languages are enabled, independently of the ticks.
    for (int language = 0; language < kLanguageCount; ++language)
        item(language)->setIcon(icon(codes.contains(languageCodes()[language]) ? "language-on" : "language-off"));
}

} // namespace tessarine::texts
