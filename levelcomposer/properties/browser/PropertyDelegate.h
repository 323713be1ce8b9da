#pragma once

#include <QStyledItemDelegate>

class QComboBox;
class QLineEdit;

namespace tessarine::level {

class CommonPropertyBrowser;
class PropertyRow;

/// Paints the rows of a property browser and makes the editor widget that suits each kind of row.
class PropertyDelegate : public QStyledItemDelegate {
    Q_OBJECT

public:
    explicit PropertyDelegate(CommonPropertyBrowser& browser);

    /// What the button of a row needs for its whole text.
    [[nodiscard]] static int buttonWidth(const PropertyRow& row, const CommonPropertyBrowser& browser);

    void paint(QPainter* painter, const QStyleOptionViewItem& option, const QModelIndex& index) const override;
    [[nodiscard]] QSize sizeHint(const QStyleOptionViewItem& option, const QModelIndex& index) const override;
    QWidget* createEditor(QWidget* parent, const QStyleOptionViewItem& option, const QModelIndex& index) const override;
    void setEditorData(QWidget* editor, const QModelIndex& index) const override;
    void setModelData(QWidget* editor, QAbstractItemModel* model, const QModelIndex& index) const override;
    void updateEditorGeometry(QWidget* editor, const QStyleOptionViewItem& option,
                              const QModelIndex& index) const override;

protected:
    void initStyleOption(QStyleOptionViewItem* option, const QModelIndex& index) const override;

private:
    [[nodiscard]] QLineEdit* createTextEditor(const PropertyRow& row, QWidget* parent) const;
    [[nodiscard]] QComboBox* createChoiceEditor(const PropertyRow& row, QWidget* parent) const;
    void commit(QWidget* editor) const;
    void commitAndClose(QWidget* editor) const;

    CommonPropertyBrowser& m_browser;
};

} // namespace tessarine::level
