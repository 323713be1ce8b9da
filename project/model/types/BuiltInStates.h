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

} // namespace tessarine::level
