#pragma once

#include "assetcomposer/views/editor/TImageEditor.h"
#include "common/files/qt/KnownFile.h"

#include <QDialog>

#include <tuple>

class QLabel;

namespace tessarine::assets {

class TImageResource;
class TImageShapeViewer;

/// The window around the image editor. Nothing reaches the image before "Save"; accepted means saved.
class TShapeEditorDialog : public QDialog {
    Q_OBJECT

public:
    TShapeEditorDialog(TImageResource& image, QWidget* parent = nullptr);

    void accept() override;
    /// Escape and the window's own button ask before they drop edits; "Cancel" does not.
    void reject() override;
    void done(int result) override;

private:
    using Content = std::tuple<QImage, QPointF, HitShapes>;

    [[nodiscard]] Content content();
    void offerUnderlays();
    void scaleChanged(int scaleStep);

    TImageResource& m_image;
    /// The picture file as it was loaded.
    KnownFile m_file;
    TImageShapeViewer* m_viewer;
    TImageEditor m_editor;
    Content m_loaded;
    QLabel* m_scaleNorm;
    QLabel* m_scalePercent;
};

} // namespace tessarine::assets
