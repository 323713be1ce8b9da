#pragma once

#include "viewer/core/GObject.h"
#include "viewer/core/options/OptionsServer.h"
#include "viewer/core/options/OptionsStore.h"
#include "viewer/core/options/PlayTime.h"
#include "viewer/core/scene/Targets.h"

namespace tessarine::viewer {

enum class CloudSave { No = 0, Yes = 1, AfterPurchase = 2 };

/// The scene object that keeps the options in "options.xml" and lets scripts manage the players. Its own parameters
/// are what the options start from. Reach it through `Engine::options`.
class GOptions : public GObject, public OptionsStore {
public:
    static constexpr ClassInfo kClass{"GOptions", "options", TypeCode::Options};
    static constexpr const char* kFile = "options.xml";
    static constexpr const char* kBackupFile = "options.bak";
    enum class State {
        Init,
        None,
        Add,
        Update,
        Change,
        Delete,
        Generate,
        Save,
        Edit,
        Reset,
        ClearPlayer,
        DeleteNode,
        ReadCursor,
        UpdateCursor,
        InvariantCursor,
        VariableCursor,
        DisableCursor,
        CheckServer,
        SendOptions,
        SendExtCommand,
        UpdatePackStats,
        UpdateVolumes
    };

    GOptions(Engine& engine, GDataPtr params);
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    void onLoaded() override;
    void sayToAll(Broadcast message) override;
    /// For scripts the options stand in for the parameters, with "p." for the current player. Only "param" is a
    /// parameter of the object.
    std::string getParam(std::string_view path) const override;
    void setParam(std::string_view path, std::string_view value) override;
    /// Unlike an ordinary object's, this initialises each target first and refuses the options themselves.
    bool setStateObjects(std::string_view group, GObject* sender = nullptr) {
        return switchTargets(*this, group, sender, Strict::Yes);
    }
    /// The same for one element of a group.
    void setStateObject(const GData& element) { switchTarget(*this, element, nullptr, Strict::Yes); }

    /// Reads a file of the user folder. A failure leaves the options as they are.
    bool load(const std::string& file = kFile, bool useBackup = true);
    /// A failure is logged. Nothing is written while a reload is pending.
    Status save(const GObject* sender, CloudSave toCloud, const char* reason, const std::string& file = kFile);
    /// Writes the backup, at most once in its period unless forced.
    void backup(bool force);
    [[nodiscard]] bool isLoaded() const { return m_loaded; }

    /// Applies a server's patch text and saves. True when it held a field.
    bool OnComplete(std::string_view patch) { return m_server.receivePatches(patch); }

    /// Records a purchase and gives the number of purchases, or 0 for one without an id.
    int setBuy(const std::string& name, int purchaseId);
    /// A name that is taken selects that player and fires "dupl_st". Gives the player's index.
    int addPlayer(std::string_view name);
    void deletePlayer(int index, bool keepName);
    void updateInstallTime();
    /// As `updateInstallTime` has left it.
    [[nodiscard]] const PlayTime& playTime() const { return m_playTime; }
    void updateLaunchCounters();
    /// The screen that "back" leads to. One that an update of the game has dropped counts as none.
    [[nodiscard]] int getPrevScrId() const;
    void setPrevScrId(int id) { setInt("prevScrID", id); }
    [[nodiscard]] const std::string& language() const { return m_language; }
    [[nodiscard]] int desiredFps() const;

protected:
    void readParams() override;
    void enterState(int code) override;
    /// What the player has won or entered must outlive a kill, whoever keeps it here.
    void onChange() override;

private:
    void storeDeviceValues();
    void storeConfiguredValues();
    void applyConfiguredParameters();
    void applyLanguage();
    void updateVolumes();
    void updatePackStats();
    void runState(State state);
    void runPlayerState(State state);
    void showPlayers();
    [[nodiscard]] std::string freeName(std::string_view stem) const;
    [[nodiscard]] std::string scriptPath(std::string_view path) const;

    GDataPtr m_defaults;
    PlayTime m_playTime;
    OptionsServer m_server{*this};
    std::string m_language = "en";
    std::optional<std::int64_t> m_lastBackup;
    bool m_loaded = false;
    /// What changes now is written at once.
    bool m_isSaving = false;
};

} // namespace tessarine::viewer
