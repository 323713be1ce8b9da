#pragma once

#include "tests/support/online/FakeNetwork.h"
#include "tests/support/viewer/SceneRig.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/core/services/ServiceInterfaces.h"
#include "viewer/media/resources/GResTxt.h"

namespace tessarine::test {

/// What must be there before the game of an `OnlineRig` starts and after it has ended.
class OnlineSurroundings {
public:
    OnlineSurroundings() { std::filesystem::current_path(workingFolder.path()); }
    ~OnlineSurroundings() { std::filesystem::current_path(m_formerFolder); }

    /// Where the debug files go.
    TemporaryFolder workingFolder;
    FakeNetwork network;

private:
    std::filesystem::path m_formerFolder = std::filesystem::current_path();
};

/// A scene with options, on a network that the test answers, and with a cloud server named in its settings.
class OnlineRig : public OnlineSurroundings, public SceneRig {
public:
    static constexpr int kOptionsId = 900;
    /// The row `n` reads "text<n>", its second part "part<n>", and has the icon `n`.
    static constexpr int kTextRows = 30;

    OnlineRig();
    ~OnlineRig() { engine().texts = nullptr; }

    /// The options start with these attributes.
    void load(const std::string& objects, const std::string& optionValues = {});
    /// Closes the game and starts it again, with the same user folder.
    void restart();

    /// Each of these groups of an object's parameters then counts its firings, which `fired` gives.
    [[nodiscard]] std::string hooks(std::initializer_list<const char*> groups);
    [[nodiscard]] int fired(const std::string& group) { return static_cast<int>(object(m_hooks.at(group)).x); }
    /// Since the last time.
    [[nodiscard]] int takeFired(const std::string& group) {
        const int count = fired(group);
        object(m_hooks.at(group)).setParam("x", "0");
        return count;
    }

    /// Answers a request and lets the game hear of it. Without a body the request fails.
    void answer(std::string_view address, std::optional<std::string> body, int status = viewer::IGHTTP::kStatusOk);
    /// Lets a chain of answers run to its end.
    void run() { step(kChainMs); }
    void set(int id, std::initializer_list<std::pair<const char*, std::string>> parameters, std::string_view state);
    [[nodiscard]] viewer::GOptions& options() { return *engine().options(); }
    /// The texts of the last frame, without their places.
    [[nodiscard]] std::string words() const;

    template <typename Service>
    Service& add() {
        return engine().services.registerService<Service>();
    }
    /// The analytics events so far, as "name key=value ...", without the times that are added to all.
    std::vector<std::string> events;

private:
    static constexpr int kChainMs = 300;
    static constexpr int kFirstHookId = 910;

    void connect();

    std::optional<viewer::GResTxt> m_texts;
    std::map<std::string, int> m_hooks;
};

/// An advertisement configuration as its server has it.
[[nodiscard]] std::string servedConfig(std::string_view json);

} // namespace tessarine::test
