#pragma once

#include "assetcomposer/app/commands/CommandGroup.h"

namespace tessarine::assets {

/// The commands that put something new into the tree, or a new file into an image.
class AddCommands : public CommandGroup {
    Q_OBJECT

public:
    explicit AddCommands(const Workbench& bench);

private:
    using AddFiles = void (ResourceAdder::*)(TResourcesDir&, const QStringList&);

    /// Has an action run `command` on the current folder, and then shows that folder's new content.
    void bindToFolder(Act id, std::function<void(TResourcesDir&)> command);
    void bindFileKind(Act id, const QString& caption, const QString& filter, AddFiles add);
    /// In lower case; empty when the user cancels.
    [[nodiscard]] QString askName() const;

    void AddImages(TResourcesDir& folder, bool withParameters);
    void AddImagesFromFolder(TResourcesDir& folder);
    void AddMagicParticles(TResourcesDir& folder);
    [[nodiscard]] QString askConfigFile(const QString& filter) const;
    void OnReplaceImage();
};

} // namespace tessarine::assets
