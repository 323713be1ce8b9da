/*
 * Runs the editing of one image from loading to saving. The constructor lays out the viewer and
 * the editor's panels, loads the image into the editor's document and keeps a copy of the content
 * to compare with. The viewer reports its zoom to the dialog, which updates the labels and tells
 * the editor the new factor. Saving finishes pending work and then writes the document. Saving,
 * cancelling and rejecting all end in done(), which stores the window's place.
 */
#include "assetcomposer/views/editor/TShapeEditorDialog.h"

#include "assetcomposer/base/BaseContext.h"
#include "assetcomposer/views/OwnSettings.h"
#include "assetcomposer/views/editor/TImageShapeViewer.h"
#include "assetcomposer/views/editor/document/ImageStorage.h"
#include "common/environment/LockedSaves.h"
#include "common/ui/Controls.h"
#include "common/ui/Icons.h"
#include "common/ui/Windows.h"

#include <QScrollArea>
#include <QScrollBar>

#include <cmath>

namespace tessarine::assets {

namespace {

constexpr char kPlaceKeys[] = "ImageShapeViewer/";
constexpr QSize kFirstSize(800, 700);

} // namespace

// The order of the members matters: the viewer must exist before the editor, which is built on its
// scene, and the file's state is noted before the picture is read, so that a change made during
// loading also counts.
TShapeEditorDialog::TShapeEditorDialog(TImageResource& image, QWidget* parent)
    : QDialog(parent), m_image(image), m_file(KnownFile::of(image.filePath())), m_viewer(new TImageShapeViewer(this)),
      m_editor(*m_viewer->scene(), image.context().prompts), m_scaleNorm(named<QLabel>("scaleNorm", tr("Scale : +x1"))),
      m_scalePercent(named<QLabel>("scalePercent", tr("Scale: 100%"))) {
    setWindowTitle(tr("Shape editor"));
    setSizeGripEnabled(true);
    auto* save = named<QPushButton>("saveButton", icon("save"), tr("Save"));
    auto* cancel = named<QPushButton>("cancelButton", icon("cancel"), tr("Cancel"));
    QWidget* scale = group("groupBox", tr("Scale"), column({m_scaleNorm, m_scalePercent}));
    QScrollArea* mode = scrollable(&m_editor.toolbar());
    mode->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    // Leaves room for the vertical scroll bar, since the horizontal one is off and could not
    // reveal a covered edge.
    mode->setFixedWidth(m_editor.toolbar().width() + mode->verticalScrollBar()->sizeHint().width());
    QBoxLayout* body = row({m_viewer, column({scale, mode, row({save, cancel})})});
    body->setStretch(0, 1);
    setLayout(column({&m_editor.toolsPanel(), body}));

    // Return ends the typing of a number. It must not also press "Save" and drop what is not yet applied.
    for (QPushButton* button : findChildren<QPushButton*>())
        button->setAutoDefault(false);

    OwnSettings store;
    resize(kFirstSize);
    restorePlace(*this, store, kPlaceKeys);
    setWindowFlag(Qt::WindowStaysOnTopHint, store.value("editor_shapeEditorOnTop").toBool());

    connect(save, &QPushButton::clicked, this, &TShapeEditorDialog::accept);
    // Goes past reject() and so past its question.
    connect(cancel, &QPushButton::clicked, this, [this] { done(Rejected); });
    connect(m_viewer, &TImageShapeViewer::scaleChanged, this, &TShapeEditorDialog::scaleChanged);
    connect(&m_editor, &TImageEditor::changeViewerCursor, m_viewer->viewport(), &QWidget::setCursor);

    loadImage(image, m_editor.document());
    // Taken after loading, so that the margins trimmed there do not count as an edit.
    m_loaded = content();
    m_viewer->setEditor(&m_editor);
    m_viewer->setFocus();
    if (const QImage mask = image.frame().hasmask ? image.readMask() : QImage(); !mask.isNull())
        m_editor.setHitMask(QPixmap::fromImage(mask));
    offerUnderlays();
}

void TShapeEditorDialog::accept() {
    const QString question = tr("Another program has changed the picture meanwhile. Overwrite its version?");
    // Paint programs know no locks, so nothing is gained by keeping this one.
    const auto mayReplace = [&] {
        // saveImage calls this only when it replaces the picture's file, not when it keeps the
        // file for a mere change of pivot or shapes.
        return lockForSaving({&m_file, 1}, [&] {
                   return m_image.context().prompts.confirm(windowTitle(), question, Answer::No);
               }) != nullptr;
    };
    // finish() comes first because saveImage reads the document. A false from either keeps the
    // dialog open.
    if (m_editor.finish() && saveImage(m_editor.document(), m_image, mayReplace))
        QDialog::accept();
}

void TShapeEditorDialog::reject() {
    // Compares values, not steps, so edits that were undone again raise no question.
    if ((content() == m_loaded && !m_editor.hasUnappliedWork()) ||
        m_image.context().prompts.confirm(windowTitle(), tr("Your changes are not saved. Discard them?"), Answer::No))
        QDialog::reject();
}

TShapeEditorDialog::Content TShapeEditorDialog::content() {
    const ImageDocument& document = m_editor.document();
    return {document.image(), document.pivot(), document.shapes()};
}

void TShapeEditorDialog::done(int result) {
    OwnSettings store;
    storePlace(*this, store, kPlaceKeys);
    QDialog::done(result);
}

void TShapeEditorDialog::offerUnderlays() {
    std::vector<Underlay> underlays;
    for (const TImageResource* other : morphUnderlayImages(m_image)) {
        underlays.push_back({QString("%1: %2").arg(other->id()).arg(other->name()), other->frame().filePath(),
                             QPoint(other->frame().tx, other->frame().ty), other->pivot(),
                             readShapes(other->node()).morphPolygon});
    }
    m_editor.setUnderlayImages(std::move(underlays));
}

void TShapeEditorDialog::scaleChanged(int scaleStep) {
    const double factor = std::exp2(scaleStep);
    // Step 2 shows +x4 and 400 %, step -2 shows -x4 and 25 %.
    m_scaleNorm->setText(scaleStep >= 0 ? tr("Scale : +x%1").arg(factor) : tr("Scale : -x%1").arg(1 / factor));
    m_scalePercent->setText(tr("Scale: %1 %").arg(factor * 100));
    m_editor.sceneScaleChanged(factor);
}

} // namespace tessarine::assets
