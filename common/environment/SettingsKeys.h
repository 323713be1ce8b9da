#pragma once

// The two visitors of a table of settings: a function that calls `visit(key, member)` once for every setting.

#include <QSettings>

#include <type_traits>
#include <utility>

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
[[nodiscard]] QVariant settingValue(const T& member) {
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

/// What a program last knew of a store, by group and key.
class KnownSettings {
public:
    void note(const QSettings& store, const QString& key, const QVariant& value) {
        m_values[pathOf(store, key)] = value;
    }
    /// Notes the value too.
    [[nodiscard]] bool isNews(const QSettings& store, const QString& key, const QVariant& value) {
        return std::exchange(m_values[pathOf(store, key)], value) != value;
    }

private:
    static QString pathOf(const QSettings& store, const QString& key) { return store.group() + '/' + key; }

    QVariantMap m_values;
};

/// Notes each member as what the store holds.
struct NoteSetting {
    const QSettings& store;
    KnownSettings& known;

    template <typename T>
    void operator()(const QString& key, const T& member) const {
        known.note(store, key, settingValue(member));
    }
};

/// Puts into the store what has changed since it was noted, and what the store lacks. Of all else, another program may
/// have stored a newer value.
struct WriteChanges {
    QSettings& store;
    KnownSettings& known;

    template <typename T>
    void operator()(const QString& key, const T& member) const {
        if (const QVariant value = settingValue(member); known.isNews(store, key, value) || !store.contains(key))
            store.setValue(key, value);
    }
};

} // namespace tessarine
