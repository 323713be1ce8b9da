#pragma once

#include "viewer/base/GData.h"
#include "viewer/core/Handle.h"
#include "viewer/core/services/IGService.h"

#include <map>

namespace tessarine::viewer {

class GObject;

/// What "memo" objects have kept is their player's alone. For another one they begin anew, as all others do at each
/// visit.
class KeptObjects : public IGService {
public:
    /// Before a visit. `isKept` is the object's own mark; it is off from then on, until the visit has begun.
    void follow(GObject& object, bool& isKept);
    /// Once the screen has started.
    void endBeginning();
    void onReload() override;

private:
    struct Owner {
        Handle<GObject> object;
        GDataPtr player;
    };

    std::map<const GObject*, Owner> m_owners;
    std::vector<std::pair<Handle<GObject>, bool*>> m_beginning;
};

} // namespace tessarine::viewer
