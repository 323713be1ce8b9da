#pragma once

#include "assetcomposer/app/commands/CommandGroup.h"

namespace tessarine::assets {

/// Carries the edits of the property panels to the selected resources.
class PropertyEdits : public CommandGroup {
    Q_OBJECT

public:
    explicit PropertyEdits(const Workbench& bench);

private:
    using ContainerSetting = TContainerPropertiesWidget::Setting;

    void connectImagePanel();
    void connectOtherPanels();
    void changeContainers(ContainerSetting changed);
    void adoptListedTextureSize();
    void callShapeEditor();
    void updateCurrentImg();
    void openInDesktop() const;
};

} // namespace tessarine::assets
