/*
 * Shows a model's identity, alpha flag and pivot, and reports what the user changes. The alpha
 * flag is reported at once, while the three pivot values go out together when "Apply" is clicked.
 * Until then showProperties leaves typed pivot values alone, though it refreshes the rest.
 */
#include "assetcomposer/views/panels/T3DModelPropertiesWidget.h"

#include "assetcomposer/base/resources/T3DModelResource.h"

namespace tessarine::assets {

namespace {

// The upper limit of each pivot field. A stored value of 120 would show as 100.
constexpr int kCubeSide = 100;

} // namespace

T3DModelPropertiesWidget::T3DModelPropertiesWidget(QWidget* parent)
    : QWidget(parent), m_identity(new IdentityLine(IdentityLine::Id)), m_x(spinBox("spinBoxPivotX", 0, kCubeSide)),
      m_y(spinBox("spinBoxPivotY", 0, kCubeSide)), m_z(spinBox("spinBoxPivotZ", 0, kCubeSide)),
      m_apply(new ApplyButton("applyPivotsButton", tr("The new pivot has not been applied. Apply it?"),
                              [this] {
                                  // The button compares this list with the applied one, so a
                                  // change in a single coordinate is enough to make it wait.
                                  return QVariantList{m_x->value(), m_y->value(), m_z->value()};
                              })),
      m_alpha(named<QCheckBox>("cbAlphaEnabled", tr("Alpha Enabled"))) {
    QWidget* pivots = group("groupBox", tr("Pivots"), form({{"X", m_x}, {"Y", m_y}, {"Z", m_z}, {{}, m_apply}}));
    setLayout(column({m_identity, row({pivots, column({m_alpha, kStretch}), kStretch}), kStretch}));

    connect(m_apply, &QPushButton::clicked, this,
            [this] { emit pivotValuesApplied(m_x->value(), m_y->value(), m_z->value()); });
    // Unlike toggled, clicked is not emitted by setChecked, so showProperties can fill the box
    // without blocking signals.
    connect(m_alpha, &QCheckBox::clicked, this, &T3DModelPropertiesWidget::alphaChanged);
}

void T3DModelPropertiesWidget::showProperties(const T3DModelResource& model) {
    m_identity->showResource(model);
    m_alpha->setChecked(model.alphaEnabled());
    m_apply->fill([&] {
        // A model whose pivots cannot be had shows a default ModelPivot.
        const ModelPivot pivot = model.readPivots().value_or(ModelPivot());
        m_x->setValue(pivot.x);
        m_y->setValue(pivot.y);
        m_z->setValue(pivot.z);
    });
}

} // namespace tessarine::assets
