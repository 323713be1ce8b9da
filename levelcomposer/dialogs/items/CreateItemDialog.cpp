#include "levelcomposer/dialogs/items/CreateItemDialog.h"

#include "common/ui/RefusedInput.h"
#include "project/model/ValueCodec.h"

#include <QDialogButtonBox>
#include <QEvent>
#include <QFormLayout>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QValidator>

namespace tessarine::level {
namespace {

constexpr int kSmallestSize = 10;
constexpr int kLargestSize = 32768;
constexpr int kNameWidth = 240;

} // namespace

CreateItemDialog::CreateItemDialog(ItemKind kind, QWidget* parent)
    : QDialog(parent), m_kind(kind), m_nameLabel(new QLabel(this)), m_widthLabel(new QLabel(this)),
      m_heightLabel(new QLabel(this)), m_name(new QLineEdit(this)), m_width(new QLineEdit("480", this)),
      m_height(new QLineEdit("320", this)),
      m_buttons(new QDialogButtonBox(QDialogButtonBox::Ok | QDialogButtonBox::Cancel, this)) {
    m_name->setObjectName("nameLineEdit");
    m_width->setObjectName("widthLineEdit");
    m_height->setObjectName("heightLineEdit");
    m_name->setMinimumWidth(kNameWidth);
    if (kind != ItemKind::Scene) {
        m_name->setValidator(new QRegularExpressionValidator(QRegularExpression("[A-Za-z0-9_]+"), this));
        explainRefusals(*m_name, tr("Latin letters, digits and _"));
    }

    auto* form = new QFormLayout(this);
    form->setSizeConstraint(QLayout::SetFixedSize);
    form->addRow(m_nameLabel, m_name);
    auto* sizeRule = new QIntValidator(kSmallestSize, kLargestSize, this);
    sizeRule->setLocale(QLocale::c());
    for (const auto& [label, field] : {std::pair(m_widthLabel, m_width), std::pair(m_heightLabel, m_height)}) {
        field->setValidator(sizeRule);
        if (kind == ItemKind::Scene) {
            form->addRow(label, field);
        } else {
            label->hide();
            field->hide();
        }
    }
    form->addRow(m_buttons);

    connect(m_name, &QLineEdit::textChanged, this, &CreateItemDialog::checkOkEnable);
    connect(m_buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);
    connect(m_buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);
    checkOkEnable();
    retranslate();
}

void CreateItemDialog::prepare(const Layout& layout) {
    m_width->setText(floatToText(layout.width()));
    m_height->setText(floatToText(layout.height()));
    m_name->selectAll();
    m_name->setFocus();
}

NewItem CreateItemDialog::newItem() const {
    return {m_name->text(), m_width->text().toFloat(), m_height->text().toFloat()};
}

void CreateItemDialog::changeEvent(QEvent* event) {
    if (event->type() == QEvent::LanguageChange)
        retranslate();
    QDialog::changeEvent(event);
}

void CreateItemDialog::checkOkEnable() {
    m_buttons->button(QDialogButtonBox::Ok)->setEnabled(!m_name->text().trimmed().isEmpty());
}

void CreateItemDialog::retranslate() {
    if (m_kind == ItemKind::Folder)
        setWindowTitle(tr("New folder creation"));
    else
        setWindowTitle(m_kind == ItemKind::Screen ? tr("New screen creation") : tr("New scene creation"));
    m_nameLabel->setText(tr("Name"));
    m_widthLabel->setText(tr("Width"));
    m_heightLabel->setText(tr("Height"));
}

std::optional<NewItem> CreateItemDialogs::askNewItem(ItemKind kind, const Layout& layout) {
    QPointer<CreateItemDialog>& dialog = m_dialogs[kind];
    if (!dialog)
        dialog = new CreateItemDialog(kind, m_window);
    dialog->prepare(layout);
    return dialog->exec() == QDialog::Accepted ? std::optional(dialog->newItem()) : std::nullopt;
}

} // namespace tessarine::level
