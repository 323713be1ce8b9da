#pragma once

#include "assetcomposer/views/editor/EditorCanvas.h"

#include <QGroupBox>

#include <functional>

namespace tessarine::assets {

class ResizableRect;

/// One way of working on the picture: its page of controls in the side panel and its items on the canvas.
class EditorMode : public QGroupBox {
    Q_OBJECT

public:
    EditorMode(EditorCanvas& canvas, const QString& name, const QString& title);

    virtual void start() = 0;
    /// Throws away what was not applied.
    virtual void end() = 0;

    /// Whether the canvas shows the picture other than the document has it.
    [[nodiscard]] virtual bool hasUnappliedChanges() const { return false; }
    /// Whether a frame marks a part of the picture, which only the "Apply" button cuts out.
    [[nodiscard]] virtual bool hasUnappliedFrame() const { return false; }
    /// What the "Apply" button does.
    void apply();
    [[nodiscard]] virtual bool allowsUndo() const { return true; }
    virtual void undo() { document().undo(); }
    virtual void redo() { document().redo(); }

signals:
    /// The mode's work is in the document, and the mode is to be left.
    void applied();

protected:
    [[nodiscard]] EditorCanvas& canvas() const { return m_canvas; }
    [[nodiscard]] ImageDocument& document() const { return m_canvas.document(); }
    void askForCursor(const QCursor& cursor) const { emit m_canvas.changeViewerCursor(cursor); }

    /// The "Apply" button: runs `work`, then reports `applied`.
    [[nodiscard]] QWidget* applyButton(const QString& name, std::function<void()> work);
    /// A frame on the canvas that follows the zoom and shows the cursors of its drags.
    [[nodiscard]] ResizableRect* addFrame();

    /// The largest size or position that the fields take.
    static constexpr int kFieldLimit = 8192;

private:
    EditorCanvas& m_canvas;
    std::function<void()> m_apply;
};

} // namespace tessarine::assets
