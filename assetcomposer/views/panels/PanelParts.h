#pragma once

// What the property panels share. A panel shows a resource without keeping it, and only the user's edits, never its
// own filling, make it signal.

#include "assetcomposer/base/PlatformValue.h"
#include "common/ui/Controls.h"

#include <QVariant>

#include <optional>

namespace tessarine::assets {

class PivotGrid;
class TBaseResource;

/// The line with a resource's id and use count.
class IdentityLine : public QWidget {
    Q_OBJECT

public:
    enum Field { Id = 1, UseCount = 2, Both = Id | UseCount };

    explicit IdentityLine(Field fields = Both);
    void showResource(const TBaseResource& resource);

private:
    QLabel* m_id;
    QLabel* m_useCount;
};

/// The width, height and file size of a picture.
class PictureInfoBox : public QGroupBox {
    Q_OBJECT

public:
    /// The fields are named `namePrefix` + "Width", "Height" and "Disksize".
    PictureInfoBox(const QString& title, const QString& namePrefix);

    void showFile(const QString& path);

private:
    QSpinBox* m_width;
    QSpinBox* m_height;
    QDoubleSpinBox* m_fileSize;
};

/// A pivot's two fields, its grid of anchors and the button that unlocks them.
class PivotBox : public QGroupBox {
    Q_OBJECT

public:
    /// The fields are named `namePrefix` + "X" and "Y". `options` go between them and the grid.
    PivotBox(const QString& title, const QString& namePrefix, const QString& label, QLayout* options = nullptr);

    /// Without signalling.
    void showPivot(QPoint pivot);
    /// The picture that the anchors lie on; without one the grid is off.
    void setArea(std::optional<QSize> area);
    /// Locks the controls again, without signalling.
    void stopPivotEdit() { setEditing(false); }

signals:
    void EditPivotToggle(bool on);
    void pivotEdited(QPoint pivot);

private:
    [[nodiscard]] QPoint pivot() const;
    void setEditing(bool editing);
    void updateGrid();

    QSpinBox* m_x;
    QSpinBox* m_y;
    QPushButton* m_toggle;
    PivotGrid* m_grid;
    std::optional<QSize> m_area;
    bool m_editing = false;
};

/// The "Apply" button of fields that change the resource only together. It knows whether they wait for it.
class ApplyButton : public QPushButton {
    Q_OBJECT

public:
    /// `read` gives what the fields show. `question` asks whether to apply it.
    ApplyButton(const QString& name, const QString& question, std::function<QVariant()> read);

    [[nodiscard]] const QString& question() const { return m_question; }
    [[nodiscard]] bool isAwaited() const { return m_read() != m_applied; }
    /// Lets the fields be filled again, whatever they show.
    void giveUp() { m_applied = m_read(); }
    /// Runs `show`, which puts the resource's values into the fields, unless they hold some that wait to be applied.
    void fill(const std::function<void()>& show);

private:
    QString m_question;
    std::function<QVariant()> m_read;
    QVariant m_applied;
};

/// Draws the control's text in blue while its value is the chosen platform's own.
void markOverridden(QWidget& control, bool overridden);

/// Shows a value in its control, in blue when the chosen platform overrides it.
template <typename Control, typename T>
void showValue(Control& control, const PlatformValue<T>& value) {
    if constexpr (std::is_same_v<Control, QCheckBox>)
        control.setChecked(value.value());
    else if constexpr (std::is_same_v<Control, QComboBox>)
        control.setCurrentIndex(value.value());
    else if (control.value() != value.value()) // Setting it again would disturb the user's typing.
        control.setValue(value.value());
    markOverridden(control, value.overridden());
}

/// The field for a packing mode, where -1 stands for none.
[[nodiscard]] QSpinBox* textureModeField(const QString& name);

} // namespace tessarine::assets
