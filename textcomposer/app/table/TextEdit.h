#pragma once

#include <QAbstractItemDelegate>
#include <QTextEdit>

#include <functional>

namespace tessarine::texts {

/// Edits one cell. Its context menu inserts placeholders, which `resolveMarkup` turns into markup.
class TextEdit : public QTextEdit {
    Q_OBJECT

public:
    explicit TextEdit(QWidget* parent);

    /// Unlike `toPlainText`, keeps no-break spaces.
    [[nodiscard]] QString text() const;

    /// Takes as much room of the cells beside it as the text needs.
    void growWithText();
    void updateTextColor();
    void updateImgID();
    /// What the placeholder of an image has taken the place of.
    [[nodiscard]] const QString& replacedText() const { return m_replacedText; }

signals:
    void editingFinished(QAbstractItemDelegate::EndEditHint next = QAbstractItemDelegate::NoHint);

protected:
    void keyPressEvent(QKeyEvent* event) override;
    void wheelEvent(QWheelEvent* event) override;
    void insertFromMimeData(const QMimeData* source) override;

private:
    void showContextMenu(const QPoint& position);

    QString m_replacedText;
};

/// Asks once for each kind of placeholder in the text. An invalid colour removes the placeholder, and an empty id
/// brings back the text that it has replaced.
[[nodiscard]] QString resolveMarkup(QString text, const std::function<QColor()>& askColor,
                                    const std::function<QString()>& askResourceId, const QString& replaced = {});

} // namespace tessarine::texts
