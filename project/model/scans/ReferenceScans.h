#pragma once

// What the items of a project refer to. A scan appends to the caller's result, so that many items can share one.
// It covers an item's two lists, its states and its special data, and by default all the descendants of an object.

#include "project/model/items/SceneObject.h"

#include <QHash>
#include <QSet>
#include <QStringList>

#include <functional>
#include <memory>

namespace tessarine::level {

class Screen;

/// Ids in the order in which they were found.
class IdList {
public:
    /// False when the id is there already.
    bool add(int id);
    void addAgain(int id);

    [[nodiscard]] bool contains(int id) const { return m_known.contains(id); }
    [[nodiscard]] bool isEmpty() const { return m_ids.isEmpty(); }
    [[nodiscard]] const QList<int>& list() const { return m_ids; }
    [[nodiscard]] auto begin() const { return m_ids.begin(); }
    [[nodiscard]] auto end() const { return m_ids.end(); }

private:
    QList<int> m_ids;
    QSet<int> m_known;
};

/// The images and sounds include those that are attached to the texts.
struct ResIds {
    IdList screens;
    IdList images;
    IdList sounds;
    IdList videos;
    IdList texts;
    IdList particles;
    IdList configs;
    /// As `getFontIds` finds them.
    IdList fonts;
};

struct ScanOptions {
    /// Leaves out the images of an object's "chr" blocks.
    bool excludeChrImages = false;
    bool withChildren = true;
    /// Lists an id once for every reference to it, which tells how often it is used.
    bool withRepeats = false;
    /// Export's usage lines of an object's own properties do not end with its id.
    bool lineWithObjectId = true;
};

/// Resource id to the smallest pack that needs it.
using PackIdMap = QMap<int, int>;

void getResIds(const PropertyOwner& item, ResIds& ids, ScanOptions options = {});
void getResIdsByPack(const PropertyOwner& item, ResIds& ids, PackIdMap& packs, ScanOptions options = {});
/// What the scenes of the screen refer to, and then the screen itself.
[[nodiscard]] ResIds resIdsOf(const Screen& screen, ScanOptions options = {});

/// The font ids as the properties hold them.
void getFontIds(const PropertyOwner& item, IdList& fontIds, ScanOptions options = {});
/// The resource ids that `fontIdMap` gives for the font ids.
void getFontIdsMapped(const PropertyOwner& item, IdList& resourceIds, const IdMap& fontIdMap, ScanOptions options = {});
void getFontIdsByPack(const PropertyOwner& item, IdList& resourceIds, const IdMap& fontIdMap, PackIdMap& packs,
                      ScanOptions options = {});

enum class UsageKind { Resource, Text, Object };
/// For every id that `wanted` accepts, a line for each property that refers to it; no line stands twice.
[[nodiscard]] QHash<int, QStringList> getUsageById(const PropertyOwner& root, UsageKind kind,
                                                   const std::function<bool(int)>& wanted, ScanOptions options = {});

/// Every object id as it is written, repeats and -1 included.
void getObjectIds(const PropertyOwner& item, QList<int>& ids, ScanOptions options = {});
/// Appends `root` and each of its descendants when it refers to the object.
void findObjectsReferencing(SceneObject& root, int objectId, QVector<SceneObject*>& found);

/// What an object and its descendants show and play, and the objects that it refers to itself.
/// It stays valid when the project changes.
struct Dependencies {
    int id = 0;
    QString name;
    QString type;
    QList<int> images;
    QList<int> sounds;
    QList<int> videos;
    QList<int> texts;
    /// An object that many paths reach at one depth has one record, or the records would grow exponentially.
    std::vector<std::shared_ptr<const Dependencies>> objects;
};

struct DependencyOptions {
    /// How many steps of object references are followed.
    int depth = 0;
    bool followObjects = true;
    bool keepResources = true;
    bool keepTexts = true;
};

/// `findObject` gives the object of an id, or null.
[[nodiscard]] Dependencies buildDependencyMap(SceneObject& object, DependencyOptions options,
                                              const std::function<SceneObject*(int)>& findObject);

} // namespace tessarine::level
