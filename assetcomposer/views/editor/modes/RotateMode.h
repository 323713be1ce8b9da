/*
 * Offers the angle field and its preview as an editor mode that refuses undo and counts any angle
 * other than 0 as an unapplied change.
 */
#pragma once

#include "assetcomposer/views/editor/modes/EditorMode.h"

namespace tessarine::assets {

class AngleField;

/// Turns the picture about its centre.
class RotateMode : public EditorMode {
    Q_OBJECT

public:
    explicit RotateMode(EditorCanvas& canvas);

    void start() override;
    void end() override;
    [[nodiscard]] bool hasUnappliedChanges() const override;
    [[nodiscard]] bool allowsUndo() const override { return false; }

private:
    void preview(double degrees);

    AngleField* m_angle;
};

} // namespace tessarine::assets
