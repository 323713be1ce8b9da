/*
 * Holds the game's options and its players' values, and runs commands on them that are entered as
 * states. The object begins as a copy of its parameters; onLoaded then loads the saved values or
 * shares those of an older object, and readParams derives language, volumes and version from the
 * result. Scripts read and write the values through getParam and setParam. A change asks for a
 * save soon, save first lets the objects in play add their values, and load turns to the backup
 * when the main file is missing or broken.
 */
#include "viewer/core/options/GOptions.h"

#include "viewer/base/FileExists.h"
#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/core/options/Installation.h"
#include "viewer/core/options/SaveObstacle.h"
#include "viewer/core/options/SaveSoon.h"
#include "viewer/core/options/UnsavedOptions.h"
#include "viewer/core/scene/Actions.h"
#include "viewer/core/scene/GScreen.h"
#include "viewer/core/scene/SavedCopy.h"
#include "viewer/core/services/OnlineInterfaces.h"
#include "viewer/media/GameConfig.h"
#include "viewer/media/fonts/IGFontManager.h"
#include "viewer/media/resources/GRes.h"
#include "viewer/media/resources/GResTxt.h"
#include "viewer/media/sound/ISoundManager.h"

#include "common/files/Paths.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

constexpr int kDefaultBackupSeconds = 180;
constexpr int kDefaultFps = 60;
constexpr std::size_t kLongestGeneratedName = 31;
constexpr std::size_t kLongestPurchaseHistory = 2040;

/// Both a group of values and a single one, which is an attribute of its group.
void deletePlayerValue(OptionsStore& options, const std::string& key) {
    // For "shop.coins" the value itself is removed first, then the attribute "coins" of the group
    // "shop". A key without a dot is looked for in the player's own group.
    options.removePlayerValue(key);
    const auto dot = key.rfind('.');
    const bool isInGroup = dot != key.npos;
    if (GData* group = isInGroup ? options.findPlayerValue(key.substr(0, dot)) : &options.getPlayerGroup())
        group->removeAttr(isInGroup ? key.substr(dot + 1) : key);
}

} // namespace

// The argument has already been moved into the base when m_defaults is set, so the copy is made
// from this->params(). The values get a second copy, which leaves m_defaults as it is for a later
// reset.
GOptions::GOptions(Engine& engine, GDataPtr params)
    : GObject(engine, std::move(params)), m_defaults(this->params().copy()) {
    getData() = std::move(*m_defaults->copy());
}

StateNames GOptions::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Init, "init", "Reads the options anew"},
        {State::None, "none"},
        {State::Add, "add",
         "Adds a player with the name in the edit field, or goes on as the one who has it. The first one goes on "
         "with what was played without a name"},
        {State::Update, "update", "Lists the players in the table"},
        {State::Change, "change", "Makes the player chosen in the table the current one"},
        {State::Delete, "delete", "Deletes the player chosen in the table, unless he is the only one"},
        {State::Generate, "generate", "Writes a free player name into the edit field"},
        {State::Save, "save", "Saves the options"},
        {State::Edit, "edit", "Chooses the player named in the edit field, or renames the current one"},
        {State::Reset, "reset",
         "Deletes all players and what they have won, and puts every option back to its default"},
        {State::ClearPlayer, "clear_player",
         "Deletes the current player's values, if there is a \"Name field\", even a hidden one"},
        {State::DeleteNode, "delete_node", "Deletes the player's value that \"param\" names"},
        {State::ReadCursor, "readCursor", "Uses the cursor that the options name"},
        {State::UpdateCursor, "updateCursor", "Shows a changed cursor at once"},
        {State::InvariantCursor, "invariantCursor", "Keeps one cursor over all objects"},
        {State::VariableCursor, "variableCursor", "Lets objects change the cursor"},
        {State::DisableCursor, "disableCursor", "Keeps one cursor, and no object notices the pointer over it"},
        {State::CheckServer, "check_server", "Asks the server for changed options"},
        {State::SendOptions, "send_options", "Saves the options and sends them to the server"},
        {State::SendExtCommand, "sendExtCommand"},
        {State::UpdatePackStats, "updatePackStats", "Notes which resource packs are there"},
        {State::UpdateVolumes, "updateVolumes", "Applies the options \"sound\", \"music\" and \"voice\" as volumes"},
    };
    static_assert(inOrder(kStates));
    return kStates;
}

void GOptions::onLoaded() {
    // Two designers may each have added one, and what is set on either must stay.
    if (const GOptions* other = engine().singletons.options)
        shareValues(*other);
    else
        load();
    // After loading, so that the present device's values replace the saved ones.
    storeDeviceValues();
    // Set before the services and the notification run, so that they find this object. An older
    // object thereby stops counting time in updateInstallTime.
    engine().singletons.options = this;
    engine().services.registerService<SavedCopies>(engine());
    engine().services.optionsCreateAll();
    if (INotification* notification = engine().singletons.notification)
        notification->onOptionsCreate();
    if (getInt("fl1stspl") == 0) {
        setInt("fl1stspl", 1);
        engine().logEvent("1st_run_splashscreen_fix");
    }
}

void GOptions::storeDeviceValues() {
    setInt("resw", truncateToInt(engine().windowSize.x));
    setInt("resh", truncateToInt(engine().windowSize.y));
    setStr("deviceID", OptionsServer::deviceId());
    setStr("deviceOS", engine().host.deviceOs());
    std::string model = engine().host.deviceModel();
    std::erase_if(model, [](char c) { return std::string_view("\"'<>/&").find(c) != std::string_view::npos; });
    setStr("deviceModel", model);
    if (const std::string title = engine().config.getIcfValue("Game", "AppTitle"); !title.empty())
        setStr("appTitle", title);
    // With 1000 saved as the current session and a start at 2000, 1000 becomes the previous
    // session and 2000 the current one, so the old value has to be read before it is replaced.
    // Without a saved session both become the start time.
    const std::int64_t started = engine().programStartTime;
    // A reload begins no new session.
    if (const std::int64_t last = getInt64("time_curr_session_start", started);
        last != started || !getData().has("time_prev_session_start"))
        setInt64("time_prev_session_start", last);
    setInt64("time_curr_session_start", started);
}

void GOptions::readParams() {
    engine().fullScreenRequest = getInt("fullScreen") == 1;
    // Fills only an unset default, so a repeated init leaves alone a cursor that was set since.
    // The readCursor state replaces it in any case.
    if (engine().cursor.defaultIndex == kNoId)
        engine().cursor.defaultIndex = getParamInt("curs", kNoId);
    applyLanguage();
    updateInstallTime();
    updateVolumes();
    setInt("num_players", countPlayers());
    storeConfiguredValues();
    // A later init leaves these out, or an entry that overwrites would undo what the game has set
    // since.
    if (initCount() == 1)
        applyConfiguredParameters();
    (void)save(this, CloudSave::No, "init");
}

void GOptions::applyLanguage() {
    // A "lang" option wins over the device's language. The choice is noted under "rlang", so that
    // "lang" stays absent until something sets it, which getParam relies on to tell the two cases
    // apart.
    m_language = getData().has("lang") ? getStr("lang") : engine().host.deviceLanguage();
    setStr("rlang", m_language);
    // What is no language counts as none, also after another one.
    if (engine().texts && engine().texts->setLanguage(m_language, true) < 0)
        engine().texts->setLanguage(engine().host.deviceLanguage(), true);
    engine().fonts.setLanguage(m_language);
}

void GOptions::storeConfiguredValues() {
    const GameConfig& config = engine().config;
    constexpr std::array kParts{"VersionMain", "VersionGraphic", "VersionLogic"};
    // All three parts or none: 1, 4 and 27 give "1.4.27", and when one is missing the values
    // already there stay.
    if (std::ranges::none_of(kParts, [&](const char* key) { return config.getIcfValue("Game", key).empty(); })) {
        std::string version;
        for (const char* key : kParts) {
            setStr(key, config.getIcfValue("Game", key));
            version += (version.empty() ? "" : ".") + getStr(key);
        }
        setStr("Version", version);
    }
    const std::string market = config.getIcfValue("Game", "Market");
    setStr("market", market.empty() ? "ios" : market);
}

void GOptions::applyConfiguredParameters() {
    const GameConfig& config = engine().config;
    // Lives outside the loop because an entry without a flag takes over that of the entry before:
    // param2_overwrite = 0 holds for param3 as well. A flag other than 1 sets a value only where
    // the path has none.
    int overwrite = 1;
    for (int n = 1;; ++n) {
        overwrite = config.getIcfInt("Parameters", formatText("param%d_overwrite", n)).value_or(overwrite);
        const std::string path = config.getIcfValue("Parameters", formatText("param%d_name", n));
        const std::string value = config.getIcfValue("Parameters", formatText("param%d_value", n));
        // The first entry without a name or a value ends the list, so the numbers must run from 1
        // without a gap, and an empty text cannot be set this way.
        if (path.empty() || value.empty())
            return;
        if (overwrite == 1 || !getData().hasPath(path))
            setStr(path, value);
    }
}

int GOptions::desiredFps() const {
    return getInt("desiredFPS", kDefaultFps);
}

void GOptions::sayToAll(Broadcast message) {
    GObject::sayToAll(message);
    if (message == Broadcast::Resume) {
        m_playTime.resume(engine().clock.now());
        updateInstallTime();
    }
}

std::string GOptions::scriptPath(std::string_view path) const {
    // "p.gold" leads to the player's "gold"; another path is taken as it is.
    return path.starts_with("p.") ? playerPath(path.substr(2)) : std::string(path);
}

std::string GOptions::getParam(std::string_view path) const {
    // The delete_node state reads "param" as a parameter of the object, so it must not be looked
    // up among the options.
    if (path == "param")
        return GObject::getParam(path);
    // The language that is shown, also before the game has chosen one.
    if (path == "lang" && !getData().has("lang"))
        return engine().texts ? std::string(engine().texts->language()) : engine().host.deviceLanguage();
    return getStr(scriptPath(path));
}

void GOptions::setParam(std::string_view path, std::string_view value) {
    if (path == "param")
        return GObject::setParam(path, value);
    setStr(scriptPath(path), value);
}

void GOptions::onChange() {
    // Objects that answer the save broadcast may write options too. Those values go into the file
    // that save is about to write, and asking for another save each time could go on without end.
    if (!m_isSaving)
        saveSoon(engine());
}

bool GOptions::load(const std::string& file, bool useBackup) {
    forgetRunId(engine());
    if (const GDataPtr unsaved = UnsavedOptions::of(engine()); unsaved && file == kFile) {
        logMessage("\nGOptions::load takes what could not be saved");
        // Copied, so that the unsaved values remain until a save of the main file succeeds.
        getData() = std::move(*unsaved->copy());
        return m_loaded = true;
    }
    const std::filesystem::path path = engine().host.userFolder() / pathFromUtf8(file);
    const Result<std::string> text = SaveObstacle::read(engine(), path);
    // The backup is not tried in this case. As save tests the same condition and writes nothing,
    // the file that could not be read is not overwritten.
    if (SaveObstacle::stopsGame(engine()))
        return m_loaded = false;
    const LoadResult result = text ? getData().loadFromString(*text) : LoadResult{text.reason(), {}};
    m_loaded = static_cast<bool>(result);
    if (m_loaded)
        return true;
    if (text) {
        logError("GOptions::load file %s with error:%s", file.c_str(), result.error.c_str());
        m_server.sendOptions(file, OptionsServer::Upload::BrokenOptions);
        logWithConsole("\n\nGOptions::load ERROR:%s in line:%s\n\n", result.error.c_str(), result.line.c_str());
    } else {
        logMessage("\n\nGOptions::load file %s doesn't exists!\n\n", file.c_str());
    }
    flushLog();
    // The inner call sets m_loaded anew, so afterwards it speaks of the backup. Passing false ends
    // the recursion after one step.
    return useBackup && load(kBackupFile, false);
}

Status GOptions::save(const GObject* sender, CloudSave toCloud, const char* reason, const std::string& file) {
    if (engine().navigation.needReload) {
        logMessage("\nGOptions::save skip because _needReload = true");
        return {};
    }
    if (SaveObstacle::stopsGame(engine())) {
        logMessage("\nGOptions::save skip because the saved game could not be read");
        return {};
    }
    // What was bought for a game belongs to what it has cost.
    if (file == kFile) {
        // Set only around the broadcast, for onChange. A backup skips the broadcast and writes the
        // values as they stand.
        m_isSaving = true;
        tellAllInPlay(engine(), Broadcast::Save);
        m_isSaving = false;
    }
    const std::string from =
        sender ? formatText(" from %s %s(%d),", sender->getClassName(), sender->getNameOrUnknown(), sender->id()) : "";
    logMessage("\nGOptions::save %s%s reason: %s (to_cloud:%d)", file.c_str(), from.c_str(), reason,
               static_cast<int>(toCloud));
    Status status = getData().save(engine().host.userFolder() / pathFromUtf8(file), !engine().debugMode);
    // A failed write leaves a copy for load to take; a successful one clears it, so that load
    // reads the file again.
    if (file == kFile)
        UnsavedOptions::set(engine(), status ? nullptr : getData().copy());
    // Else a kill would leave the scene as it was before what the options tell: a used key could be taken again.
    if (status && file == kFile)
        tellAllInPlay(engine(), Broadcast::Persist);
    if (toCloud != CloudSave::No && getPlayerInt("no_cloud_save") != 1) {
        if (IGameCenter* gameCenter = engine().singletons.gameCenter)
            gameCenter->saveToCloud();
        if (ICloud* cloud = engine().singletons.cloud)
            cloud->state(toCloud == CloudSave::Yes ? ICloud::SaveState::Save : ICloud::SaveState::SaveAfterPurchase);
    }
    return status;
}

void GOptions::backup(bool force) {
    const std::int64_t now = engine().clock.milliseconds() / kMillisecondsPerSecond;
    const int period = engine().config.getIcfInt("Game", "backupPeriod").value_or(kDefaultBackupSeconds);
    // The first call writes, since m_lastBackup is still empty. With a period of 180 and a backup
    // at 1000, a call at 1179 is skipped and one at 1180 writes. A forced backup starts the period
    // anew.
    if (!force && m_lastBackup && now - *m_lastBackup < period)
        return;
    m_lastBackup = now;
    (void)save(this, CloudSave::No, "GOptions::backup", kBackupFile);
}

// A negative purchaseId marks the item as bought without entering it in a history, and the result
// is 0.
int GOptions::setBuy(const std::string& name, int purchaseId) {
    setStr(name, "1");
    setStr(name + "_new", "1");
    int count = 0;
    if (purchaseId >= 0) {
        std::vector<int> history = parseIntList(getStr("purchases_history"));
        history.push_back(purchaseId);
        // Taken before the history is cut, so the purchase just made is counted even if its id
        // does not fit.
        count = static_cast<int>(history.size());
        // Ids are dropped from the end until the joined text fits, so the oldest stay.
        while (joinInts(history).size() > kLongestPurchaseHistory)
            history.pop_back();
        setInt("purchases_conunt", count);
        setStr("purchases_history", joinInts(history));
        // The same ids are kept once more under the id of this run, as in "3, 7", and this list is
        // not cut.
        const std::string own = std::string(kPurchasesByInstall) + '.' + runId(engine());
        const std::string before = getStr(own);
        setStr(own, before + (before.empty() ? "" : ", ") + std::to_string(purchaseId));
    }
    // With what it hands out.
    saveAfterStep(engine(), this, CloudSave::AfterPurchase, "setBuy");
    return count;
}

int GOptions::addPlayer(std::string_view name) {
    // Names may differ in case only. With "Anna" and "anna" both there, "anna" finds its own
    // player; with "Anna" alone it goes on as that one.
    std::optional<int> existing = findPlayer(name, NameMatch::Exact);
    if (!existing)
        existing = findPlayer(name, NameMatch::IgnoreCase);
    if (!existing)
        return createPlayer(name);
    selectPlayer(*existing);
    setStateObjects("dupl_st");
    return *existing;
}

void GOptions::deletePlayer(int index, bool keepName) {
    if (!removePlayer(index, keepName))
        return;
    // What he buys in his next game is not what this run has sold him before.
    forgetRunId(engine());
    // Told before the save, so that what the services change in the options is written as well.
    engine().services.playerGoneAll(index);
    (void)save(this, CloudSave::No, "deletePlayer");
}

void GOptions::updateInstallTime() {
    // Two would count the time twice.
    if (engine().singletons.options == this)
        m_playTime.update(*this, engine().programStartTime, engine().clock.now());
}

void GOptions::updateLaunchCounters() {
    PlayTime::countLaunch(*this, engine().clock.now());
}

void GOptions::updateVolumes() {
    if (ISoundManager* sound = engine().sound) {
        sound->setVolume(SoundCategory::Sound, getData().getFloatComma("sound", 1));
        sound->setVolume(SoundCategory::Music, getData().getFloatComma("music", 1));
        sound->setVolume(SoundCategory::Voice, getData().getFloatComma("voice", 1));
    }
}

void GOptions::updatePackStats() {
    const GRes& resources = engine().resources;
    std::vector<int> present;
    for (int pack = 0; pack < std::ssize(resources.packs()); ++pack) {
        if (fileExists(pathFromUtf8(resources.packDir(pack) + ".")))
            present.push_back(pack);
    }
    // A lost pack stays in the known list, so it is reported at each call until it is back. With
    // 0, 1, 2 known and 0, 2, 3 present, lost becomes 1 and the list 0, 1, 2, 3. Of several lost
    // packs the last one is kept.
    std::vector<int> known = parseIntList(getStr("packStats.loaded"));
    setInt("packStats.lost", kNoId);
    for (const int pack : known) {
        if (std::ranges::count(present, pack) == 0) {
            setInt("packStats.lost", pack);
            setStateObjects("lostPack");
        }
    }
    for (const int pack : present) {
        if (std::ranges::count(known, pack) == 0)
            known.push_back(pack);
    }
    setStr("packStats.loaded", joinInts(known));
}

// The state is recorded before it runs and, but for three of them, set back to none afterwards.
// What was entered is kept aside because a state can enter another while it runs, as reset does
// with init.
void GOptions::enterState(int code) {
    recordState(code);
    const auto entered = getState<State>();
    runState(entered);
    if (entered != State::Init && entered != State::Reset && entered != State::ReadCursor)
        recordState(State::None);
}

void GOptions::runState(State entered) {
    Cursor& cursor = engine().cursor;
    switch (entered) {
    case State::Init:
        init();
        break;
    case State::None:
        break;
    case State::Update:
        showPlayers();
        break;
    case State::Save:
        saveAfterStep(engine(), sender(), CloudSave::No, "state save");
        break;
    case State::Reset:
        // Init comes last, so that it works on the default values with the old players and the run
        // id already gone. No index is passed to playerGoneAll, since no single player is meant.
        beginAnew(*m_defaults);
        forgetRunId(engine());
        engine().services.playerGoneAll({});
        state(State::Init);
        break;
    case State::DeleteNode:
        if (params().has("param"))
            deletePlayerValue(*this, getParamStr("param"));
        break;
    case State::ReadCursor:
        cursor.defaultIndex = getInt("curs", kNoId);
        break;
    case State::UpdateCursor:
        cursor.updateRequested = true;
        break;
    case State::InvariantCursor:
        cursor.mode = Cursor::Mode::Invariant;
        break;
    case State::VariableCursor:
        cursor.mode = Cursor::Mode::Variable;
        break;
    case State::DisableCursor:
        cursor.mode = Cursor::Mode::Disabled;
        break;
    case State::CheckServer:
        m_server.checkServer();
        break;
    case State::SendOptions:
        m_server.saveAndSend();
        break;
    case State::SendExtCommand:
        logMessage("\nGOptions::sendExternalCommand %s:%s", getStr("extCommandName").c_str(),
                   getStr("extCommandParam").c_str());
        break;
    case State::UpdatePackStats:
        updatePackStats();
        break;
    case State::UpdateVolumes:
        updateVolumes();
        break;
    default:
        runPlayerState(entered);
    }
}

void GOptions::runPlayerState(State entered) {
    auto* field = getParamObject<ITextField>("edit");
    const auto* list = getParamObject<ITextList>("table");
    // The table knows rows and not player indices, and its rows follow the order in which
    // showPlayers lists the players. Without a table, or a chosen row, the states that need one do
    // nothing.
    const int selected = list ? playerIndexByOrdinal(list->selectedRow()) : kNoId;
    if (field)
        dynamic_cast<GObject&>(*field).ensureInit();
    const std::string typed = field ? field->getText() : std::string();

    if (entered == State::Add && field) {
        if (typed.empty())
            setStateObjects("empty_st");
        else
            addPlayer(typed);
    } else if (entered == State::Edit && field) {
        // A name that a player has chooses him, another one renames the current player, and an
        // empty one changes nothing. Case counts here, unlike in addPlayer, so typing "anna" can
        // rename "Anna".
        if (const std::optional<int> existing = findPlayer(typed, NameMatch::Exact))
            selectPlayer(*existing);
        else if (!typed.empty())
            setPlayerStr("name", typed);
    } else if (entered == State::Change && selected >= 0) {
        selectPlayer(selected);
        if (field)
            field->setText(playerName(selected), ITextField::Origin::Stored);
    } else if (entered == State::Delete && selected >= 0) {
        deletePlayer(selected, false);
    } else if (entered == State::Generate && field) {
        // What the field keeps of the name has to be free. A shorter beginning leaves room for the number.
        const std::string stem = field->getDefaultText();
        // If the field keeps six characters, "Player 0" becomes "Player"; should that be taken,
        // the stem is cut to "Playe" and tried anew. Length 0 is still tried, and then the loop
        // ends whether or not the name is free.
        std::size_t length = stem.size();
        do
            field->setText(freeName(utf8Prefix(stem, length)), ITextField::Origin::Generated);
        while (!isNameFree(field->getText()) && length-- > 0);
    } else if (entered == State::ClearPlayer && field) {
        deletePlayer(currentPlayer(), true);
    }
    // Delete and clear_player are left out because deletePlayer saves by itself.
    if (entered == State::Add || entered == State::Edit || entered == State::Change)
        (void)save(this, CloudSave::No, "player");
    if (entered == State::Add || entered == State::Edit || entered == State::Delete)
        state(State::Update);
}

void GOptions::showPlayers() {
    auto* list = getParamObject<ITextList>("table");
    if (!list)
        return;
    std::vector<std::string> names;
    int currentRow = -1;
    for (const int index : players()) {
        // A row is the number of names listed before it. With players 0, 2 and 5, of whom 2 is the
        // current one, row 1 is marked; -1 stands when none of them is current.
        if (index == currentPlayer())
            currentRow = static_cast<int>(names.size());
        names.push_back(playerName(index));
    }
    list->setRows(names, currentRow);
}

int GOptions::getPrevScrId() const {
    const int id = getInt("prevScrID", kNoId);
    // The saved id can outlast its screen, so it counts only while it leads to an object that is a
    // screen.
    return engine().getObject<GScreen>(id) ? id : kNoId;
}

std::string GOptions::freeName(std::string_view stem) const {
    // Tries the numbers from 0 on: with "Player 0" and "Player 1" taken, the third try gives
    // "Player 2".
    for (int n = 0;; ++n) {
        const std::string number = ' ' + std::to_string(n);
        // The stem gives way to the number: " 0" leaves 29 for it and " 10" leaves 28. Trimming
        // turns an empty stem into a plain "0".
        const std::string name(trimmed(std::string(utf8Prefix(stem, kLongestGeneratedName - number.size())) + number));
        if (isNameFree(name))
            return name;
    }
}

} // namespace tessarine::viewer
