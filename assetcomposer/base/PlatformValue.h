#pragma once

#include "common/formats/xml/XmlElement.h"

#include <QString>

#include <type_traits>
#include <utility>

namespace tessarine::assets {

/// The child of `element` that holds a platform's overrides; made, and announced on the element, when missing.
inline XmlElement& platformElement(XmlElement& element, const QString& platformTag) {
    element.setAttribute(platformTag, 1);
    return element.ensureChild(platformTag);
}

/// An attribute that a platform may override in a child element of its own.
template <typename T>
class PlatformValue {
public:
    /// Whether the attribute is written while it has the value that a missing attribute reads as.
    enum Unset { Written, Omitted };

    PlatformValue(QString attribute, Unset unset, T whenMissing = {})
        : m_attribute(std::move(attribute)), m_unset(unset), m_whenMissing(whenMissing), m_value(whenMissing),
          m_common(whenMissing) {}

    /// The value for the chosen platform.
    [[nodiscard]] T value() const { return m_value; }
    /// Whether it differs from the value for all platforms. Panels show that in blue.
    [[nodiscard]] bool overridden() const { return m_value != m_common; }

    /// False when it had that value already.
    bool set(T value) {
        if (value == m_value)
            return false;
        m_value = value;
        m_changed = true;
        return true;
    }

    void read(const XmlElement& element, const QString& platformTag) {
        m_value = m_common = readFrom(element, m_whenMissing);
        if (const XmlElement* overrides = platformTag.isEmpty() ? nullptr : element.child(platformTag))
            m_value = readFrom(*overrides, m_common);
    }

    /// Makes the value that of all platforms.
    void writeCommon(XmlElement& element) {
        m_common = m_value;
        m_changed = false;
        if (m_unset == Omitted && m_value == m_whenMissing)
            element.removeAttribute(m_attribute);
        else
            element.setAttribute(m_attribute, QString::number(m_value));
    }

    /// Writes only a value that was changed since the last write.
    void writeOverride(XmlElement& overrides) {
        if (!std::exchange(m_changed, false))
            return;
        // What was taken back follows the common value again.
        if (overridden())
            overrides.setAttribute(m_attribute, QString::number(m_value));
        else
            overrides.removeAttribute(m_attribute);
    }

private:
    [[nodiscard]] T readFrom(const XmlElement& element, T fallback) const {
        if constexpr (std::is_floating_point_v<T>)
            return element.doubleAttribute(m_attribute, fallback);
        else
            return static_cast<T>(element.intAttribute(m_attribute, fallback));
    }

    QString m_attribute;
    Unset m_unset;
    T m_whenMissing;
    T m_value;
    T m_common;
    bool m_changed = false;
};

/// Writes the values for all platforms, or, with a platform tag, as that platform's overrides.
template <typename... Values>
void writePlatformValues(XmlElement& element, const QString& platformTag, Values&... values) {
    if (platformTag.isEmpty()) {
        (values.writeCommon(element), ...);
    } else {
        XmlElement& overrides = platformElement(element, platformTag);
        (values.writeOverride(overrides), ...);
    }
}

} // namespace tessarine::assets
