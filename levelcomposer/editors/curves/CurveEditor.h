#pragma once

#include "levelcomposer/editors/EditorPage.h"
#include "levelcomposer/editors/core/curves/KnotTrack.h"

class QComboBox;

namespace tessarine::level {

class SplineDisplayerWidget;

/// One curve of an animation: its name, the time and value under the mouse and the easing that leads to the selected
/// point, above the view in which it is edited.
class CurveEditor : public EditorPage {
    Q_OBJECT

public:
    CurveEditor(const Binding& binding, const QString& curveKind);

private:
    void follow(const SpecialChange& change) override;

    [[nodiscard]] QLayout* createHeading();
    void connectView();
    [[nodiscard]] KnotTrack track() const { return {*specialData(), m_curveKind}; }
    /// Runs an edit of the stored knots that the view has made already.
    void store(const std::function<void(KnotTrack&)>& edit);
    void showEasing(int point);

    QString m_curveKind;
    SplineDisplayerWidget* m_view;
    QComboBox* m_easing;
    bool m_storing = false;
};

} // namespace tessarine::level
