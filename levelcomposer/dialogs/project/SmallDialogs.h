#pragma once

#include <QDialog>
#include <QDialogButtonBox>

class QLineEdit;

namespace tessarine::level {

class EditorDataTransfer;

/// Titles the dialog and stacks the widgets in it, above buttons that accept and reject it.
QDialogButtonBox& fillDialog(QDialog& dialog, const QString& title, std::initializer_list<QWidget*> widgets,
                             QDialogButtonBox::StandardButtons buttons = QDialogButtonBox::Ok |
                                                                         QDialogButtonBox::Cancel);

/// Asks for the name of a project that is opened through the Viewer's copy of its file.
class ProjectWorningDialog : public QDialog {
    Q_OBJECT

public:
    explicit ProjectWorningDialog(QWidget* parent);

    [[nodiscard]] QString getProjectName() const;
    /// Not without a name.
    void accept() override;

private:
    QLineEdit* m_name;
};

/// Is accepted by itself when AssetComposer has finished saving.
class ResourceSaveOngoingDialog : public QDialog {
    Q_OBJECT

public:
    ResourceSaveOngoingDialog(const EditorDataTransfer& link, QWidget* parent);
};

/// A header line and a long text; an empty one is left out.
class MessageDialog : public QDialog {
    Q_OBJECT

public:
    MessageDialog(const QString& header, const QString& text, QWidget* parent);
};

} // namespace tessarine::level
