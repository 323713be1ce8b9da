#pragma once

#include "levelcomposer/sceneview/building/BuildingMode.h"
#include "levelcomposer/sceneview/building/GGraph.h"
#include "levelcomposer/sceneview/building/PositionEditors.h"

#include <functional>

class QLineEdit;
class QMainWindow;
class QSettings;

namespace tessarine::level {

struct PropertyDef;

/// Builds the nodes and edges of an isometric map with the mouse, and has the two tool bars for it.
class GraphMode : public BuildingMode {
    Q_OBJECT

public:
    /// Called when the user leaves the mode; the lists count only when `save` is set.
    using Receiver = std::function<void(const QList<GraphNode>& nodes, const QList<GraphEdgeInfo>& edges,
                                        const QList<int>& deletedNodes, bool save)>;

    /// The tool bars start as hidden children of `parent`; the window docks them.
    GraphMode(Prompts& prompts, QWidget* parent);

    [[nodiscard]] QToolBar* nodeToolBar() const { return m_nodeToolBar; }
    [[nodiscard]] QToolBar* edgeToolBar() const { return m_edgeToolBar; }

    /// Takes the default and the limits of an edge's weight from its definition.
    void setWeightDefinition(const PropertyDef& weight);
    /// Docks the tool bars where they were when the mode was last left.
    void placeToolBars(QMainWindow& window, const QSettings& settings);
    void storeToolBarPlace(const QMainWindow& window, QSettings& settings) const;

    /// `origin` is where the map's (0, 0) lies in the scene.
    void startGraphBuilding(const QList<GraphNode>& nodes, const QList<GraphEdgeInfo>& edges, QPoint origin,
                            Receiver done);
    void stopGraphBuildingWithSave();
    /// Asks whether to save first.
    void stopGraphBuildingWithoutSave();
    void nodeMode();
    void edgeMode();
    void deleteAllGraphNodes();
    void deleteAllGraphEdges();

    bool press(QPoint point, double reach) override;
    void drag(QPoint point) override;
    void nudge(QPoint step) override;
    void paint(QPainter& painter) const override;
    void abandon() override;

private:
    enum class Tool {
        AddNode,
        SelectNode,
        DeleteNode,
        AddEdge,
        SelectEdge,
        DeleteEdge,
        SelectKnot,
        InsertKnotBefore,
        InsertKnotAfter,
        DeleteKnot
    };

    void buildNodeToolBar();
    void buildEdgeToolBar();
    void addTool(QToolBar& toolBar, Tool tool, const ActionText& text);
    [[nodiscard]] Tool tool() const;
    void setTool(Tool tool);

    void selectNode(int node);
    void deleteNode(int node);
    void selectEdge(int edge);
    void deleteEdge(int edge);
    void insertKnot(QPoint point, bool before);
    void deleteKnot(QPoint point, double reach);
    void showHideAllGraphEdges(bool hidden);
    void clearSelection();
    void finish(bool save);

    [[nodiscard]] GBreakedSpline& selectedPath() { return m_graph.edgeAt(m_selectedEdge).path; }
    void refresh();
    void refreshNodeEditors();
    void refreshEdgeEditors();

    GGraph m_graph;
    int m_selectedNode = kNoElement;
    int m_selectedEdge = kNoElement;
    int m_selectedKnot = kNoElement;
    int m_defaultWeight = 0;
    QPoint m_origin;
    Receiver m_done;

    QToolBar* m_nodeToolBar;
    QToolBar* m_edgeToolBar;
    QActionGroup* m_tools;
    QAction* m_hideEdges = nullptr;
    QAction* m_exit = nullptr;
    QLineEdit* m_nodeName;
    QSpinBox* m_edgeType;
    QSpinBox* m_edgeWeight;
    PositionEditors* m_nodeEditors = nullptr;
    PositionEditors* m_knotEditors = nullptr;
};

} // namespace tessarine::level
