#pragma once

#include "assetcomposer/base/TResourcesDir.h"
#include "common/environment/Progress.h"

#include <QSet>
#include <QStringList>

#include <functional>
#include <optional>

namespace tessarine::assets {

/// "jpeg", "jpg" and "png".
[[nodiscard]] const QStringList& imageSuffixes();

/// Brings the files that the user chose into a folder: screens their names, refuses those inside the project and
/// settles clashes by asking. The window runs the file dialogs and follows up with the selection.
class ResourceAdder {
public:
    /// `lastDir`, where file dialogs start, follows the files that are taken.
    ResourceAdder(BaseContext& context, Progress& progress, QString& lastDir)
        : m_context(context), m_progress(progress), m_lastDir(lastDir) {}

    /// Tells the user that a folder must be chosen first.
    void showNoFolderNotice(bool forAnimation = false);

    /// Gives the last image that was added, or null. `askParameters` runs once a file has passed the screening.
    TImageResource* addImages(TResourcesDir& folder, const QStringList& files,
                              const std::function<ImageParameters()>& askParameters = {});
    /// The directory becomes a new folder with the images and directories below it.
    void addImagesFromFolder(TResourcesDir& folder, const QString& directory);
    /// It is named after the directory of the first file.
    TAnimationResource* addAnimation(TResourcesDir& folder, const QStringList& files);
    void addSounds(TResourcesDir& folder, const QStringList& files);
    void addVideos(TResourcesDir& folder, const QStringList& files);
    void addFonts(TResourcesDir& folder, const QStringList& files);
    void add3DModels(TResourcesDir& folder, const QStringList& files);
    /// `texture` may be empty.
    TMPResource* addMagicParticles(TResourcesDir& folder, const QString& config, const QString& texture);
    TConfigResource* addConfig(TResourcesDir& folder, const QString& file);
    /// Adds a tile map's JSON file and the pictures of its tile sets, whose ids it writes into the copy.
    TConfigResource* importTilesConfig(TResourcesDir& folder, const QString& file);

    bool replaceImage(TImageResource& image, const QString& path);
    void addAnimationFrames(TAnimationResource& animation, const QStringList& files);
    /// Warns unless `files` is one file.
    bool replaceAnimationFrame(TAnimationResource& animation, int frameIndex, const QStringList& files);

private:
    enum class Verdict { Add, Skip, Stop };

    /// Once the user has refused a name for its letters, `refusesLetters` answers for the others that have such.
    [[nodiscard]] bool checkFileName(const QString& path, bool& refusesLetters);
    [[nodiscard]] bool checkFileName(const QString& path) {
        bool refusesLetters = false;
        return checkFileName(path, refusesLetters);
    }
    [[nodiscard]] QList<SourceFile> screen(const QStringList& files);
    [[nodiscard]] bool liesOutsideProject(const TTreeItem& item, const QString& path);
    /// Calls `add` for each file outside the project, until it says stop or the user cancels.
    void addEach(TResourcesDir& folder, const QList<SourceFile>& files,
                 const std::function<Verdict(const SourceFile&)>& add);
    /// Asks about each file that the new image would replace, whatever its format. `replacesAll` as for `askToReplace`,
    /// `crop` as in `ImageParameters`. The image that is replaced keeps its pivot and border.
    [[nodiscard]] Verdict settleImageClash(TResourcesDir& folder, SourceFile& file, bool* replacesAll,
                                           std::optional<bool> crop = {});
    /// Names those of the files, now in the folder, that no game could play or write with.
    void warnOfUnusable(const TResourcesDir& folder, const QList<SourceFile>& files);
    void addMedia(TResourcesDir& folder, const QStringList& files, ItemType type);
    void noteImagesOfSameName(TResourcesDir& folder, const SourceFile& file, const QString& notice);
    [[nodiscard]] std::optional<QString> animationName(TResourcesDir& folder, const QString& wanted);
    /// False once the user has cancelled.
    [[nodiscard]] bool importFolderRecursively(const QString& path, TResourcesDir& parent, QStringList& visiting,
                                               QStringList& leftOut);
    /// Unless its name says otherwise, the file becomes an image.
    [[nodiscard]] Verdict importFile(const QString& path, TResourcesDir& folder);
    /// The images that the picture of a tile set is to replace. May ask.
    [[nodiscard]] std::vector<TImageResource*>
    imagesOfTileset(TRootBase& base, const QString& path, const QString& sourceLink, const QStringList& earlierIds);
    /// The id of the image, or -1. `earlierIds` are those that the map had before.
    [[nodiscard]] int addTilesetImage(TResourcesDir& folder, const QString& path, const QString& sourceLink,
                                      const QStringList& earlierIds);

    BaseContext& m_context;
    Progress& m_progress;
    QString& m_lastDir;
    /// What the user has agreed to, so that a folder with such a name is not asked about for each of its files.
    QSet<QString> m_agreedStarts;
    // In a folder's import.
    bool m_refusesLetters = false;
    bool m_replacesAll = false;
};

} // namespace tessarine::assets
