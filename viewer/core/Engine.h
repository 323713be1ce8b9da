#pragma once

#include "viewer/base/GameClock.h"
#include "viewer/base/Random.h"
#include "viewer/core/GFactory.h"
#include "viewer/core/Host.h"
#include "viewer/core/ObjectTable.h"
#include "viewer/core/StateChangeGuard.h"
#include "viewer/core/services/IGService.h"
#include "viewer/core/services/ObjectInterfaces.h"
#include "viewer/media/services/IGHTTP.h"

#include <functional>

namespace tessarine::viewer {

class GameConfig;
class GControls;
class GOptions;
class GRes;
class GResTxt;
class ICloud;
class IFacebook;
class IGameCenter;
class IGFontManager;
class IGRating;
class IGResImg;
class INotification;
class ISoundManager;

/// Which screen is shown and which is asked for. The player acts on the requests.
struct Navigation {
    std::vector<int> screenIds;
    std::vector<std::string> screenNames;
    int currentScreenId = kNoId;
    /// Until the current one has been loaded, this is still the one before.
    int shownScreenId = kNoId;
    int previousScreenId = kNoId;
    /// The screens before the previous one, to which "back" leads after it. Each stands here once.
    std::vector<int> way;
    int nextScreenId = kNoId;
    /// That was asked for as "back".
    bool goesBack = false;
    /// Milliseconds that the change still waits.
    int delay = 0;
    /// Counts the visits of screens, each from where it is prepared until it has started.
    int visit = 0;
    /// The layout is to be built anew; the options are not saved meanwhile.
    bool needReload = false;
    /// The time until the next update was spent loading or away, and must not reach the game.
    bool shortenNextFrame = false;

    [[nodiscard]] bool isInView(int screenId) const { return screenId == currentScreenId || screenId == shownScreenId; }
    /// Does what must lead to no other screen, since the player does not see who does it.
    template <typename Action>
    void stay(Action&& action) {
        const auto asked = std::tuple(nextScreenId, goesBack, delay);
        action();
        std::tie(nextScreenId, goesBack, delay) = asked;
    }
};

/// What `OnceTold` says of all that is being done.
struct Telling {
    /// It happens only once.
    bool isOnce = false;
    /// That was before, and the player is to find it so.
    bool isAgain = false;
    /// The press or click that has led to it, or 0.
    int click = 0;
    /// The bar of the level whose round has led to it, or kNoId. Each visit there begins another round.
    int round = kNoId;

    template <typename Action>
    void during(const Telling& telling, Action&& action) {
        const Telling former = std::exchange(*this, telling);
        action();
        *this = former;
    }
};

/// The game's own mouse cursor.
struct Cursor {
    enum class Mode { Invariant, Variable, Disabled };

    explicit Cursor(IGResImg& images) : clip(images) {}

    GClip clip;
    /// The image that is asked for, and the one for when none is.
    int index = kNoId;
    int defaultIndex = kNoId;
    Mode mode = Mode::Variable;
    bool updateRequested = false;
};

/// The objects of which a layout has one at most.
struct Singletons {
    Handle<GOptions> options;
    Handle<GControls> controls;
    Handle<IStore> store;
    Handle<IGameCenter> gameCenter;
    Handle<INotification> notification;
    Handle<ICloud> cloud;
    Handle<IFacebook> facebook;
    Handle<GObject> gameData;
    Handle<GObject> errorManager;
    /// The edit field that is open.
    Handle<GObject> edit;
};

/// Everything that the objects of one running game share. Nothing of the engine but its log is global.
class Engine {
public:
    /// Registers the core's own scene classes.
    Engine(Host& host, GameClock& clock, const GameConfig& config, GRes& resources, IGResImg& images,
           IGFontManager& fonts);
    ~Engine();
    Engine(const Engine&) = delete;
    Engine& operator=(const Engine&) = delete;

    /// A new object without a parent or a place in the id table. It lives until it or an ancestor is destroyed.
    template <typename T, typename... Arguments>
    T& create(GDataPtr params = nullptr, Arguments&&... arguments) {
        auto object = std::make_unique<T>(*this, std::move(params), std::forward<Arguments>(arguments)...);
        T& created = *object;
        created.carriesChildren = !std::is_same_v<decltype(&T::draw), decltype(&GObject::draw)>;
        objects.adopt(std::move(object));
        return created;
    }
    /// The object of an id when it is a `T`; for a group, its first member that is.
    template <typename T = GObject>
    [[nodiscard]] T* getObject(int id) const {
        return dynamic_cast<T*>(getObject(id, [](GObject& object) { return object.as<T>() != nullptr; }));
    }
    [[nodiscard]] GObject* getObject(int id, bool (*accepts)(GObject&)) const;
    /// Initialised on first use; null in a layout without one.
    [[nodiscard]] GOptions* options() const;

    [[nodiscard]] GObject* hovered() const { return m_hovered; }
    void setHovered(GObject* object);

    /// Gives the channel, or -1. An id of -1 plays nothing.
    int playSound(int id, bool loop = false) const;
    [[nodiscard]] bool isSoundPlaying(int channel) const;
    void stopSoundChannel(int channel, int fadeMs) const;
    /// Empty without texts.
    [[nodiscard]] std::string getText(int row, int part = 0) const;
    void logEvent(const std::string& name, const IAnalytics::Parameters& parameters = {},
                  EventTargets targets = EventTargets::Both) const;

    Host& host;
    GameClock& clock;
    const GameConfig& config;
    GRes& resources;
    IGResImg& images;
    IGFontManager& fonts;
    /// Each of these may be null.
    ISoundManager* sound = nullptr;
    GResTxt* texts = nullptr;
    IGRating* rating = nullptr;
    std::function<std::unique_ptr<IGHTTP>()> createHttp = [] { return std::make_unique<OSHTTP>(); };

    Random random;
    GFactory factory;
    ServiceRegistry services;
    ObjectTable objects;
    Singletons singletons;
    Navigation navigation;
    Telling telling;
    Cursor cursor;
    StateChangeGuard stateChanges;
    Press press;

    /// The project's folder: empty, or ending with "/".
    std::string rootDir;
    GVec2f windowSize;
    /// Window pixels for one of the layout.
    GVec2f layoutScale{1, 1};
    /// In seconds since 1970: the start, and the last return from a pause.
    std::int64_t programStartTime;
    std::int64_t activeSinceTime;
    bool debugMode = false;
    /// Outlines every image.
    bool showFrames = false;
    bool fullScreenRequest = false;
    bool wheelEnabled = true;

private:
    Handle<GObject> m_hovered;
};

template <typename T>
bool GFactory::Register(std::string_view tag) {
    return add(tag, T::kClass,
               [](Engine& engine, GDataPtr params) -> GObject& { return engine.create<T>(std::move(params)); });
}

} // namespace tessarine::viewer
