#pragma once

#include "common/environment/Programs.h"
#include "common/environment/Prompts.h"

#include <vector>

namespace tessarine::level {

/// A market or a way of distribution.
struct NamedTypeDef {
    int id = 0;
    QString nm;
};

/// A kind of display, with its nominal size.
struct LayoutTypeDef {
    int id = 0;
    QString nm;
    float w = 0;
    float h = 0;
};

/// One combination of the three kinds: what a layout is made from.
struct LayoutChoice {
    LayoutTypeDef layoutType;
    NamedTypeDef marketType;
    NamedTypeDef distributionType;

    [[nodiscard]] QString name() const {
        return QString("%1_%2_%3").arg(layoutType.nm, marketType.nm, distributionType.nm);
    }
};

/// The kinds of layout that a project can have, from "Layout.sets" in the system folder, in the order of the file.
class LayoutSets {
public:
    /// Tells the user what is wrong with the file, and keeps what was read up to there.
    [[nodiscard]] static LayoutSets load(const QString& systemFolder, Prompts& prompts,
                                         const QString& buildSuffix = getAppNameSuffix());

    /// Whether the whole file was read and held at least one entry of each kind.
    [[nodiscard]] bool isValid() const { return m_valid; }

    [[nodiscard]] const std::vector<LayoutTypeDef>& layoutTypes() const { return m_layoutTypes; }
    [[nodiscard]] const std::vector<NamedTypeDef>& marketTypes() const { return m_marketTypes; }
    [[nodiscard]] const std::vector<NamedTypeDef>& distributionTypes() const { return m_distributionTypes; }

private:
    std::vector<LayoutTypeDef> m_layoutTypes;
    std::vector<NamedTypeDef> m_marketTypes;
    std::vector<NamedTypeDef> m_distributionTypes;
    bool m_valid = false;
};

} // namespace tessarine::level
