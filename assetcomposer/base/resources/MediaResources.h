#pragma once

#include "assetcomposer/base/PlatformValue.h"
#include "assetcomposer/base/resources/TFileResource.h"

namespace tessarine::assets {

/// What sounds and videos share: they may be loaded on demand, on all platforms or on some.
class TMediaResource : public TFileResource {
public:
    using TFileResource::TFileResource;

    [[nodiscard]] const PlatformValue<bool>& dynamic() const { return m_dynamic; }
    /// Writes the element and requests a save.
    void setDynamic(bool dynamic);

    [[nodiscard]] bool fileExists() const override;
    bool setName(const QString& name) override;
    void readXml(XmlElement& element) override;

protected:
    /// Writes what a platform may override: for all of them when the tag is empty.
    virtual void writeValues(const QString& platformTag);
    void saveValues();

private:
    PlatformValue<bool> m_dynamic{QStringLiteral("dyn"), PlatformValue<bool>::Omitted};
};

/// An ".ogg" or ".mp3" file.
class TSoundResource : public TMediaResource {
public:
    using TMediaResource::TMediaResource;

    [[nodiscard]] ItemType type() const override { return ItemType::Sound; }
    [[nodiscard]] QString iconName() const override;
    void readXml(XmlElement& element) override;

protected:
    void OnDelete(Files files) override;
};

/// An ".mp4", ".ogv" or ".wmv" file.
class TVideoResource : public TMediaResource {
public:
    using TMediaResource::TMediaResource;

    [[nodiscard]] const PlatformValue<double>& priority() const { return m_priority; }
    /// Writes the element and requests a save.
    void setPriority(double priority);

    [[nodiscard]] ItemType type() const override { return ItemType::Video; }
    [[nodiscard]] QString iconName() const override;
    void readXml(XmlElement& element) override;

protected:
    void writeValues(const QString& platformTag) override;
    void OnDelete(Files files) override;

private:
    PlatformValue<double> m_priority{QStringLiteral("priority"), PlatformValue<double>::Omitted};
};

} // namespace tessarine::assets
