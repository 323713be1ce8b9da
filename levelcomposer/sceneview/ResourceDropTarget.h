#pragma once

#include "levelcomposer/properties/Drops.h"
#include "levelcomposer/sceneview/SceneViewState.h"

namespace tessarine::level {

/// Makes an object in the current scene of each image, animation, video, model or text that is dropped on the canvas.
class ResourceDropTarget : public QObject {
    Q_OBJECT

public:
    explicit ResourceDropTarget(SceneViewState& state);

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    [[nodiscard]] bool takes(const QMimeData* data) const;
    /// Tells the user what is lacking when there is no current scene.
    [[nodiscard]] bool requireScene() const;
    void drop(const QMimeData* data, QPoint position);
    [[nodiscard]] std::unique_ptr<SceneObject> createObject(const DroppedItem& item, QPointF position) const;

    SceneViewState& m_state;
};

} // namespace tessarine::level
