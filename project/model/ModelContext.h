#pragma once

#include "common/environment/Prompts.h"
#include "project/model/ResourceLookup.h"
#include "project/model/types/ObjectTypeSets.h"

#include <QHash>
#include <QMap>
#include <QObject>
#include <QSet>

namespace tessarine::level {

class HistorySink;
class ProjectDocument;
class PropertyOwner;
class SceneObject;
struct ModelEdit;

/// Old id to new id.
using IdMap = QMap<int, int>;

/// Hands out item ids in place of the document's own counter, as a project shared by several users needs.
class IdSource {
public:
    virtual ~IdSource() = default;
    /// Negative when no id can be had; the user has then been told why.
    [[nodiscard]] virtual int createID() = 0;
};

/// How copies get their ids, and which ones they got.
struct CopyIds {
    /// Copies have the ids of what they copy, as the same item has in another layout.
    bool keepIds = false;
    /// Copies of what `copiedIdMap` names have the ids there, as the same copy has in another layout.
    bool reuseIds = false;
    IdMap copiedIdMap;
    /// Names of the objects that a copy with ids of its own goes without, since a game has only one of their type.
    /// Links to them stay as they are.
    QStringList leftOut;
};

/// All that the items of one project know of the world around them. Each collaborator that can be set is optional
/// and must outlive its use; views listen to the signals.
class ModelContext : public QObject {
    Q_OBJECT

public:
    ModelContext(ProjectDocument& document, const ObjectTypeSets& sets, Prompts& prompts);

    [[nodiscard]] ProjectDocument& document() const { return m_document; }
    [[nodiscard]] const ObjectTypeSets& sets() const { return m_sets; }
    [[nodiscard]] Prompts& prompts() const { return m_prompts; }

    /// Without one, no resource or text exists.
    void setResources(const ResourceLookup* resources) { m_resources = resources; }
    [[nodiscard]] const ResourceLookup& resources() const;

    /// While one lives, the images that items lack as they are read are gathered; its end tells of them in one message.
    class ImageReport {
    public:
        enum class Tell { All, News, Nothing };

        /// `News` leaves out what was told since the last report of all. `Nothing` is for a look at files that the user
        /// does not open.
        ImageReport(ModelContext& context, Tell tell);
        ~ImageReport();
        Q_DISABLE_COPY_MOVE(ImageReport)

    private:
        ModelContext& m_context;
        const Tell m_tell;
    };
    /// Of an image that no base has. One that the user has just chosen is told in any case.
    void reportMissingImage(int imageId, bool isChosen);

    void setIdSource(IdSource* ids) { m_ids = ids; }
    /// Negative when no id can be had.
    [[nodiscard]] int createID();
    /// The id for a copy of the item `sourceId`, noted in `ids`. Negative when no id can be had.
    [[nodiscard]] int createIDOrKeep(int sourceId, CopyIds& ids);
    /// Of a new object: no other has it, also not one that another clone of the project gives the same id.
    [[nodiscard]] quint64 birthmarkFor(int id) const { return quint64{m_run} << 32 | static_cast<quint32>(id); }
    /// Since ids may come again.
    void startRun();

    /// Every object with that id, the oldest last: each layout may have one, and so may copies and the history.
    [[nodiscard]] QList<SceneObject*> objectsWithId(int id) const { return m_objects.values(id); }

    void setHistory(HistorySink* history) { m_history = history; }
    void record(ModelEdit edit);

    /// While an edit is undone or redone, nothing is recorded and no value follows from another: each value that
    /// followed at the time has an edit of its own.
    [[nodiscard]] bool isReplaying() const { return m_replaying; }

signals:
    /// Something that the scene view shows has changed.
    void repaintNeeded();
    /// The item was marked as changed.
    void itemChanged(tessarine::level::PropertyOwner* item);
    void nameChanged(tessarine::level::PropertyOwner* item);
    /// The object's main list, added blocks, states and special data were all replaced: its type has changed.
    void contentReplaced(tessarine::level::PropertyOwner* object);
    /// A state of the object came, went or moved.
    void statesChanged(tessarine::level::PropertyOwner* object);
    /// A scene of the screen came, went or moved.
    void scenesChanged(tessarine::level::PropertyOwner* screen);

private:
    friend struct ModelEdit;
    friend class SceneObject;

    ProjectDocument& m_document;
    const ObjectTypeSets& m_sets;
    Prompts& m_prompts;
    const ResourceLookup* m_resources = nullptr;
    IdSource* m_ids = nullptr;
    HistorySink* m_history = nullptr;
    bool m_replaying = false;
    QMultiHash<int, SceneObject*> m_objects;
    QSet<int> m_toldImages;
    QList<int> m_missingImages;
    int m_imageReports = 0;
    /// A random number, never 0. It tells apart all that has ever handed out ids for a project.
    quint32 m_run = 0;
};

} // namespace tessarine::level
