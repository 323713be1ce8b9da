#include "assetcomposer/app/commands/AnimationCommands.h"

#include <QListWidget>

namespace tessarine::assets {

using Panel = TAnimationPropertiesWidget;

AnimationCommands::AnimationCommands(const Workbench& bench, EditorDataTransfer& link)
    : CommandGroup(bench), m_panel(*m_form.panels.animation) {
    connectSettings();
    m_actions.bind(Act::AddFramesToOrder, this, [this] { appendToOrder(false); });
    m_actions.bind(Act::AddFramesToOrderReversed, this, [this] { appendToOrder(true); });
    m_actions.bind(Act::RemoveFramesFromOrder, &m_panel.orderTable(), &FrameOrderTable::removeSelectedRows);
    bindFrameChange(Act::AddAnimFiles, [this](TAnimationResource& animation, const QList<int>&) {
        m_adder.addAnimationFrames(animation, m_files.openFiles("Select frames", m_session.lastDir(), kImageFilter));
    });
    bindFrameChange(Act::ReplaceAnimFile, std::bind_front(&AnimationCommands::OnReplaceAnimFiles, this));
    bindFrameChange(Act::DeleteAnimFiles, [&link](TAnimationResource& animation, const QList<int>& selected) {
        deleteFrames(animation, selected, link.idsInUse());
    });

    connect(&m_panel.frameList(), &QWidget::customContextMenuRequested, this, &AnimationCommands::showFramesMenu);
    connect(&m_panel.orderTable(), &QWidget::customContextMenuRequested, this, &AnimationCommands::showOrderMenu);
    connect(&m_panel.orderTable(), &FrameOrderTable::orderEdited, this, [this] {
        if (auto* animation = m_selection.shown<TAnimationResource>())
            animation->setOrder(m_panel.orderTable().order());
    });
}

void AnimationCommands::bindFrameChange(Act id, FrameChange command) {
    m_actions.bind(id, this, [this, command = std::move(command)] {
        auto* animation = m_selection.shown<TAnimationResource>();
        if (!animation)
            return;
        const QList<int> selected = m_panel.selectedFrames();
        m_selection.settlePivotEdit();
        m_form.viewer.Reset();
        command(*animation, selected);
        m_selection.refreshPanel();
        m_selection.refresh();
    });
}

void AnimationCommands::connectSettings() {
    TAnimationPlayer& player = m_form.viewer.player();
    connect(&m_panel, &Panel::playClicked, &player, &TAnimationPlayer::StartStop);
    connect(&m_panel, &Panel::sliderMoved, &player, &TAnimationPlayer::setCurrentFrame);
    connect(&m_panel, &Panel::frameSelected, &player, &TAnimationPlayer::setCurrentFrame);
    connectToSelected(&m_panel, &Panel::fpsChanged, &TAnimationResource::setFps);
    connectToSelected(&m_panel, &Panel::loopedChanged, &TAnimationResource::setLoop);

    connect(&m_panel, &Panel::frameSelected, this, [this](int index) {
        if (auto* animation = m_selection.shown<TAnimationResource>())
            animation->setSelectedFrame(index);
    });
    connectToSelected(&m_panel, &Panel::textureModeChanged, &TAnimationResource::setTextureMode);
    connectToSelected(&m_panel, &Panel::rotationModeChanged, &TAnimationResource::setRotationMode);
    connectToSelected(&m_panel, &Panel::alwaysOneChanged, &TAnimationResource::setAlwaysOne);
    connect(&m_panel, &Panel::frameEditModeChanged, this, [this, &player](bool on) {
        auto* animation = m_selection.shown<TAnimationResource>();
        if (!animation)
            return;
        animation->setFrameEditMode(on);
        m_panel.pivotBox().showPivot(animation->pivot());
        if (on) {
            player.stop();
            player.setCurrentFrame(m_panel.frameList().currentRow());
        }
    });
}

void AnimationCommands::appendToOrder(bool reversed) {
    QList<int> frames = m_panel.selectedFrames();
    if (reversed)
        std::reverse(frames.begin(), frames.end());
    if (const auto* animation = m_selection.shown<TAnimationResource>())
        m_panel.orderTable().appendFrames(*animation, frames);
}

void AnimationCommands::OnReplaceAnimFiles(TAnimationResource& animation, const QList<int>& selected) {
    if (selected.size() != 1)
        return;
    if (const QStringList files = m_files.openFiles("Select frame", m_session.lastDir(), kImageFilter);
        !files.isEmpty())
        m_adder.replaceAnimationFrame(animation, selected.first(), files);
}

void AnimationCommands::showFramesMenu(QPoint point) {
    using enum Act;
    for (Act id : {AddFramesToOrder, AddFramesToOrderReversed, ReplaceAnimFile})
        m_actions[id].setEnabled(!m_panel.selectedFrames().isEmpty());
    m_actions[DeleteAnimFiles].setEnabled(m_panel.frameList().count() > 0);
    m_actions.popUp(m_panel.frameList(), point,
                    {AddFramesToOrder, AddFramesToOrderReversed, Separator, AddAnimFiles, ReplaceAnimFile, Separator,
                     DeleteAnimFiles});
}

void AnimationCommands::showOrderMenu(QPoint point) {
    m_actions[Act::RemoveFramesFromOrder].setEnabled(m_panel.orderTable().selectionModel()->hasSelection());
    m_actions.popUp(m_panel.orderTable(), point, {Act::RemoveFramesFromOrder});
}

} // namespace tessarine::assets
