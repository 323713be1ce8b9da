#pragma once

#include "viewer/core/options/ValueNote.h"
#include "viewer/core/scene/Keeper.h"
#include "viewer/core/services/ObjectInterfaces.h"

namespace tessarine::viewer {

/// A display of a value that outlasts a visit. The value lies in the options, if "level" names a place there, or else
/// in the object. It is asked for there each time, since other displays, scripts, the server and another player change
/// it too. Scripts know it as "val"; the parameter of that name is only what it begins with.
class KeptDisplay : public GObject, public IValueDisplay, public Keeper {
public:
    using GObject::GObject;

    std::string getParam(std::string_view path) const override;
    void setParam(std::string_view path, std::string_view value) override;
    [[nodiscard]] std::string place() const override;
    [[nodiscard]] bool keeps(std::string_view state) const override;
    [[nodiscard]] bool stores(std::string_view path) const override;
    /// Its limits and its place are its own, and so is a step that it doesn't take at once.
    [[nodiscard]] bool isAmount(std::string_view path, std::string_view state) const override;

protected:
    [[nodiscard]] std::string kept() const;
    void keep(const std::string& value);
    /// The same, for the display to show from now on.
    [[nodiscard]] std::string takeKept();
    /// Whether it is no longer what the display has taken or kept last.
    [[nodiscard]] bool hasNews() const { return kept() != m_taken; }
    /// Whether the value is another player's than the one that the display has taken last.
    [[nodiscard]] bool isAnothers() const;
    /// For a new round: what the object has is forgotten, and what the options have stays.
    void forgetOwn();

    /// Whether a display has told that the value has come to a mark. That is stored beside it, so it is told once, also
    /// by several displays and after a restart. What the value begins with has not been reached, and counts as told.
    [[nodiscard]] bool isTold(float mark) const;
    void setTold(float mark, bool told);
    /// How far this display has told, or found it told. An update of the game may put its mark elsewhere. Other
    /// displays of the value can have marks of their own.
    [[nodiscard]] std::optional<float> toldUpTo() const;
    void setToldUpTo(float mark);
    /// It stands there without having come there. That counts as told, though nobody was.
    void setFound(float mark);
    /// For a visit: whatever of it has not been told.
    void tellRest(float mark, std::string_view groups);
    /// Of any change of the value, and at a visit of one that was made elsewhere.
    void tellChange(std::string_view groups);
    void tellChangeElsewhere(std::string_view groups);
    /// Notes in which of its ranges this display has the value. Gives the one that it has noted last, if any.
    ValueNote noteRange(const ValueNote& range);
    /// Whether it comes to a mark from above.
    [[nodiscard]] virtual bool countsDown() const { return false; }

private:
    [[nodiscard]] std::string load(const std::string& suffix = {}) const;
    void save(const std::string& value, const std::string& suffix = {});
    [[nodiscard]] std::string noteOf(float mark, const std::string& text) const;
    /// For what this display alone has told.
    [[nodiscard]] std::string ownSuffix() const;

    const std::string m_designedValue = getParamStr("val");
    std::string m_taken;
    KnownPlayer m_player;
};

} // namespace tessarine::viewer
