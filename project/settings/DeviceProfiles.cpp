#include "project/settings/DeviceProfiles.h"

#include "common/environment/XmlDocuments.h"
#include "common/files/qt/QtFiles.h"

namespace tessarine::level {

namespace {

using Mode = AxisSetting::Mode;

struct SettingNames {
    const char* automatic;
    const char* fixed;
    const char* automaticText;
    const char* fixedText;
};

/// In the order of `ViewerRule::Setting`.
constexpr SettingNames kSettings[] = {
    {"autoScX", "sx", "Auto Scale X; ", "Scale X=%1; "},
    {"autoScY", "sy", "Auto Scale Y; ", "Scale Y=%1; "},
    {"autoPosX", "x", "Auto Position X; ", "x=%1; "},
    {"autoPosY", "y", "Auto Position Y; ", "y=%1 "},
};

} // namespace

std::optional<DeviceProfiles> DeviceProfiles::load(const QString& path, Prompts& prompts) {
    DeviceProfiles profiles;
    profiles.m_rest = openXmlDocument(path, prompts, IfMissing::Warn, getAppNameSuffix());
    if (!profiles.m_rest) {
        prompts.warn("Viewer.xml not found!", QString("Viewer.xml not found at %1!").arg(path));
        return std::nullopt;
    }
    for (const XmlElement* rule : profiles.m_rest->children("dev"))
        profiles.m_rules.push_back(profiles.m_rest->take(*rule));
    return profiles;
}

Status DeviceProfiles::save(const QString& path) const {
    const std::unique_ptr<XmlElement> root = m_rest->clone();
    for (std::size_t i = 0; i < m_rules.size(); ++i)
        root->insert(i, m_rules[i]->clone());
    return writeFile(path, toXml(*root, {.standaloneNo = true, .encoding = "Windows-1251"}));
}

ViewerRule DeviceProfiles::rule(int index) const {
    const XmlElement& element = *m_rules.at(index);
    const double width = element.doubleAttribute("w");
    const double height = element.doubleAttribute("h");
    const QString ratio = width > 0 && height > 0 ? QString::number(width / height) : QString();

    ViewerRule rule{element.attribute("nm"), element.attribute("aspB", ratio), element.attribute("aspE", ratio)};
    for (std::size_t i = 0; i < rule.settings.size(); ++i) {
        if (element.hasAttribute(kSettings[i].fixed))
            rule.settings[i] = {Mode::Fixed, element.attribute(kSettings[i].fixed)};
        else if (element.intAttribute(kSettings[i].automatic) != 0 || i >= ViewerRule::PositionX)
            rule.settings[i] = {Mode::Automatic};
    }
    return rule;
}

QString DeviceProfiles::describeRule(int index) const {
    const XmlElement& element = *m_rules.at(index);
    QString line = element.attribute("nm") + ": ";
    const auto mention = [&](const char* attribute, const char* pattern) {
        if (element.hasAttribute(attribute))
            line += QString(pattern).arg(element.attribute(attribute));
        return element.hasAttribute(attribute);
    };
    if (!mention("aspB", "aspB=%1: "))
        mention("w", "w=%1 ");
    if (!mention("aspE", "aspE=%1 "))
        mention("h", "h=%1: ");
    for (const SettingNames& names : kSettings) {
        if (!mention(names.fixed, names.fixedText) && element.attribute(names.automatic) == "1")
            line += names.automaticText;
    }
    return line;
}

void DeviceProfiles::addRule(const ViewerRule& rule) {
    m_rules.push_back(std::make_unique<XmlElement>("dev"));
    replaceRule(ruleCount() - 1, rule);
}

void DeviceProfiles::replaceRule(int index, const ViewerRule& rule) {
    XmlElement& element = *m_rules.at(index);
    const ViewerRule former = this->rule(index);
    if (!rule.hasRangeOf(former)) {
        // Without a range, the size of one screen stood for it.
        if (!element.hasAttribute("aspB")) {
            element.removeAttribute("w");
            element.removeAttribute("h");
        }
        element.setAttribute("aspB", rule.aspectFrom);
        element.setAttribute("aspE", rule.aspectTo);
    }
    // With "auto", the game ignores them.
    if (rule.settings != former.settings)
        element.removeAttribute("auto");
    for (std::size_t i = 0; i < rule.settings.size(); ++i) {
        element.removeAttribute(kSettings[i].automatic);
        element.removeAttribute(kSettings[i].fixed);
        if (rule.settings[i].mode == Mode::Automatic)
            element.setAttribute(kSettings[i].automatic, 1);
        else if (rule.settings[i].mode == Mode::Fixed)
            element.setAttribute(kSettings[i].fixed, rule.settings[i].value);
    }
    element.setAttribute("nm", rule.name);
    m_modified = true;
}

void DeviceProfiles::removeRule(int index) {
    m_rules.erase(m_rules.begin() + index);
    m_modified = true;
}

void DeviceProfiles::swapRules(int first, int second) {
    std::swap(m_rules.at(first), m_rules.at(second));
    m_modified = true;
}

bool DeviceProfiles::progressBar() const {
    return hasStartSettings() && m_rest->child("default")->intAttribute("progressbar", 1) != 0;
}

void DeviceProfiles::setProgressBar(bool shown) {
    if (!hasStartSettings() || shown == progressBar())
        return;
    m_rest->child("default")->setAttribute("progressbar", shown ? 1 : 0);
    m_modified = true;
}

} // namespace tessarine::level
