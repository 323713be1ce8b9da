#pragma once

#include "common/formats/drag/DragPayload.h"
#include "textcomposer/app/session/TextsSession.h"
#include "textcomposer/app/table/SpellCheckDictionaries.h"

#include <QTableWidget>

namespace tessarine::texts {

/// The current record for editing: a row for each language or platform. Sounds can be dropped on the voice column.
class TTableWidget : public QTableWidget {
    Q_OBJECT

public:
    TTableWidget(TextsSession& session, const QString& dictionaryConfig, QWidget* parent);

    using QTableWidget::edit;

    bool dropMimeData(int row, int column, const QMimeData* data, Qt::DropAction action) override;

protected:
    /// What is pasted over a cell, or typed over one that one has come to, replaces its text. Any other edit goes on in
    /// it.
    bool edit(const QModelIndex& index, EditTrigger trigger, QEvent* event) override;
    [[nodiscard]] QStringList mimeTypes() const override;
    [[nodiscard]] Qt::DropActions supportedDropActions() const override { return Qt::CopyAction | Qt::MoveAction; }
    void dragMoveEvent(QDragMoveEvent* event) override;
    void dropEvent(QDropEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void focusInEvent(QFocusEvent* event) override;
    void commitData(QWidget* editor) override;
    void closeEditor(QWidget* editor, QAbstractItemDelegate::EndEditHint hint) override;
    void currentChanged(const QModelIndex& current, const QModelIndex& previous) override;

private:
    /// Where somebody writes, for when the record is shown anew, perhaps with other languages, or the next one is.
    struct Place {
        /// The file with the id of its record. Only there does the writer go on in a text.
        QString record;
        int row = -1;
        int column = -1;
        /// -1 for an address.
        int language = -1;
        /// -1 while the cell is closed.
        int cursor = -1;
        bool written = false;
        bool hadKeys = false;
        /// Else the next click would come to another cell.
        std::vector<int> widths;
    };
    [[nodiscard]] Place place() const;
    void goBackTo(const Place& place);

    void showCurrent();
    void showText(const TTextRecord& record);
    void showUrls(const TUrlRecord& record);
    void setHeaders(const QStringList& rows, const QStringList& columns);
    void storeCell(int row, int column);
    /// The cell if it takes what is dragged, a sound first; else null.
    [[nodiscard]] QTableWidgetItem* voiceCell(int row, int column, const std::optional<ResourceDrag>& drag) const;

    TextsSession& m_session;
    SpellCheckDictionaries m_dictionaries;
    /// Empty while no record is shown.
    QString m_record;
    /// The language of each row of a text record.
    std::vector<int> m_activeLanguages;
    Place m_place;
    /// The current cell, once its text has been edited.
    QPersistentModelIndex m_written;
    /// Storing a cell may open a dialog, during which the cell's editor must live on.
    bool m_committing = false;
    bool m_stale = false;
};

} // namespace tessarine::texts
