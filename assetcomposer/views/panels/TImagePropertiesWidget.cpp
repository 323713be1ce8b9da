/*
 * Shows one image's file info, border, packing options, mask and pivot, and turns the user's edits
 * into signals. The options are reported as soon as they change, but the border size only when
 * "Apply" is clicked. showProperties fills the controls from a frame with the panel's signals
 * blocked and can make the whole panel read-only. setSeveralSelected then turns off controls for a
 * selection of several images.
 */
#include "assetcomposer/views/panels/TImagePropertiesWidget.h"

#include "assetcomposer/base/resources/TFrame.h"

namespace tessarine::assets {

namespace {

// The largest border that can be typed; a larger stored one would show as 10.
constexpr int kLargestBorder = 10;

} // namespace

TImagePropertiesWidget::TImagePropertiesWidget(QWidget* parent)
    : QWidget(parent), m_identity(new IdentityLine), m_info(new PictureInfoBox(tr("Image info:"), "uiImageSize")),
      m_borderSize(spinBox("uiBorderSize", 0, kLargestBorder)),
      m_borderScope(named<QCheckBox>("uiBorderSizeScope", tr("Local"))),
      m_applyBorder(new ApplyButton("uiApplyBorderSize", tr("The new border size has not been applied. Apply it?"),
                                    [this] { return m_borderSize->value(); })),
      m_textureMode(textureModeField("uiImageTextureMode")),
      m_dynamic(named<QCheckBox>("dynamicTextureCheckBox", tr("Dynamic"))),
      m_rotationMode(named<QCheckBox>("uiImageRotationModeCheckBox", tr("Do not rotate"))),
      m_notAnimated(named<QCheckBox>("notAnimateCheckBox", tr("Do not animate"))),
      m_alphaMask(named<QCheckBox>("alphaHitmaskCheckBox", tr("Alpha hitmask"))),
      m_shapeEditor(named<QPushButton>("uiShapeEditor", tr("Shape editor"))),
      m_pivot(new PivotBox(tr("Pivot"), "uiPivot", tr("Source:"))) {
    m_dynamic->setToolTip(tr("Do not pack image into atlas and "));
    QWidget* border = group("uiImageBorderGroup", tr("Image border"),
                            row({new QLabel(tr("Border size:")), m_borderSize, m_borderScope, m_applyBorder}));
    QWidget* shapes = group("uiShapeEditorGroupBox", tr("Shapes and masks"), row({m_alphaMask, m_shapeEditor}));
    QWidget* packing =
        group("uiTextureModeGroup", tr("Packing behaviour"),
              form({{tr("Mode:"), m_textureMode}, {{}, m_dynamic}, {{}, m_rotationMode}, {{}, m_notAnimated}}));
    setLayout(column({m_identity, row({m_info, column({border, shapes}), packing, m_pivot, kStretch}), kStretch}));

    using Self = TImagePropertiesWidget;
    // The scope is reported at once, unlike the size beside it, which waits for the button.
    connect(m_borderScope, &QCheckBox::toggled, this, &Self::borderScopeChanged);
    connect(m_applyBorder, &QPushButton::clicked, this, [this] { emit borderSizeApplied(m_borderSize->value()); });
    connect(m_textureMode, kSpinBoxChanged, this, &Self::textureModeChanged);
    connect(m_rotationMode, &QCheckBox::toggled, this, &Self::rotationModeChanged);
    connect(m_dynamic, &QCheckBox::toggled, this, &Self::dynamicChanged);
    connect(m_notAnimated, &QCheckBox::toggled, this, &Self::notAnimatedChanged);
    connect(m_alphaMask, &QCheckBox::toggled, this, &Self::alphaMaskChanged);
    connect(m_shapeEditor, &QPushButton::clicked, this, &Self::shapeEditorRequested);
}

void TImagePropertiesWidget::showProperties(const TBaseResource& image, const TFrame& frame, bool editable) {
    // The controls are wired to signals of this panel, so blocking the panel alone keeps the
    // filling from being reported as edits.
    const QSignalBlocker filling(this);
    // Acts on the panel as a whole. Controls that were disabled one by one stay so when it is
    // enabled again.
    setEnabled(editable);
    m_identity->showResource(image);
    m_info->showFile(frame.filePath());
    // Leaves a typed size that still waits for "Apply", even though the other fields are filled
    // anew.
    m_applyBorder->fill([&] { m_borderSize->setValue(frame.bs); });
    m_borderScope->setChecked(frame.bss);
    // Through showValue, a value that the chosen platform overrides appears in blue. The border,
    // mask and pivot have no such marking.
    showValue(*m_textureMode, frame.tm);
    showValue(*m_rotationMode, frame.rm);
    showValue(*m_dynamic, frame.dyn);
    showValue(*m_notAnimated, frame.dynNotAnim);
    // The option counts only for a dynamic image. No connection to m_dynamic does this, so it is
    // set here and in setSeveralSelected.
    m_notAnimated->setEnabled(frame.dyn.value());
    m_alphaMask->setChecked(frame.hasmask);
    // The anchors lie on a picture of cw by ch, the frame's own size.
    m_pivot->setArea(QSize(frame.cw, frame.ch));
    m_pivot->showPivot({frame.px, frame.py});
}

// The border and the alpha mask are not in the list, so they stay usable for several images.
void TImagePropertiesWidget::setSeveralSelected(bool several) {
    for (QWidget* control :
         std::initializer_list<QWidget*>{m_pivot, m_textureMode, m_dynamic, m_rotationMode, m_shapeEditor})
        control->setEnabled(!several);
    // Has to run after showProperties, which sets this box from the image alone. With one image
    // selected, it is enabled only if "Dynamic" is checked.
    m_notAnimated->setEnabled(!several && m_dynamic->isChecked());
}

} // namespace tessarine::assets
