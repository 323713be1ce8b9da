#pragma once

#include "viewer/core/GObject.h"

namespace tessarine::viewer {

class GOptions;

/// Gives a new player one split of each split test, and on every initialisation writes the chosen splits' values into
/// the parameters of other objects.
class GSplitManager : public GObject {
public:
    static constexpr ClassInfo kClass{"GSplitManager", "splitmanager", TypeCode{78}};

    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }

    bool init() override;

private:
    [[nodiscard]] std::string choiceKey(const GData& set) const;
    [[nodiscard]] bool isNewPlayer(const GOptions& options) const;
    void choose(const GData& set, GOptions& options);
    void reportChoice(const GData& split);
    void apply(const GData& split);
};

} // namespace tessarine::viewer
