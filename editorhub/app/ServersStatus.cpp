#include "editorhub/app/ServersStatus.h"

#include "common/ui/PlainTexts.h"
#include "common/ui/TextRoom.h"

#include <QBoxLayout>
#include <QCheckBox>
#include <QFileInfo>
#include <QLabel>
#include <QLineEdit>

namespace tessarine::hub {

namespace {

struct Column {
    Program program;
    const char* title;
    const char* boxName;
    const char* boxText;
    bool startable;
};

constexpr Column kColumns[] = {
    {Program::LevelComposer, "LevelComposer", "sceneCB", "Scene", true},
    {Program::TextComposer, "TextComposer", "textCB", "Text", true},
    {Program::AssetComposer, "AssetComposer", "resCb", "Resource", true},
    {Program::Viewer, "Viewer", "viewerCB", "Viewer", false},
    {Program::Export, "Export", "exportCB", "Export", false},
};

constexpr int kLeastBoxWidth = 75;

QHBoxLayout* createRowLayout(QWidget* row) {
    auto* layout = new QHBoxLayout(row);
    layout->setContentsMargins(0, 2, 0, 2);
    return layout;
}

template <typename Widget>
Widget* addCell(QHBoxLayout* layout, Widget* cell, int width) {
    cell->setFixedWidth(width);
    layout->addWidget(cell);
    return cell;
}

int fieldWidth(const QWidget& row) {
    constexpr int kLeastWidth = 100;
    constexpr int kLetters = 10;
    return std::max(kLeastWidth, widthOfLetters(row, kLetters));
}

int widthOf(const Column& column, const QWidget& row) {
    constexpr int kGap = 4;
    return std::max(kLeastBoxWidth, kGap + std::max(row.fontMetrics().horizontalAdvance(column.title),
                                                    QCheckBox(ServersStatus::tr(column.boxText)).sizeHint().width()));
}

} // namespace

ServersStatus::ServersStatus(const QString& projectPath, QWidget* parent) : QWidget(parent), m_path(projectPath) {
    QHBoxLayout* layout = createRowLayout(this);
    m_name = addCell(layout, new QLineEdit, fieldWidth(*this));
    m_name->setObjectName("projectName");
    m_name->setReadOnly(true);
    QLineEdit* path = addCell(layout, new QLineEdit(QFileInfo(projectPath).completeBaseName()), fieldWidth(*this));
    path->setObjectName("projectPath");
    path->setReadOnly(true);
    path->setToolTip(plainToolTip(projectPath));

    for (const Column& column : kColumns) {
        QCheckBox* box = addCell(layout, new QCheckBox(tr(column.boxText)), widthOf(column, *this));
        box->setObjectName(column.boxName);
        box->setEnabled(false);
        connect(box, &QCheckBox::clicked, this,
                [this, program = column.program](bool checked) { onClicked(program, checked); });
        m_boxes[column.program] = box;
    }
    layout->addStretch();
}

QWidget* ServersStatus::createHeader() {
    auto* header = new QWidget;
    QHBoxLayout* layout = createRowLayout(header);
    addCell(layout, new QLabel(tr("Name")), fieldWidth(*header));
    addCell(layout, new QLabel(tr("Path")), fieldWidth(*header));
    for (const Column& column : kColumns)
        addCell(layout, new QLabel(column.title), widthOf(column, *header));
    layout->addStretch();
    return header;
}

void ServersStatus::setProjectName(const QString& name) {
    m_name->setText(name);
    m_name->setToolTip(plainToolTip(name));
    m_name->setCursorPosition(0);
    for (const Column& column : kColumns) {
        if (column.startable && !name.isEmpty())
            m_boxes[column.program]->setEnabled(true);
    }
}

void ServersStatus::setState(Program program, bool running, const QString& buildSuffix) {
    QCheckBox* box = m_boxes.at(program);
    box->setChecked(running);
    box->setToolTip(running && buildSuffix.isEmpty() ? tr("Release") : buildSuffix);
}

void ServersStatus::onClicked(Program program, bool checked) {
    if (!checked)
        return m_boxes[program]->setChecked(true);
    emit startEditor(program, {programFolder() + '/' + programFileName(program),
                               {QString("%1/%2.ridova").arg(m_path, m_name->text())}});
}

} // namespace tessarine::hub
