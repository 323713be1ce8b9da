#pragma once

#include "levelcomposer/properties/PanelContext.h"
#include "levelcomposer/properties/browser/PropertyRow.h"

#include <QIcon>
#include <QPointer>

namespace tessarine::level {

/// How the rows of a property type are edited; nothing for a type that has no editor.
[[nodiscard]] std::optional<RowKind> rowKindOf(PropertyTypeCode code);

/// Knows what stored values stand for in the open project: how to show one, and which others a row could take.
class PropertyValues {
public:
    struct Shown {
        QString text;
        QIcon icon;
        /// The value names something that the project lacks.
        bool missing = false;
    };

    explicit PropertyValues(const PanelContext& context);

    /// The object whose properties or states are edited: the one that a name of a state or parameter is meant for
    /// when no other is named. Also forgets the objects that were looked up so far.
    void setSubject(PropertyOwner* object);
    /// The screen whose objects, with those of the global screens, are offered; null means the current screen. For a
    /// global one, which works with whatever screen is shown, those of all other screens follow.
    void setContextObject(Screen* screen) { m_screen = screen; }
    /// Offers the objects of every screen of the layout in any case.
    void reachAllScreens() { m_allScreens = true; }
    /// That screen, and then all if the objects of all are offered.
    [[nodiscard]] QList<Screen*> screens() const;
    /// The entries that stand before the objects; at first only "no".
    void setSpecialIdNames(const QList<PropertyChoice>& names) { m_specialIds = names; }

    /// For a list, `value` is one of its entries.
    [[nodiscard]] Shown show(const PropertyDef& def, const QString& value) const;
    [[nodiscard]] QList<PropertyChoice> choices(const PropertyRow& row) const;
    /// Whether a row names a state that the script of its object lacks.
    [[nodiscard]] bool namesLostState(const PropertyRow& row) const;
    /// The names of the states that the subject's script defines.
    [[nodiscard]] QStringList stateNames() const;

private:
    [[nodiscard]] Screen* screen() const;
    /// Those of the screen itself and of the global ones.
    [[nodiscard]] QVector<SceneObject*> nearObjects() const;
    [[nodiscard]] QVector<SceneObject*> reachableObjects() const;
    [[nodiscard]] const PropertyOwner* findObject(int id) const;
    [[nodiscard]] const PropertyOwner* targetOf(const QString& objectId) const;
    [[nodiscard]] Shown showReference(const PropertyDef& def, const QString& value) const;
    [[nodiscard]] QList<PropertyChoice> referenceChoices(const PropertyDef& def) const;
    [[nodiscard]] QList<PropertyChoice> screenChoices(const PropertyDef& def) const;
    [[nodiscard]] QList<PropertyChoice> objectChoices() const;
    /// The states of the object that an object-id value refers to, those of its script first; of the subject when it
    /// names none.
    [[nodiscard]] QList<PropertyChoice> stateChoices(const QString& objectId) const;
    /// The parameters of that object, each with its caption.
    [[nodiscard]] QList<PropertyChoice> parameterChoices(const QString& objectId) const;
    [[nodiscard]] QStringList nodeNames() const;

    PanelContext m_context;
    QPointer<PropertyOwner> m_subject;
    QPointer<Screen> m_screen;
    bool m_allScreens = false;
    QList<PropertyChoice> m_specialIds;
    mutable QHash<int, QPointer<SceneObject>> m_foundObjects;
};

} // namespace tessarine::level
