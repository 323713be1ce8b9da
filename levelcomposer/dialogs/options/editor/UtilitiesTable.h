#pragma once

#include "levelcomposer/settings/EditorOptions.h"

#include <QWidget>

class QTableWidget;

namespace tessarine::level {

/// Edits the programs of the Utilities menu, and offers the installed plug-ins for it.
class UtilitiesTable : public QWidget {
    Q_OBJECT

public:
    explicit UtilitiesTable(const std::vector<EditorUtility>& utilities);

    [[nodiscard]] std::vector<EditorUtility> utilities() const;

private:
    void addUtilityRow(const EditorUtility& utility);
    void browse(int row);

    QTableWidget* m_table;
};

} // namespace tessarine::level
