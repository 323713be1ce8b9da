#pragma once

#include "assetcomposer/views/editor/TImageEditor.h"
#include "common/files/qt/KnownFile.h"

#include <QDialog>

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
    void done(int result) override;

private:
    void offerUnderlays();
    void scaleChanged(int scaleStep);

    TImageResource& m_image;
    /// The picture file as it was loaded.
    KnownFile m_file;
    TImageShapeViewer* m_viewer;
    TImageEditor m_editor;
    QLabel* m_scaleNorm;
    QLabel* m_scalePercent;
};

} // namespace tessarine::assets
