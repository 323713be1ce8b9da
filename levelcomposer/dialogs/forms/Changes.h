#pragma once

#include <QMap>

namespace tessarine::level {

/// Gives `present` with what the user has changed from `original` to `edited`. What others have changed in it since the
/// user saw `original` stays.
template <typename Value>
[[nodiscard]] QMap<int, Value> withChanges(QMap<int, Value> present, const QMap<int, Value>& original,
                                           const QMap<int, Value>& edited) {
    for (const int key : original.keys() + edited.keys()) {
        const auto value = edited.find(key);
        if (value == edited.end())
            present.remove(key);
        else if (!original.contains(key) || original[key] != *value)
            present[key] = *value;
    }
    return present;
}

} // namespace tessarine::level
