#pragma once

#include <QList>
#include <QString>

namespace tessarine::level {

/// A state that the Viewer gives every object of a type, and what setting it does.
struct BuiltInState {
    QString name;
    QString hint;
};

/// Those of a catalogue tag, from the Viewer's own list, which ships beside the catalogue.
[[nodiscard]] QList<BuiltInState> builtInStates(const QString& type);
/// Whether what lies in an object of the type moves, turns and grows with it. Else it lies as if beside it.
[[nodiscard]] bool carriesChildren(const QString& type);

} // namespace tessarine::level
