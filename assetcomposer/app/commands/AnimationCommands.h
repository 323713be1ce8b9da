#pragma once

#include "assetcomposer/app/commands/CommandGroup.h"
#include "assetcomposer/app/session/EditorDataTransfer.h"

namespace tessarine::assets {

/// Carries out what the user does in the animation panel: playback, settings, frames and their order.
class AnimationCommands : public CommandGroup {
    Q_OBJECT

public:
    AnimationCommands(const Workbench& bench, EditorDataTransfer& link);

private:
    /// Takes the animation and the indexes of its selected frames.
    using FrameChange = std::function<void(TAnimationResource&, const QList<int>&)>;

    /// Has an action run `command` on the shown animation, and then shows the animation anew.
    void bindFrameChange(Act id, FrameChange command);
    void connectSettings();
    void appendToOrder(bool reversed);
    void OnReplaceAnimFiles(TAnimationResource& animation, const QList<int>& selected);
    void showFramesMenu(QPoint point);
    void showOrderMenu(QPoint point);

    TAnimationPropertiesWidget& m_panel;
};

} // namespace tessarine::assets
