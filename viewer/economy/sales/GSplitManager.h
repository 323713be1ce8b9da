#pragma once

#include "viewer/core/GObject.h"

namespace tessarine::viewer {

class GOptions;

/// Gives a new player one split of each split test. As the game starts and on every initialisation, writes the chosen
/// splits' values into the parameters of other objects.
class GSplitManager : public GObject {
public:
    static constexpr ClassInfo kClass{"GSplitManager", "splitmanager", TypeCode{78}};

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }

    void onLoaded() override;
    /// Gives a player who has taken over his own values at once, wherever this object stands.
    void followPlayer();

private:
    void readParams() override;

    /// A parameter that a split has set.
    struct Change {
        Handle<GObject> target;
        std::string key;

        bool operator==(const Change&) const = default;
    };

    [[nodiscard]] std::string choiceKey(const GData& set) const;
    [[nodiscard]] bool isNewPlayer(const GOptions& options) const;
    void serve(GOptions& options);
    void choose(const GData& set, GOptions& options);
    void reportChoice(const GData& split);
    void apply(const GData& split);
    /// As from a script, so that the next player finds what was designed.
    void beginChange(GObject& target, const std::string& key) const;

    std::vector<Change> m_changes;
    KnownPlayer m_player;
};

} // namespace tessarine::viewer
