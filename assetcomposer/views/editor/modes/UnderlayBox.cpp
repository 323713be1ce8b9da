/*
 * Hangs a second picture and its outline on the image item, chosen from a list whose first row
 * stands for none. The outline is a child of the picture, so it moves and hides with it but keeps
 * its own opacity. setUnderlayImages() replaces the list, and a change of row leads to
 * showEntry().
 */
#include "assetcomposer/views/editor/modes/UnderlayBox.h"

#include "common/formats/pictures/PictureFile.h"
#include "common/ui/Controls.h"

namespace tessarine::assets {

namespace {

constexpr int kOpaque = 255;

} // namespace

UnderlayBox::UnderlayBox(EditorCanvas& canvas)
    : QGroupBox(tr("Подложка: ")), m_document(canvas.document()),
      m_choice(comboBox("comboBox_underlay", {tr("( empty )")})),
      m_picture(new QGraphicsPixmapItem(&canvas.imageItem())), m_outline(new QGraphicsPolygonItem(m_picture)) {
    setObjectName("groupBox_underlay");
    QSlider* alpha = slider("slider_underlay_alpha", 0, kOpaque, kOpaque);
    setLayout(column({m_choice, alpha}));
    m_picture->hide();
    m_outline->setPen(QColor(Qt::darkMagenta));
    m_outline->setFlag(QGraphicsItem::ItemIgnoresParentOpacity);

    connect(m_choice, kComboBoxChanged, this, &UnderlayBox::showEntry);
    connect(alpha, &QSlider::valueChanged, this, [this](int value) { m_picture->setOpacity(1.0 * value / kOpaque); });
}

void UnderlayBox::setUnderlayImages(std::vector<Underlay> underlays) {
    m_choice->clear();
    m_underlays = std::move(underlays);
    m_choice->addItem(tr("( none )"));
    for (const Underlay& underlay : m_underlays)
        m_choice->addItem(underlay.title);
}

void UnderlayBox::chooseNone() {
    m_choice->setCurrentIndex(0);
}

void UnderlayBox::showEntry(int entry) {
    m_picture->setVisible(entry > 0);
    if (entry <= 0) {
        m_picture->setPixmap({});
        return;
    }
    // Row 0 is none, so row 3 shows m_underlays[2]; the rows and the vector must keep the same
    // order.
    const Underlay& underlay = m_underlays[entry - 1];
    m_picture->setPixmap(QPixmap::fromImage(readPicture(underlay.fullPath).valueOr({})));
    m_picture->setOffset(-underlay.start);
    m_picture->setOpacity(1);
    // With the document's pivot at (50, 60) and the underlay's at (20, 30), the picture goes to
    // (30, 30).
    m_picture->setPos(m_document.pivot() - underlay.pivot);
    m_outline->setPolygon(underlay.polygon);
}

} // namespace tessarine::assets
