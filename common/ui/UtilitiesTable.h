#pragma once

#include "common/ui/UtilitiesMenu.h"

#include <QGroupBox>

class QTableWidget;

namespace tessarine {

/// The part of an options dialog where the user lists the tools of the "Utilities" menu.
class UtilitiesTable : public QGroupBox {
    Q_OBJECT

public:
    explicit UtilitiesTable(QWidget* parent = nullptr);

    void setUtilities(const QList<Utility>& utilities);
    /// Lets the user add these ready-made entries by their names.
    void offerPlugins(const QList<Utility>& plugins);
    /// Empty rows included.
    [[nodiscard]] QList<Utility> utilities() const;

private:
    void addUtilityRow(const Utility& utility);
    void browse(int row);

    QTableWidget* m_table;
};

} // namespace tessarine
