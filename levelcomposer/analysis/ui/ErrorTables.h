#pragma once

#include "levelcomposer/analysis/ProjectRepairs.h"
#include "levelcomposer/analysis/ui/FormTexts.h"

#include <QTableWidget>

namespace tessarine::level {

/// The duplicated ids and the lost scenes of the current layout. It is hidden while there are none.
class ErrorTables : public QTabWidget {
    Q_OBJECT

public:
    explicit ErrorTables(Project& project);

    void updateTables();

signals:
    /// The user has double-clicked a duplicate.
    void idChosen(const QString& id);
    void nameChosen(const QString& name);

private:
    using Repair = void (*)(Project&, const LostScenes&);

    [[nodiscard]] QWidget* createRepairButton(const QString& text, Repair repair, const QPointer<Scene>& scene);

    Project& m_project;
    FormTexts m_texts{*this, staticMetaObject.className()};
    QTableWidget* m_duplicates;
    QTableWidget* m_lostScenes;
};

} // namespace tessarine::level
