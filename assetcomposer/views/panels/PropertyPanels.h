#pragma once

#include "assetcomposer/views/panels/T3DModelPropertiesWidget.h"
#include "assetcomposer/views/panels/TAnimationPropertiesWidget.h"
#include "assetcomposer/views/panels/TContainerPropertiesWidget.h"
#include "assetcomposer/views/panels/TFontPropertiesWidget.h"
#include "assetcomposer/views/panels/TImagePropertiesWidget.h"
#include "assetcomposer/views/panels/TSoundPropertiesWidget.h"
#include "assetcomposer/views/panels/TVideoPropertiesWidget.h"

#include <QStackedWidget>

namespace tessarine::assets {

/// The stack of the property panels, one for each kind of item.
class PropertyPanels : public QStackedWidget {
    Q_OBJECT

public:
    explicit PropertyPanels(Prompts& prompts, QWidget* parent = nullptr);

    /// Fills the item's panel and brings it to the front. False for a kind that has none.
    bool showProperties(TTreeItem& item);

    /// The "Apply" button of the panel in front while something typed there waits for it; else null.
    [[nodiscard]] ApplyButton* awaitedButton() const;

    /// Those of the panel in front, where a stack would ask for the largest.
    [[nodiscard]] QSize sizeHint() const override { return currentWidget()->minimumSizeHint(); }
    [[nodiscard]] QSize minimumSizeHint() const override { return sizeHint(); }

    TContainerPropertiesWidget* const container = new TContainerPropertiesWidget;
    TImagePropertiesWidget* const image = new TImagePropertiesWidget;
    TSoundPropertiesWidget* const sound = new TSoundPropertiesWidget;
    TVideoPropertiesWidget* const video = new TVideoPropertiesWidget;
    TAnimationPropertiesWidget* const animation = new TAnimationPropertiesWidget;
    T3DModelPropertiesWidget* const model = new T3DModelPropertiesWidget;
    TFontPropertiesWidget* const font;

private:
    [[nodiscard]] QWidget* fillPanel(TTreeItem& item);

    /// All that effects and configs have to show.
    IdentityLine* m_useCount = new IdentityLine(IdentityLine::UseCount);
};

} // namespace tessarine::assets
