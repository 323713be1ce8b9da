#pragma once

#include "tests/support/qt/QtTesting.h"

#include "assetcomposer/base/TProject.h"
#include "assetcomposer/base/TResourcesContainer.h"
#include "assetcomposer/base/TRootBase.h"
#include "assetcomposer/base/commands/ResourceAdder.h"
#include "assetcomposer/base/resources/MediaResources.h"
#include "assetcomposer/base/resources/T3DModelResource.h"
#include "assetcomposer/base/resources/TAnimationResource.h"
#include "assetcomposer/base/resources/TConfigResource.h"
#include "assetcomposer/base/resources/TFontResource.h"
#include "assetcomposer/base/resources/TImageResource.h"
#include "assetcomposer/base/resources/TMPResource.h"
#include "tests/support/qt/Fakes.h"

#include <QRect>

namespace tessarine::test {

/// A new resource project with the base "main", and beside it a folder "art" for the files to be added.
class AssetProject {
public:
    AssetProject();

    /// Saves, closes and opens the project, under a platform when one is named.
    void reopen(const QString& platformTag = {});
    /// Opens what a killed program has left.
    void restart();
    [[nodiscard]] assets::TRootBase& base() const { return *project->firstBase(); }
    /// The first item of that name and class, or null.
    template <typename Item>
    [[nodiscard]] Item* find(const QString& name) const {
        const std::vector<Item*> items = project->all<Item>();
        const auto found = std::ranges::find(items, name, &Item::name);
        return found != items.end() ? *found : nullptr;
    }

    // These write below "art" and give the path.
    /// Red where it is `opaque`, or all over.
    QString picture(const QString& name, QSize size = {4, 4}, QRect opaque = {}) const;
    QString artFile(const QString& name, const QByteArray& bytes = "bytes") const;
    /// An ".obj" file with its material and the texture "skin.png"; one triangle unless `geometry` says otherwise.
    QString objModel(const QString& name, const QByteArray& geometry = {}, QSize textureSize = {8, 4}) const;

    /// The files of the base's directory but for its document and that one's backup.
    [[nodiscard]] QStringList baseFiles() const;
    /// The base file as it lies on disk.
    [[nodiscard]] std::unique_ptr<XmlElement> storedBase() const;
    /// The rows that a query of viewer.db gives, each with blanks between its columns.
    [[nodiscard]] QStringList rows(const char* query) const;

    QtTemporaryFolder folder;
    RecordingPrompts prompts;
    ManualClock clock;
    RecordingProgress progress;
    assets::BaseContext context{prompts, clock};
    QString lastDir;
    assets::ResourceAdder adder{context, progress, lastDir};
    std::unique_ptr<assets::TProject> project;
};

/// "a=1 b=-" for the names "a b" on an element that has only the first.
[[nodiscard]] QString attributesOf(const XmlElement& element, const QString& names);

} // namespace tessarine::test
