#pragma once

#include "project/model/ValueCodec.h"
#include "project/model/items/Screen.h"

#include <QHash>
#include <QSet>

#include <utility>

namespace tessarine::level {

/// What a file has changed in one layout's copy of a screen or scene, by the ids of the shared objects or the scenes.
struct CopyNews {
    QSet<int> added;
    QSet<int> removed;
    QSet<int> changed;

    bool operator==(const CopyNews&) const = default;
};

/// The shared objects of a scene, or the scenes of a screen, with their places there.
class CopyParts {
public:
    /// Of a copy that has not been there.
    CopyParts() = default;
    explicit CopyParts(const Scene& scene) { addBelow(scene); }
    explicit CopyParts(const Screen& screen);

    /// Adds what this has that `former` had not, and the other way round.
    void addNews(const CopyParts& former, CopyNews& news) const;
    /// Whether what is news in another copy is not so here.
    [[nodiscard]] bool differsIn(const CopyNews& news, const CopyParts& other) const;

private:
    struct Part {
        const SceneObject* object = nullptr;
        int parentId = kNoId;
        int previousId = kNoId;
    };

    void addBelow(const SceneObject& parent);
    [[nodiscard]] bool hasSame(int id, const CopyParts& other) const;

    QHash<int, Part> m_parts;
};

} // namespace tessarine::level
