/*
 * Picks the panel that fits the kind of the chosen item, fills it and brings it to the front.
 * fillPanel maps the item's type to a panel and gives null for kinds without one, and
 * showProperties raises a panel only if it gets one. The panels are created once and refilled for
 * each item, so awaitedButton and the size hints just ask the current one.
 */
#include "assetcomposer/views/panels/PropertyPanels.h"

#include "assetcomposer/base/TResourcesContainer.h"
#include "assetcomposer/base/resources/AtlasNodes.h"
#include "assetcomposer/base/resources/MediaResources.h"
#include "assetcomposer/base/resources/T3DModelResource.h"
#include "assetcomposer/base/resources/TImageResource.h"

#include <QLabel>

namespace tessarine::assets {

namespace {

constexpr int kMargin = 9;

// The cast is not checked, so Item must be the class that belongs to the item's type(). Panel is
// deduced from the argument.
template <typename Item, typename Panel>
QWidget* filled(Panel* panel, TTreeItem& item) {
    panel->showProperties(static_cast<Item&>(item));
    return panel;
}

} // namespace

PropertyPanels::PropertyPanels(Prompts& prompts, QWidget* parent)
    : QStackedWidget(parent), font(new TFontPropertiesWidget(prompts)) {
    setObjectName("mainEditStackedWidget");
    m_useCount->layout()->setContentsMargins(kMargin, kMargin, kMargin, kMargin);
    for (QLabel* label : m_useCount->findChildren<QLabel*>())
        label->setAlignment(Qt::AlignTop);
    // The stack takes ownership of the panels. The first one added becomes current, so
    // currentWidget() is not null even before an item is shown.
    for (QWidget* panel :
         std::initializer_list<QWidget*>{container, image, m_useCount, sound, video, animation, font, model})
        addWidget(panel);
}

bool PropertyPanels::showProperties(TTreeItem& item) {
    QWidget* panel = fillPanel(item);
    // The panel that was in front stays there, still showing its earlier item.
    if (!panel)
        return false;
    setCurrentWidget(panel);
    // The size hints follow the panel in front, so the layout has to be told that they may have
    // changed.
    updateGeometry();
    return true;
}

ApplyButton* PropertyPanels::awaitedButton() const {
    // The search goes down into nested groups. A panel without such a button gives null here.
    auto* button = currentWidget()->findChild<ApplyButton*>();
    return button && button->isAwaited() ? button : nullptr;
}

QWidget* PropertyPanels::fillPanel(TTreeItem& item) {
    switch (item.type()) {
    case ItemType::Image: {
        const auto& resource = static_cast<TImageResource&>(item);
        // The last argument makes the panel editable, here only while texture() gives nothing. A
        // packed image is always read-only.
        image->showProperties(resource, resource.frame(), !resource.texture());
        return image;
    }
    case ItemType::PackedImage: {
        auto& resource = static_cast<TImageResourceAtlass&>(item);
        image->showProperties(resource, resource.frame(), false);
        return image;
    }
    case ItemType::Animation:
        // The panel begins with the pivot of the whole animation.
        static_cast<TAnimationResource&>(item).setFrameEditMode(false);
        return filled<TAnimationResource>(animation, item);
    case ItemType::Sound:
        return filled<TSoundResource>(sound, item);
    case ItemType::Video:
        return filled<TVideoResource>(video, item);
    case ItemType::Font:
        return filled<TFontResource>(font, item);
    case ItemType::Model:
        return filled<T3DModelResource>(model, item);
    case ItemType::Container:
        return filled<TResourcesContainer>(container, item);
    case ItemType::Particles:
    case ItemType::Config:
        m_useCount->showResource(static_cast<TBaseResource&>(item));
        return m_useCount;
    case ItemType::Project:
    case ItemType::Folder:
    case ItemType::Atlas:
        break;
    }
    return nullptr;
}

} // namespace tessarine::assets
