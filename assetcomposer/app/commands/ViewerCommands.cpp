/*
 * Holds the choices of how the image viewer shows pictures, and handles its context menu, double
 * clicks and drags. A choice is written to the stored options and then read back by
 * ReadViewSettings, which sets the viewer, the ticks and the mode text, so all of these follow the
 * stored options. The constructor calls it once the choices are bound, to show the state at the
 * start.
 */
#include "assetcomposer/app/commands/ViewerCommands.h"

#include <QActionGroup>
#include <QMenu>

namespace tessarine::assets {

template <typename Mode>
void ViewerCommands::bindChoice(Mode UserOptions::*option, const std::map<Act, Mode>& choices) {
    // An action group is exclusive by default, so ticking one action unticks the other.
    auto* group = new QActionGroup(this);
    for (const auto& [id, mode] : choices) {
        group->addAction(&m_actions[id]);
        // The mode is copied because the map is a temporary that is gone when the action fires.
        // The options are read afresh there, so a choice changes its own field and keeps the
        // others as stored.
        m_actions.bind(id, this, [this, option, chosen = mode] {
            UserOptions options = UserOptions::read();
            options.*option = chosen;
            options.write();
            ReadViewSettings();
        });
    }
}

ViewerCommands::ViewerCommands(const Workbench& bench) : CommandGroup(bench) {
    bindChoice(&UserOptions::dirViewMode,
               {{Act::FullSourceImages, ThumbnailMode::FullSource}, {Act::CroppedImages, ThumbnailMode::Cropped}});
    bindChoice(&UserOptions::frameViewMode,
               {{Act::CentreImage, ImageCentring::Centre}, {Act::CentrePivot, ImageCentring::Pivot}});
    ReadViewSettings();

    TImageViewer* viewer = &m_form.viewer;
    connect(viewer, &QWidget::customContextMenuRequested, this, &ViewerCommands::ShowImageViewerCustomMenu);
    connect(viewer, &TImageViewer::ItemDoubleClicked, &m_form.tree, &QProjectTreeView::ShowItemInView);
    connect(viewer, &TImageViewer::ItemStartDrag, this, &ViewerCommands::ItemStartDragFromViewer);
}

void ViewerCommands::ReadViewSettings() {
    const UserOptions options = UserOptions::read();
    m_form.viewer.setDirectoryViewMode(options.dirViewMode);
    m_form.viewer.setImageCentring(options.frameViewMode);
    m_form.viewer.setBackground(options.background);

    m_actions[options.dirViewMode == ThumbnailMode::FullSource ? Act::FullSourceImages : Act::CroppedImages].setChecked(
        true);
    QAction& centring = m_actions[options.frameViewMode == ImageCentring::Centre ? Act::CentreImage : Act::CentrePivot];
    centring.setChecked(true);
    m_form.showImageMode.setText(tr("Show frame mode: %1").arg(centring.text()));
}

void ViewerCommands::ShowImageViewerCustomMenu(QPoint point) {
    if (!m_selection.currentFolder())
        return;
    QMenu menu(window());
    m_actions.addTo(*menu.addMenu(tr("Directory View Mode")), {Act::FullSourceImages, Act::CroppedImages});
    m_actions.addTo(*menu.addMenu(tr("Center Image By")), {Act::CentreImage, Act::CentrePivot});
    menu.exec(m_form.viewer.mapToGlobal(point));
}

void ViewerCommands::ItemStartDragFromViewer(TTreeItem* item) {
    const TTreeItem* selected = m_form.tree.selectedItems().value(0);
    // With this option on, dragging a picture while a folder is selected shows it in the tree
    // instead, and with another item that is no image selected nothing happens. A real drag needs
    // the option off, an image selected or nothing selected.
    if (m_session.options().showItemOnDrag && selected && selected->type() != ItemType::Image) {
        if (selected->type() == ItemType::Folder)
            m_form.tree.ShowItemInView(item);
        return;
    }

    m_form.tree.dragItems({item}, Qt::CopyAction | Qt::MoveAction);
    m_selection.refreshMarks();
}

} // namespace tessarine::assets
