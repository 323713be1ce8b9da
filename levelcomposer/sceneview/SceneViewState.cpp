/*
 * Holds what the scene view's parts share and converts between canvas pixels, the screen and the
 * building frame. The selection is stored once and filtered on reading by the current screen,
 * while guides are stored per screen and created when first asked for.
 */
#include "levelcomposer/sceneview/SceneViewState.h"

#include "levelcomposer/sceneview/RenderWidget.h"
#include "levelcomposer/sceneview/painting/ObjectGeometry.h"

namespace tessarine::level {

SceneViewState::SceneViewState(const PanelContext& panelContext, RenderWidget& renderWidget)
    : context(panelContext), canvas(renderWidget) {
    connect(&context.document, &ProjectDocument::modifiedChanged, this, [this](bool modified) {
        // What is in the files is no longer to be cancelled.
        if (!modified)
            modifier.keep();
    });
    // Undoing the change of type brings the former values back.
    connect(&context.document.context(), &ModelContext::contentReplaced, this, [this] { modifier.keep(); });
}

QTransform SceneViewState::viewMatrix() const {
    return canvas.viewMatrix();
}

// The translation applies first: a point at buildingOrigin lands on the origin of the frame's
// content.
QTransform SceneViewState::buildingMatrix() const {
    return QTransform::fromTranslate(-buildingOrigin.x(), -buildingOrigin.y()) * contentMatrixOf(buildingFrame);
}

QPointF SceneViewState::toScreen(QPoint position) const {
    return viewMatrix().inverted().map(QPointF(position));
}

// A selection on another screen is hidden, not forgotten; it is reported again once its screen is
// current.
SceneObject* SceneViewState::selected() const {
    return m_selected && isOnScreen(*m_selected) ? m_selected.data() : nullptr;
}

// Compares with the stored pointer, not with selected(), so an object on another screen also loses
// its mark. The handles go first, while the former selection is still in place.
void SceneViewState::select(SceneObject* object) {
    if (object == m_selected)
        return;
    modifier.clear();
    if (m_selected)
        m_selected->setSelected(false);
    m_selected = object;
    if (object)
        object->setSelected(true);
    emit selectionChanged();
}

bool SceneViewState::isOnScreen(const SceneObject& object) const {
    return screen() && screen()->getScenes().contains(object.holdingScene());
}

// Null gives false, which callers rely on before they dereference the object.
bool SceneViewState::mayChange(const SceneObject* object) const {
    return object && context.host.canEditScene() && !isLockedForEditing(*object);
}

GuidesContainer* SceneViewState::guides() {
    if (!screen())
        return nullptr;
    const auto [entry, isNew] = m_guides.try_emplace(screen());
    // Connected only for a new entry, so once per screen. Erasing the entry keeps a later screen
    // at the same address from inheriting these guides.
    if (isNew)
        connect(screen(), &QObject::destroyed, this, [this](const QObject* gone) { m_guides.erase(gone); });
    return &entry->second;
}

GuideStyle SceneViewState::guideStyle() const {
    const auto color = [](const GuideColor& parts) {
        // A missing part counts as 255 and an unreadable one as 0; 300 is cut to 255 and -5 to 0.
        const auto part = [&](int index) { return std::clamp(parts.value(index, "255").toInt(), 0, 255); };
        return QColor(part(0), part(1), part(2), part(3));
    };
    const EditorOptions& options = context.options;
    return {color(options.guidePivotColor),          color(options.guidePivotActiveColor),
            color(options.guideGeometryColor),       color(options.guideGeometryActiveColor),
            color(options.guideSelectedObjectColor), options.guidesWidth};
}

} // namespace tessarine::level
