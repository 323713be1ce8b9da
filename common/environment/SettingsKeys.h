#pragma once

// The two visitors of a table of settings: a function that calls `visit(key, member)` once for every setting.

#include <QSettings>

#include <type_traits>

namespace tessarine {

/// Takes each member from the store; a key that is absent leaves its member as it is.
struct ReadSetting {
    const QSettings& store;

    template <typename T>
    void operator()(const QString& key, T& member) const {
        if (!store.contains(key))
            return;
        if constexpr (std::is_enum_v<T>)
            member = static_cast<T>(store.value(key).toInt());
        else
            member = store.value(key).value<T>();
    }
};

/// A member as a store holds it.
template <typename T>
QVariant settingValue(const T& member) {
    if constexpr (std::is_enum_v<T>)
        return static_cast<int>(member);
    else
        return member;
}

/// Puts each member into the store.
struct WriteSetting {
    QSettings& store;

    template <typename T>
    void operator()(const QString& key, const T& member) const {
        store.setValue(key, settingValue(member));
    }
};

} // namespace tessarine
