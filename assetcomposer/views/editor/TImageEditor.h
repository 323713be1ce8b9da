#pragma once

#include "assetcomposer/views/editor/EditorCanvas.h"
#include "assetcomposer/views/editor/TImageEditorToolsPanel.h"
#include "assetcomposer/views/editor/modes/UnderlayBox.h"
#include "common/environment/Prompts.h"

#include <map>

namespace tessarine::assets {

class EditorMode;
class HitMaskMode;
class PivotMode;
class ShapeMode;

/// The image editor: a document on a canvas, and the edit modes of which at most one is on.
/// The scene must outlive it.
class TImageEditor : public QObject {
    Q_OBJECT

public:
    TImageEditor(QGraphicsScene& scene, Prompts& prompts);

    [[nodiscard]] ImageDocument& document() { return m_document; }
    /// The side panel, which shows the controls of the current mode.
    [[nodiscard]] QWidget& toolbar() { return m_toolbar; }
    [[nodiscard]] QWidget& toolsPanel() { return m_toolsPanel; }

    void setHitMask(const QPixmap& mask);
    void setUnderlayImages(std::vector<Underlay> underlays);

    [[nodiscard]] ImageEditMode mode() const { return m_mode; }
    /// False when the user would rather keep the unapplied changes of the current mode.
    bool activateMode(ImageEditMode mode);
    /// Whether the picture is shown turned, scaled, erased or with a crop frame, and the document does not have that
    /// yet.
    [[nodiscard]] bool hasUnappliedWork() const;
    /// Applies what is shown and leaves the mode before a save. False when the user would rather crop first.
    [[nodiscard]] bool finish();

    void sceneScaleChanged(double scale);
    /// Whether the editor used the press, which the scene's items then do not get.
    bool mousePressEvent(QPointF scenePos);
    void deleteKeyPressed();

signals:
    void changeViewerCursor(const QCursor& cursor);

private:
    template <typename Mode>
    Mode* addMode(ImageEditMode id);
    [[nodiscard]] EditorMode* current() const;
    void switchTo(ImageEditMode mode);

    Prompts& m_prompts;
    ImageDocument m_document;
    EditorCanvas m_canvas;
    QWidget m_toolbar;
    TImageEditorToolsPanel m_toolsPanel;
    std::map<ImageEditMode, EditorMode*> m_modes;
    PivotMode* m_pivotMode = nullptr;
    ShapeMode* m_shapeMode = nullptr;
    HitMaskMode* m_hitMaskMode = nullptr;
    ImageEditMode m_mode = ImageEditMode::None;
};

} // namespace tessarine::assets
