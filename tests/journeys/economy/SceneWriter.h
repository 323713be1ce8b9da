#pragma once

#include "tests/support/playing/GameProject.h"

namespace tessarine::test {

/// Writes the objects of a game by name. In any text "$name" stands for the id of the object of that name.
///
/// What the player sees can be waited for among the options: a counter keeps its number as "shown.NAME", and a window
/// its state as "state.NAME".
class SceneWriter {
public:
    static constexpr QRgb kPanelColour = 0xFFF4E9D0;
    static constexpr QRgb kButtonColour = 0xFF2F6FB0;
    static constexpr QRgb kPressedColour = 0xFFD03020;

    explicit SceneWriter(GameProject& project);

    [[nodiscard]] QString withIds(QString text);
    /// The middle of a button or a table's first cell, in its parent.
    [[nodiscard]] QPoint placeOf(const QString& name) const { return m_places.value(name); }
    /// A text row whose icon is a disc of that colour.
    void addRow(int id, const QStringList& parts, const QColor& colour);
    [[nodiscard]] QString addImage(const QImage& picture);

    /// The attributes that name the objects of the same names.
    [[nodiscard]] static QString links(const QString& names);
    /// What a button does: sets "param" when there is one, and then the state.
    [[nodiscard]] static QString act(const QString& object, const QString& state, std::optional<int> param = {});
    /// The same for a machine.
    [[nodiscard]] static QString set(const QString& object, const QString& state);
    [[nodiscard]] static QString object(const QString& type, const QString& name, const QString& attributes,
                                        const QString& inside = {});

    [[nodiscard]] QString button(const QString& name, const QString& label, QPoint place, const QString& actions,
                                 const QString& attributes = {});
    [[nodiscard]] static QString counter(const QString& name, const QString& label, QPoint place);
    [[nodiscard]] static QString text(const QString& name, QPoint place, const QString& literal = {}, int width = 150);
    [[nodiscard]] static QString icon(const QString& name, QPoint place, const QString& attributes = {});
    [[nodiscard]] QString table(const QString& name, QRect area, QSize cells, const QString& inside = {});
    /// A panel with the button "NAME.close", hidden until it enters one of the states.
    [[nodiscard]] QString window(const QString& name, const QString& states, const QString& inside,
                                 const QString& onClose = {});

private:
    GameProject& m_project;
    QMap<QString, int> m_ids{{"options", GameProject::kOptionsId}};
    QMap<QString, QPoint> m_places;
    int m_nextImage = 1;
    QString m_panel;
    QString m_pressed;
    QString m_disabled;
};

} // namespace tessarine::test
