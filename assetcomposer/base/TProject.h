#pragma once

#include "assetcomposer/base/Change.h"
#include "assetcomposer/base/TTreeItem.h"
#include "assetcomposer/base/XmlDocument.h"

#include <memory>

namespace tessarine::assets {

class TBaseResource;

/// Where the pivot of a new image lies. The numbers are those of the project file.
enum class PivotPlacement { SourceCenter = 0, ResultCenter = 1 };

struct ProjectOptions {
    PivotPlacement hPivot = PivotPlacement::ResultCenter;
    PivotPlacement vPivot = PivotPlacement::ResultCenter;
    /// The transparent border of new images.
    int vBorder = 0;
    /// A container's dynamic flag is handed on to its images.
    bool contDynSave = true;
    bool showFontAlert = true;
};

/// The invisible root of the resource tree: the project file, its options, its bases and the claim on its folder.
class TProject : public TTreeItem {
public:
    static constexpr char kFileName[] = "project.resproj";

    /// Makes one edit of many, so that a base is written once at the end and not after each file.
    class Batch {
    public:
        explicit Batch(TProject& project) : m_project(project) {
            if (project.m_batches++ == 0)
                ++project.m_batchNumber;
        }
        ~Batch();
        Q_DISABLE_COPY_MOVE(Batch)

    private:
        TProject& m_project;
    };

    explicit TProject(BaseContext& context);
    /// Gives up the claim on the folder. It does not save.
    ~TProject() override;

    /// Makes this a new project in `folder` and claims it. False, without a message, when the folder is not empty.
    [[nodiscard]] bool createProject(const QString& folder);
    /// False, after telling the user why, when the project is held by another editor or cannot be read.
    [[nodiscard]] bool open(const QString& folder, const QString& fileName = kFileName, bool exported = false);
    /// Removes the "locked" marker for good, so that the project can be opened anew while this object still lives.
    void releaseLock();
    /// Whether somebody else has changed the project file or a base since it was read here.
    [[nodiscard]] bool isOutdated() const;
    /// Puts the marker back after an opening that failed.
    void claimFolder();

    /// False after telling the user.
    bool saveProjectFile();
    /// Forces a save of every base, and of a project file that could not be written before. False when one failed.
    bool saveBases(bool notify = true);
    /// Ends an edit that may have touched any base. The others are left alone: somebody else may be changing them.
    void autoSaveBases(Change change = Change::Values);
    [[nodiscard]] bool isInBatch() const { return m_batches > 0; }
    /// Another number for each batch.
    [[nodiscard]] int batchNumber() const { return m_batchNumber; }

    /// Null when the name is taken (silently) or unusable (after a warning). The caller saves the project file.
    TRootBase* addBase(const QString& name);
    /// Takes the base out of the tree and the project file; its directory stays. False when that file was not written.
    bool removeBase(TRootBase& base);
    [[nodiscard]] TRootBase* firstBase() const;
    /// The one base that the game uses, and that the ids of other programs mean. The first, unless one was named.
    [[nodiscard]] TRootBase* gameBase() const;
    [[nodiscard]] const QString& gameBaseName() const { return m_gameBaseName; }
    void setGameBaseName(const QString& name) { m_gameBaseName = name; }
    [[nodiscard]] std::vector<TRootBase*> bases() const;
    /// Whether a base has the directory of that name.
    [[nodiscard]] bool hasBase(const QString& name) const;
    /// The first resource of that id in tree order, or null.
    [[nodiscard]] TBaseResource* resourceById(int id);

    /// Applies the border of every image and frame again.
    void cropOldProjectImages();

    /// Without a trailing "/".
    [[nodiscard]] const QString& folder() const { return m_folder; }
    [[nodiscard]] const QString& projectFile() const { return m_projectFile; }
    [[nodiscard]] bool isExported() const { return m_exported; }
    [[nodiscard]] ProjectOptions& options() { return m_options; }

    /// Null for none. It hears nothing of the project's destruction.
    void setObserver(TreeObserver* observer) { m_observer = observer; }

    [[nodiscard]] ItemType type() const override { return ItemType::Project; }
    [[nodiscard]] QString iconName() const override { return {}; }
    [[nodiscard]] QString path() const override { return {}; }

private:
    friend class TTreeItem;

    void readOptions();
    TRootBase* openBase(const QString& name);

    BaseContext& m_context;
    TreeObserver* m_observer = nullptr;
    ProjectOptions m_options;
    XmlDocument m_document;
    QString m_folder;
    QString m_projectFile;
    QString m_gameBaseName;
    int m_batches = 0;
    int m_batchNumber = 0;
    bool m_exported = false;
    bool m_holdsLock = false;
    bool m_owesProjectFile = false;
};

} // namespace tessarine::assets
