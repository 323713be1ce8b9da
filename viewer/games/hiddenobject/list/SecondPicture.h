#pragma once

#include "viewer/core/scene/GStage.h"

namespace tessarine::viewer {
class GHiddenObject;
}

namespace tessarine::viewer::hidden {

/// The copy of the scene that a difference game shows beside it, with its objects paired to the originals.
class SecondPicture {
public:
    /// Copies a stage, and gives the number of the list's objects that are to be found in the copy.
    int create(GStage& scene, const GObject& list);
    /// Gives the scene its whole size back.
    void remove();
    /// Makes a difference of an object that comes into play later. Gives its counterpart in the copy, if any.
    GHiddenObject* bringIn(GHiddenObject& original);
    /// The same object in the other picture, or null.
    [[nodiscard]] GHiddenObject* counterpartOf(const GHiddenObject& object) const;

    /// Whether an object is part of such a copy.
    [[nodiscard]] static bool holds(GObject& object);

private:
    Handle<GStage> m_scene;
    Handle<GStage> m_copy;
};

} // namespace tessarine::viewer::hidden
