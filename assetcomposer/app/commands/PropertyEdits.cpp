/*
 * Connects the signals of the property panels to the resources they are about. Image, media,
 * container and model settings go to the selected resources of that kind through editSelected,
 * while the font, the shape editor, the image update and opening a file concern the one resource
 * on show. The border size, the shape editor and the image update also settle a pending pivot edit
 * and refresh the whole selection, where the other edits refresh at most the marks.
 */
#include "assetcomposer/app/commands/PropertyEdits.h"

#include "assetcomposer/base/TResourcesContainer.h"
#include "assetcomposer/base/resources/MediaResources.h"
#include "assetcomposer/base/resources/T3DModelResource.h"
#include "assetcomposer/base/resources/TImageResource.h"
#include "assetcomposer/views/editor/TShapeEditorDialog.h"
#include "common/desktop/Opening.h"
#include "common/environment/Questions.h"
#include "common/files/qt/QtFiles.h"

namespace tessarine::assets {

PropertyEdits::PropertyEdits(const Workbench& bench) : CommandGroup(bench) {
    connectImagePanel();
    connectOtherPanels();
    bindProjectChange(Act::ShapeEditor, [this](TProject&) { callShapeEditor(); });
    bindProjectChange(Act::UpdateImage, [this](TProject&) { updateCurrentImg(); });
    connect(&m_selection, &SelectionPresenter::changed, this, &PropertyEdits::adoptListedTextureSize);
}

void PropertyEdits::connectImagePanel() {
    using Panel = TImagePropertiesWidget;
    Panel* panel = m_form.panels.image;
    connectToSelected(panel, &Panel::textureModeChanged, &TImageResource::setTextureMode);
    connectToSelected(panel, &Panel::rotationModeChanged, &TImageResource::setRotationMode);
    connectToSelected(panel, &Panel::dynamicChanged, &TImageResource::setDynamic);
    connectToSelected(panel, &Panel::notAnimatedChanged, &TImageResource::setNotAnimated);
    connect(panel, &Panel::shapeEditorRequested, &m_actions[Act::ShapeEditor], &QAction::trigger);
    connect(panel, &Panel::borderScopeChanged, this, [this](bool local) {
        editSelected<TImageResource>([local](TImageResource& image) {
            // The field is set directly here, so writeXml has to follow to pass the change on.
            image.frame().bss = local;
            image.writeXml();
        });
    });
    connect(panel, &Panel::borderSizeApplied, this, [this](int size) {
        // This connection does not run through bindProjectChange, so it makes the same two calls
        // around the edit itself.
        m_selection.settlePivotEdit();
        editSelected<TImageResource>([size](TImageResource& image) { image.setBorderSize(size); });
        m_selection.refresh();
    });
    connect(panel, &Panel::alphaMaskChanged, this, [this](bool hasMask) {
        editSelected<TImageResource>([hasMask](TImageResource& image) { image.setHasMask(hasMask); });
    });
}

void PropertyEdits::connectOtherPanels() {
    PropertyPanels& panels = m_form.panels;
    connect(panels.container, &TContainerPropertiesWidget::settingChanged, this, &PropertyEdits::changeContainers);

    connectToSelected(panels.sound, &TSoundPropertiesWidget::dynamicChanged, &TMediaResource::setDynamic);
    connectToSelected(panels.video, &TVideoPropertiesWidget::dynamicChanged, &TMediaResource::setDynamic);
    connectToSelected(panels.video, &TVideoPropertiesWidget::priorityChanged, &TVideoResource::setPriority);
    connect(panels.sound, &TSoundPropertiesWidget::openRequested, this, &PropertyEdits::openInDesktop);
    connect(panels.video, &TVideoPropertiesWidget::openRequested, this, &PropertyEdits::openInDesktop);

    connect(panels.font, &TFontPropertiesWidget::fontIdChanged, this, [this](int id) {
        if (auto* font = m_selection.shown<TFontResource>()) {
            font->changeFontId(id);
            // Read back from the font, so the panel shows the id that it holds now and not the one
            // typed.
            m_form.panels.font->showFontId(*font);
            m_selection.refreshMarks();
        }
    });
    connect(panels.font, &TFontPropertiesWidget::applyFontTableChanges, this, [this] {
        if (auto* font = m_selection.shown<TFontResource>())
            font->applyCoefficients(m_form.panels.font->koefMap());
        m_selection.refreshMarks();
    });

    connect(panels.model, &T3DModelPropertiesWidget::pivotValuesApplied, this, [this](int x, int y, int z) {
        editSelected<T3DModelResource>([=](T3DModelResource& model) { model.setPivots(x, y, z); });
    });
    connect(panels.model, &T3DModelPropertiesWidget::alphaChanged, this, [this](bool enabled) {
        editSelected<T3DModelResource>([enabled](T3DModelResource& model) { model.setAlphaEnabled(enabled); });
    });
}

void PropertyEdits::changeContainers(ContainerSetting changed) {
    using enum ContainerSetting;
    // Counts selected items of any kind: a container and an image already make several. With
    // several, one change of the quality copies all five settings of the panel to each selected
    // container; with a single container only the quality is copied.
    const bool several = m_form.tree.selectedItems().size() > 1;
    // Handing the dynamic flag on to the images needs the project's contDynSave option and a
    // cause: the flag itself was changed or, with several items, it is copied along with the rest.
    const bool handOn = (several || changed == Dynamic) && project()->options().contDynSave;
    editSelected<TResourcesContainer>([&](TResourcesContainer& container) {
        for (ContainerSetting setting : {UseTexture, Dynamic, TextureSize, Quality, Optimization}) {
            if (several || setting == changed)
                m_form.panels.container->copySetting(setting, container);
        }
        // Runs after the loop, because it reads the value that the loop has just copied into the
        // container.
        if (handOn)
            container.setContainerImagesDynCont(container.dynamic().value());
    });
    // One save after the whole batch, not one for each container.
    if (handOn)
        project()->saveBases();
}

// Called whenever the selection changes, so merely showing a container can alter its texture size;
// in read-only mode it stays as it is.
void PropertyEdits::adoptListedTextureSize() {
    // The panel shows a size that it does not list as the smallest, and the container is to be what is shown.
    if (auto* container = m_selection.shown<TResourcesContainer>(); container && m_session.mode() != EditMode::ReadOnly)
        m_form.panels.container->copySetting(ContainerSetting::TextureSize, *container);
}

void PropertyEdits::callShapeEditor() {
    // The call to exec returns when the dialog is closed, so the refresh by bindProjectChange
    // comes after the user's edits.
    if (auto* image = m_selection.shown<TImageResource>())
        TShapeEditorDialog(*image, window()).exec();
}

void PropertyEdits::updateCurrentImg() {
    auto* image = m_selection.shown<TImageResource>();
    // The image is tested first, so without one on show the question is not asked.
    if (image &&
        askToContinue(m_prompts, tr("This action will update image and\nset all parameters for this image to default.\n"
                                    "If borders for project not set as 0\nimage borders will be added")))
        image->updateCurrentImg();
}

void PropertyEdits::openInDesktop() const {
    const auto* resource = m_selection.shown<TMediaResource>();
    if (const Status opened = resource ? openMedia(toPath(resource->filePath())) : Status(); !opened)
        m_prompts.warn({}, reasonOf(opened));
}

} // namespace tessarine::assets
