#pragma once

#include "levelcomposer/editors/BlockPage.h"
#include "levelcomposer/editors/RowDragView.h"

#include <QListWidget>

class QScrollArea;
class QSplitter;

namespace tessarine::level {

/// Side by side for each level, a list of the blocks inside the selected one of the level before, and a browser of
/// the list's own selected block.
class LevelPage : public BlockPage {
    Q_OBJECT

public:
    using BlockList = RowDragView<QListWidget>;

    struct Options {
        int levels = 1;
        /// The first list can be reordered.
        bool draggable = false;
        bool fixedRows = false;
        /// The last browser shows the blocks inside its own as groups.
        bool showsGroups = false;
        /// The browsers offer the objects of every screen.
        bool reachesAllScreens = false;
    };

    LevelPage(const Binding& binding, const QString& kind, const Options& options);

    [[nodiscard]] int levelCount() const override { return m_options.levels; }
    void setKind(int level, const QString& kind) override;
    [[nodiscard]] bool showsOneKind() const override { return true; }
    [[nodiscard]] bool hasSelection(int level) const override { return !address(level).isEmpty(); }
    [[nodiscard]] bool hasFixedRows() const override { return m_options.fixedRows; }
    void addBlock(int level) override;
    void deleteBlock(int level) override;

    /// Selects the row, or the last one when there are fewer, and gives its list the focus.
    void selectRow(int level, int row);

protected:
    struct Column {
        BlockList* list;
        ExtendedPropertyBrowser* browser;
        QString kind;
    };

    void follow(const SpecialChange& change) override;

    [[nodiscard]] const Column& columnAt(int level) const { return m_columns[level]; }
    [[nodiscard]] QSplitter& splitter() const { return *m_splitter; }
    /// Of the level's selected block; empty when it has none.
    [[nodiscard]] SpecialAddress address(int level) const;

private:
    enum class Rows { Keep, Clear };

    void addColumn(int level);
    /// Nothing when no block is selected above the level.
    [[nodiscard]] std::optional<SpecialAddress> parentAddress(int level) const;
    /// The program has named the fixed rows, so they show in the user's language. That text is never stored.
    [[nodiscard]] QString shownName(int level, const QString& stored) const;
    /// Fills the level's list and all that depend on it.
    void fillFrom(int level, Rows rows);
    void showSelection(int level, Rows rowsBelow);
    void rename(int level, QListWidgetItem& item);
    void moveCurrentRow(const DropPlace& place);

    Options m_options;
    QSplitter* m_splitter;
    QScrollArea* m_area;
    std::vector<Column> m_columns;
};

} // namespace tessarine::level
