#pragma once

#include "assetcomposer/app/Actions.h"
#include "assetcomposer/app/PanelDock.h"
#include "assetcomposer/app/tree/QProjectTreeView.h"
#include "assetcomposer/views/panels/PropertyPanels.h"
#include "assetcomposer/views/viewer/TImageViewer.h"

#include <QMainWindow>
#include <QTextBrowser>

namespace tessarine::assets {

/// The widgets, menus and actions of the main window, which owns them. It holds no behaviour.
struct MainForm {
    MainForm(QMainWindow& window, Prompts& prompts);

    QMainWindow& window;
    Actions actions;
    QComboBox& platforms;
    QProjectTreeView& tree;
    QDockWidget& viewerDock;
    QLabel& showImageMode;
    QTextBrowser& fontPreview;
    TImageViewerScrollArea& scrollArea;
    TImageViewer& viewer;
    PanelDock& panelDock;
    PropertyPanels& panels;
    QMenu& recentProjects;
    QToolBar& toolBar;

private:
    void arrangeWidgets();
    void fillMenus();
    void fillToolBar();
};

} // namespace tessarine::assets
