#pragma once

#include "levelcomposer/analysis/ui/FormTexts.h"
#include "levelcomposer/analysis/ui/dependences/DependenceList.h"
#include "levelcomposer/analysis/ui/dependences/ObjectDependenceGraph.h"
#include "project/model/ProjectDocument.h"

#include <QCheckBox>
#include <QDialog>
#include <QGraphicsView>
#include <QLabel>
#include <QSpinBox>

namespace tessarine::level {

/// Shows what an object or a scene depends on, as a list and as a graph, and what refers to it.
class ObjectDependenceDialog : public QDialog {
    Q_OBJECT

public:
    ObjectDependenceDialog(const ProjectDocument& document, const ProjectResources& resources, QWidget* parent);

    /// Its direct dependencies and its referrers.
    void showDependences(SceneObject& item);
    [[nodiscard]] ObjectDependenceGraph& graph() const { return *m_graph; }

signals:
    void navigateToObject(int objectId);

protected:
    void showEvent(QShowEvent* event) override;

private:
    [[nodiscard]] QWidget* createSearchRow();
    [[nodiscard]] QWidget* createGraphPage();
    [[nodiscard]] ObjectsById objects() const;
    void search();
    void followGraph(int objectId);
    /// Without an item these leave their views empty.
    void fillDependenceTree(SceneObject* item, const ObjectsById& known, int depth);
    void fillReferrersList(const SceneObject* item);

    const ProjectDocument& m_document;
    const ProjectResources& m_resources;
    FormTexts m_texts{*this, staticMetaObject.className()};
    QLineEdit* m_id = nullptr;
    QSpinBox* m_depth = nullptr;
    QCheckBox* m_withObjects = nullptr;
    QCheckBox* m_withResources = nullptr;
    QCheckBox* m_withTexts = nullptr;
    DependenceList* m_dependences;
    DependenceList* m_referrers;
    QGraphicsView* m_view = nullptr;
    ObjectDependenceGraph* m_graph = nullptr;
    QLabel* m_cutNote = nullptr;
};

} // namespace tessarine::level
