/*
 * Links a size field and a factor field in each direction through the picture's extent, and
 * previews the result on the canvas item. An edit in a field goes through takeSize() or
 * takeScale() and then recentres the frame; a drag goes through takeFrameSize(), which keeps the
 * frame's place. Both paths end in placeImageOnRect(), and the document gets the factors only on
 * apply. start() must run first, since it reads the extents.
 */
#include "assetcomposer/views/editor/modes/TransformMode.h"

#include "assetcomposer/base/resources/Pictures.h"
#include "assetcomposer/views/editor/items/ResizableRect.h"
#include "common/ui/Controls.h"

namespace tessarine::assets {

namespace {

constexpr double kScaleLimit = 500;
constexpr int kScaleDecimals = 4;
constexpr double kScaleStep = 0.01;

QDoubleSpinBox* scaleField(const QString& name) {
    QDoubleSpinBox* field = doubleSpinBox(name, -kScaleLimit, kScaleLimit, kScaleDecimals);
    field->setSingleStep(kScaleStep);
    field->setValue(1);
    return field;
}

} // namespace

void TransformMode::Axis::showScale(double factor) const {
    setQuietly(*scale, factor);
    // Cuts off the fraction: an extent of 101 at 0.5 shows 50.
    setQuietly(*size, static_cast<int>(extent * factor));
}

TransformMode::TransformMode(EditorCanvas& canvas)
    : EditorMode(canvas, "groupBox_transform", tr("Transform")),
      m_frame(addFrame()), m_x{spinBox("spinbox_transform_x", -kFieldLimit, kFieldLimit, " px"),
                               scaleField("spinbox_transform_sx")},
      m_y{spinBox("spinbox_transform_y", -kFieldLimit, kFieldLimit, " px"), scaleField("spinbox_transform_sy")},
      m_sync(named<QCheckBox>("checkBox_scale_sync", tr("sync scale"))) {
    QWidget* apply = applyButton("button_transform_apply",
                                 [this] { document().applyTransform(m_x.scale->value(), m_y.scale->value()); });
    setLayout(form({{tr("WIDTH (x)"), m_x.size},
                    {tr("HEIGHT (y)"), m_y.size},
                    {tr("Scale X"), m_x.scale},
                    {tr("Scale Y"), m_y.scale},
                    {{}, m_sync},
                    {{}, apply}}));

    // Each direction gets the other as its partner, so that the same two handlers can sync from
    // either side.
    for (const auto& [one, two] : {std::pair(&m_x, &m_y), std::pair(&m_y, &m_x)}) {
        connect(one->size, kSpinBoxChanged, this, [this, axis = one, other = two](int size) {
            takeSize(*axis, *other, size);
            centreFrame();
        });
        connect(one->scale, kDoubleSpinBoxChanged, this,
                [this, axis = one, other = two](double factor) { takeScale(*axis, *other, factor); });
    }
    connect(m_frame, &ResizableRect::anchorMoved, this, &TransformMode::takeFrameSize);
    connect(m_frame, &ResizableRect::moved, this, &TransformMode::placeImageOnRect);
}

void TransformMode::start() {
    m_x.extent = document().image().width();
    m_y.extent = document().image().height();
    for (const Axis* axis : {&m_x, &m_y}) {
        // A factor may not ask for a picture larger than a base takes.
        const double limit = std::min(kScaleLimit, 1.0 * kLargestPictureSide / std::max(1, axis->extent));
        // Narrowing the range can change the value, and its signal would run takeScale() while the
        // fields are half set.
        const QSignalBlocker blocker(axis->scale);
        axis->scale->setRange(-limit, limit);
        axis->showScale(1);
    }
    // The corners are in the frame's own coordinates, so a position left from an earlier drag
    // would shift the picture.
    m_frame->setPos(0, 0);
    centreFrame();
    m_frame->show();
}

void TransformMode::end() {
    m_frame->hide();
    // placeImageOnRect() has moved and scaled the item, whether or not the change was applied.
    canvas().refreshImage();
}

bool TransformMode::hasUnappliedChanges() const {
    return m_x.scale->value() != 1 || m_y.scale->value() != 1;
}

void TransformMode::takeSize(const Axis& axis, const Axis& other, int size) {
    if (axis.extent == 0)
        return;
    setQuietly(*axis.scale, static_cast<double>(size) / axis.extent);
    // Reads the factor back from its field, so that the other direction gets it as rounded to four
    // decimals: 100 of 300 passes on 0.3333.
    if (m_sync->isChecked())
        other.showScale(axis.scale->value());
}

void TransformMode::takeScale(const Axis& axis, const Axis& other, double factor) {
    setQuietly(*axis.size, static_cast<int>(axis.extent * factor));
    if (m_sync->isChecked())
        other.showScale(factor);
    centreFrame();
}

void TransformMode::takeFrameSize() {
    const QRectF corners = m_frame->corners();
    const int width = static_cast<int>(corners.width());
    const int height = static_cast<int>(corners.height());
    // With sync on, the side that was dragged sets both factors. A 200 by 100 picture dragged from
    // full size to 300 by 100 has a new width, so 1.5 goes to both and the frame is set to 300 by
    // 150.
    const bool widthLeads = width != m_x.size->value();
    setQuietly(*m_x.size, width);
    setQuietly(*m_y.size, height);
    if (!m_sync->isChecked() || widthLeads)
        takeSize(m_x, m_y, width);
    if (!m_sync->isChecked() || !widthLeads)
        takeSize(m_y, m_x, height);
    if (m_sync->isChecked())
        m_frame->setCorners(QRectF(corners.topLeft(), QSizeF(m_x.size->value(), m_y.size->value())));
    placeImageOnRect();
}

void TransformMode::centreFrame() {
    const QSize size(m_x.size->value(), m_y.size->value());
    m_frame->setCorners(QRectF(EditorCanvas::centred(size).topLeft(), QSizeF(size)));
    placeImageOnRect();
}

void TransformMode::placeImageOnRect() {
    // The first corner is the right or lower one for a negative size, so a mirrored picture fills the frame too.
    canvas().imageItem().setPos(m_frame->mapToScene(m_frame->corners().topLeft()));
    canvas().imageItem().setTransform(QTransform::fromScale(m_x.scale->value(), m_y.scale->value()));
}

} // namespace tessarine::assets
