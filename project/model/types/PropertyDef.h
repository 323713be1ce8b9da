#pragma once

#include "project/model/types/PropertyTypeCode.h"

#include <QHash>
#include <QString>

#include <array>
#include <vector>

namespace tessarine::level {

struct PropertyDef;

/// Definitions in catalogue order, with an index by id.
class PropertyDefList {
public:
    void append(PropertyDef def);

    [[nodiscard]] const PropertyDef* begin() const;
    [[nodiscard]] const PropertyDef* end() const;
    [[nodiscard]] int size() const;
    [[nodiscard]] bool isEmpty() const { return size() == 0; }

    /// The first definition of that id in the list itself, a group too; or null.
    [[nodiscard]] const PropertyDef* findDirect(const QString& id) const;
    /// The first property of that id in the list or in its groups, two deep; or null.
    [[nodiscard]] const PropertyDef* find(const QString& id) const;
    /// The same for ids that come in about the order of the definitions, as those of an item do: `position`, at first
    /// 0, follows them and spares most of the search.
    const PropertyDef* findNext(const QString& id, int& position) const;

private:
    struct Place {
        QString id;
        /// The positions that lead to the definition through its groups; -1 ends them.
        std::array<int, 3> route;
    };

    void index(const PropertyDef& def, Place place, std::size_t depth);

    std::vector<PropertyDef> m_defs;
    /// Of every definition that `find` can give, in order.
    std::vector<Place> m_places;
    QHash<QString, int> m_placeOfId;
};

/// The axis by which a value is scaled when a project is written scaled.
enum class ScaleAxis { None = 0, X = 1, Y = 2 };

/// As a `start` in special data: a random number, so that no deleted block had it, and no other clone gives it.
inline const QString kNewNumber = QStringLiteral("new");

/// A "property" element of the catalogue. A field has the name of its attribute unless its comment gives another.
struct PropertyDef {
    PropertyTypeCode code = PropertyTypeCode::None; ///< `type`
    QString id;                                     ///< "_G_" and a running number for a group
    QString name;                                   ///< The caption.
    QString value;                                  ///< The default.
    QString start;                                  ///< What a new block begins with, when that is something else.
    QString min;
    QString max;
    QString cTrue;  ///< `c_true`: the value of a ticked checkbox.
    QString cFalse; ///< `c_false`
    QString hint;
    QString label; ///< The caption of the button that adds a block.
    /// Of an image: 0 the main one, -2 an underlay, 1 and above an overlay, else not drawn.
    int mode = 0;
    ScaleAxis scType = ScaleAxis::None; ///< `sc_type`
    bool selection = false;             ///< "m": offered when several objects are edited together.
    bool dis = false;                   ///< Left out of a new block. True unless the attribute is "0".
    QString regexp;                     ///< Validates a text; the "name=value,..." options of an enum.
    QString rel;
    bool encrypt = false;
    QString colname;
    int accuracy = 0;
    bool single = false;
    PropertyDefList children;

    [[nodiscard]] bool isDefined() const { return code != PropertyTypeCode::Undefined; }
    /// Whether it is a link to an object that its own need not be shown with.
    [[nodiscard]] bool leadsToAnyScreen() const { return code == PropertyTypeCode::ObjId && !rel.isEmpty(); }
};

/// The answer of every query that finds no definition.
[[nodiscard]] const PropertyDef& undefinedDef();

} // namespace tessarine::level
