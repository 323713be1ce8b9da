/*
 * Builds small forms out of titled fields and checks them when the user presses OK. The base
 * dialog owns the column of fields, the browse buttons and the closing rule; a derived dialog adds
 * its fields while it is constructed and answers problems(), which is asked anew at each attempt
 * to accept. The callers read the trimmed texts through the getters afterwards. The image
 * parameters dialog stands apart: its spin boxes keep their values in range, so it has no such
 * check.
 */
#include "assetcomposer/app/dialogs/InputDialogs.h"

#include "common/files/qt/Entries.h"
#include "common/files/qt/QtFiles.h"
#include "common/ui/Controls.h"

#include <QDir>
#include <QLineEdit>

namespace tessarine::assets {

namespace {

constexpr int kDialogWidth = 500;
constexpr int kLargestPivot = 999'999'999;

} // namespace

FieldsDialog::FieldsDialog(const QString& title, Prompts& prompts, QWidget* parent)
    : QDialog(parent, Qt::WindowStaysOnTopHint), m_prompts(prompts), m_fields(column({})) {
    setWindowTitle(title);
    // A strut in a vertical layout sets its least width, so the dialog cannot get narrower than
    // this.
    m_fields->addStrut(kDialogWidth);
    setLayout(column({m_fields, kStretch, okCancelButtons(*this)}));
}

void FieldsDialog::accept() {
    // Asked once, so the warnings shown and the decision to close rest on the same list. With two
    // problems the user sees two warnings and the dialog stays open.
    const QStringList found = problems();
    for (const QString& problem : found)
        m_prompts.warn(windowTitle(), problem);
    if (found.isEmpty())
        QDialog::accept();
}

QLineEdit* FieldsDialog::addField(const QString& name, const QString& title, const Browse& browse) {
    auto* field = named<QLineEdit>(name + "LineEdit");
    QBoxLayout* line = row({field});
    if (browse) {
        auto* button = named<QPushButton>(name + "PushButton", tr("Обзор..."));
        // Otherwise Enter in a field could press this button instead of OK, as QDialog makes its
        // push buttons auto-default.
        button->setAutoDefault(false);
        line->addWidget(button);
        // The function is copied into the slot, because the argument may be a temporary that ends
        // with this call. m_lastPath is shared by all fields of the dialog, so the next browse
        // starts from the last choice; a cancelled one changes neither the path nor the field.
        connect(button, &QPushButton::clicked, this, [this, field, browse] {
            if (const QString chosen = browse(m_lastPath); !chosen.isEmpty())
                field->setText(m_lastPath = chosen);
        });
    }
    m_fields->addWidget(group(name + "GroupBox", title, line));
    // Only the first field finds no focus widget yet, so the cursor starts there however many
    // fields follow.
    if (!focusWidget())
        field->setFocus();
    return field;
}

QString FieldsDialog::trimmed(const QLineEdit* field) {
    return field->text().trimmed();
}

TCreateNewProjectDialog::TCreateNewProjectDialog(Prompts& prompts, FileChooser& files, QWidget* parent)
    : FieldsDialog(tr("Создание новой базы ресурсов или по папке"), prompts, parent) {
    m_projectFolder =
        addField("projectFolder", tr("Папка проекта(должна быть пустой)"), [&files](const QString& start) {
            return files.folder("Выберите директорию для создания в ней проекта", start);
        });
    m_projectFolder->setWhatsThis(tr("Папка проекта должна быть пустой"));
    m_baseName = addField("resourcesDBName", tr("Имя базы ресурсов"));
    m_imagesFolder =
        addField("resourcesFolder", tr("Папка с изображениями которые будут импортированы в проект(jpeg,jpg,png)"),
                 [this, &files](const QString& start) {
                     QString chosen = files.folder("Выберите директорию с изображениями", start);
                     // Fills in the base's name only if it is still blank: choosing
                     // "art/heroes.v2" gives "heroes", since completeBaseName drops what follows
                     // the last dot. A folder typed by hand does not come through here.
                     if (!chosen.isEmpty() && resourcesDBName().isEmpty())
                         m_baseName->setText(QFileInfo(chosen).completeBaseName());
                     return chosen;
                 });
    m_imagesFolder->setWhatsThis(
        tr("это поле должно быть заполнено только в том случае, если мы создаем проект по папке с "
           "изображениями. Если мы хотим создать новый проект, то оставляем это поле пустым."));
}

QStringList TCreateNewProjectDialog::problems() const {
    QStringList found;
    // The order matters: a missing folder has no entries and would otherwise pass as empty. Each
    // chain reports at most one problem for its field, so the whole form gives at most three.
    if (projectFolder().isEmpty())
        found << "Не выбрана папка для нового проекта.";
    else if (!QFileInfo(projectFolder()).isDir())
        found << "Папка для нового проекта не существует.";
    else if (!QDir(projectFolder()).isEmpty())
        found << "Папка для нового проекта не пустая.";
    if (resourcesDBName().isEmpty())
        found << "Не указано имя базы ресурсов.";
    else if (!isPortableName(resourcesDBName()))
        found
            << R"(Имя базы ресурсов не может заканчиваться точкой, содержать / \ : * ? " < > | или быть именем устройства, например CON.)";
    if (!resourcesFolder().isEmpty() && !QFileInfo(resourcesFolder()).isDir())
        found << "Папка с графическими ресурсами не существует.";
    return found;
}

// The filter is captured by value, as the browse button needs it long after the constructor's
// arguments are gone.
TCreateNewConfigDialog::TCreateNewConfigDialog(const QString& fileFilter, Prompts& prompts, FileChooser& files,
                                               QWidget* parent)
    : FieldsDialog(tr("Добавить файл конфигурации"), prompts, parent),
      m_config(addField("configFile", tr("файл настроек"), [&files, fileFilter](const QString& start) {
          return files.openFile("Add config file", start, fileFilter);
      })) {}

QStringList TCreateNewConfigDialog::problems() const {
    if (configFilePath().isEmpty())
        return {"файл настроек не выбран."};
    if (!QFileInfo::exists(configFilePath()))
        return {"файл настроек не существует."};
    return {};
}

TCreateNewMPDialog::TCreateNewMPDialog(Prompts& prompts, FileChooser& files, QWidget* parent)
    : TCreateNewConfigDialog("config file (*.ptc)", prompts, files, parent),
      m_texture(addField("textureFile", tr("графический ресурс"), [&files](const QString& start) {
          return files.openFile("Add texture file", start, "texture file (*.png)");
      })) {
    setWindowTitle(tr("Создание базы ресурсов"));
}

QStringList TCreateNewMPDialog::problems() const {
    // Starts with the base's findings, so a bad configuration file and a bad texture are both
    // reported at one press. A blank texture is no problem.
    QStringList found = TCreateNewConfigDialog::problems();
    if (!textureFilePath().isEmpty() && !QFileInfo::exists(textureFilePath()))
        found << "файл с графическими ресурсами не существует.";
    return found;
}

CustomImgParamsDialog::CustomImgParamsDialog(QWidget* parent)
    : QDialog(parent), m_defaultPivot(checked<QCheckBox>("pivotCB", tr("Default pivot"))),
      m_pivotX(spinBox("pivotXSB", 0, kLargestPivot)), m_pivotY(spinBox("pivotYSB", 0, kLargestPivot)),
      m_border(spinBox("borderSB", 0, kLargestNewBorder)),
      m_crop(checked<QCheckBox>("alphaCB", tr("EnableAlpha Cropping on Start"))) {
    setWindowTitle(tr("Dialog"));
    QWidget* pivot = group("groupBox", tr("Pivot"),
                           form({{{}, m_defaultPivot}, {tr("Pivot X:"), m_pivotX}, {tr("Pivot Y:"), m_pivotY}}));
    setLayout(
        column({pivot, form({{tr("Transparent border size:"), m_border}}), m_crop, kStretch, okCancelButtons(*this)}));
    for (QSpinBox* field : {m_pivotX, m_pivotY}) {
        // The default box is already checked and toggled fires only on a change, so the first
        // state has to be set by hand.
        field->setEnabled(false);
        connect(m_defaultPivot, &QCheckBox::toggled, field, &QWidget::setDisabled);
    }
}

ImageParameters CustomImgParamsDialog::parameters() const {
    ImageParameters parameters{.border = m_border->value(), .crop = m_crop->isChecked()};
    // With the default box checked, pivot is left as ImageParameters initialises it, and the
    // numbers in the disabled fields are ignored.
    if (!m_defaultPivot->isChecked())
        parameters.pivot = QPoint(m_pivotX->value(), m_pivotY->value());
    return parameters;
}

} // namespace tessarine::assets
