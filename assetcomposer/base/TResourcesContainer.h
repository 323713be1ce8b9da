#pragma once

#include "assetcomposer/base/PlatformValue.h"
#include "assetcomposer/base/TResourcesDir.h"

namespace tessarine::assets {

/// A folder whose images are packed into atlases with its settings.
class TResourcesContainer : public TResourcesDir {
public:
    using TResourcesDir::TResourcesDir;

    /// Gives the container an element with the default settings.
    void createXml();
    void readXml(XmlElement& element);
    void removeXml();

    [[nodiscard]] const PlatformValue<bool>& useTexture() const { return m_useTexture; }
    [[nodiscard]] const PlatformValue<bool>& dynamic() const { return m_dynamic; }
    [[nodiscard]] const PlatformValue<int>& textureSize() const { return m_textureSize; }
    /// 0 best, 1 medium, 2 low, 3 ultra.
    [[nodiscard]] const PlatformValue<int>& quality() const { return m_quality; }
    /// 0 size, 1 speed.
    [[nodiscard]] const PlatformValue<int>& optimization() const { return m_optimization; }

    // A new value is written, and a save requested.
    void setUseTexture(bool use);
    void setDynamic(bool dynamic);
    void setTextureSize(int size);
    void setQuality(int quality);
    void setOptimization(int optimization);

    /// Hands a dynamic flag on to the images inside: as "dynCont" to its own, as "dyn" to those of its folders.
    void setContainerImagesDynCont(bool dynamic);

    [[nodiscard]] ItemType type() const override { return ItemType::Container; }
    [[nodiscard]] QString iconName() const override;
    [[nodiscard]] bool canDrag() const override { return false; }
    [[nodiscard]] bool canEdit() const override { return false; }
    [[nodiscard]] bool canDelete() const override { return false; }
    void updateXml() override;

protected:
    void OnDelete(Files files) override;

private:
    void writeXml(const QString& platformTag);
    void saveIf(bool changed);

    XmlElement* m_element = nullptr;
    PlatformValue<bool> m_useTexture{QStringLiteral("ut"), PlatformValue<bool>::Written};
    PlatformValue<bool> m_dynamic{QStringLiteral("dyn"), PlatformValue<bool>::Omitted};
    PlatformValue<int> m_textureSize{QStringLiteral("ts"), PlatformValue<int>::Written};
    PlatformValue<int> m_quality{QStringLiteral("q"), PlatformValue<int>::Written};
    PlatformValue<int> m_optimization{QStringLiteral("o"), PlatformValue<int>::Written};
};

} // namespace tessarine::assets
