#pragma once

#include "common/environment/Prompts.h"
#include "common/files/Result.h"
#include "common/formats/xml/XmlElement.h"

#include <array>
#include <optional>

namespace tessarine::level {

/// How the picture is scaled, or placed, along one axis.
struct AxisSetting {
    enum class Mode { Automatic, Fixed, None };

    Mode mode = Mode::None;
    /// For `Mode::Fixed`, as typed.
    QString value = "1";

    bool operator==(const AxisSetting&) const = default;
};

/// One rule of "viewer.xml": how a game is fitted to screens in a range of aspect ratios.
struct ViewerRule {
    enum Setting { ScaleX, ScaleY, PositionX, PositionY, SettingCount };

    QString name;
    /// Empty when the rule has none. A rule for one screen size gives that size's ratio as both.
    QString aspectFrom;
    QString aspectTo;
    /// Only a scale can be `Mode::None`.
    std::array<AxisSetting, SettingCount> settings;

    [[nodiscard]] bool hasRangeOf(const ViewerRule& other) const {
        return aspectFrom == other.aspectFrom && aspectTo == other.aspectTo;
    }
};

/// A project's "viewer.xml". Whatever is not edited is written back as it was read.
class DeviceProfiles {
public:
    /// Nothing, after a warning, when the file cannot be read.
    [[nodiscard]] static std::optional<DeviceProfiles> load(const QString& path, Prompts& prompts);
    Status save(const QString& path) const;
    [[nodiscard]] bool isModified() const { return m_modified; }

    [[nodiscard]] int ruleCount() const { return static_cast<int>(m_rules.size()); }
    [[nodiscard]] ViewerRule rule(int index) const;
    /// The rule as one line of a list.
    [[nodiscard]] QString describeRule(int index) const;
    void addRule(const ViewerRule& rule);
    /// Keeps what `ViewerRule` does not have.
    void replaceRule(int index, const ViewerRule& rule);
    void removeRule(int index);
    void swapRules(int first, int second);

    /// Whether progress is shown between screens. A file without start settings has no place for it.
    [[nodiscard]] bool hasStartSettings() const { return m_rest->child("default") != nullptr; }
    [[nodiscard]] bool progressBar() const;
    void setProgressBar(bool shown);

private:
    DeviceProfiles() = default;

    std::vector<std::unique_ptr<XmlElement>> m_rules;
    /// The root element without the rules.
    std::unique_ptr<XmlElement> m_rest;
    bool m_modified = false;
};

} // namespace tessarine::level
