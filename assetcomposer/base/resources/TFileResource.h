#pragma once

#include "assetcomposer/base/SourceFile.h"
#include "assetcomposer/base/resources/TBaseResource.h"

namespace tessarine::assets {

/// A resource that is one file, stored as it came: a sound, a video, a font or a config.
class TFileResource : public TBaseResource {
public:
    using TBaseResource::TBaseResource;

    [[nodiscard]] bool create(const SourceFile& file);
    /// Takes over another base's element, whose file has been copied here as `fileName`.
    void createFromElement(const XmlElement& element, const QString& fileName);
    /// Gives the resource's file the content of another, and the resource its name.
    /// False, after telling the user, when nothing has changed.
    virtual bool replaceFile(const SourceFile& file);

    [[nodiscard]] QString fileName() const override { return m_src; }
    void readXml(XmlElement& element) override;
    void writeXml() override;

protected:
    /// Copies a file into the resource's folder and makes it the resource's own. False after telling the user.
    [[nodiscard]] bool takeFile(const SourceFile& file);
    /// In lower case.
    [[nodiscard]] QString suffix() const;

private:
    QString m_src;
};

} // namespace tessarine::assets
