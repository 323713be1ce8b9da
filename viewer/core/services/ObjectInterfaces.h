#pragma once

#include "viewer/core/GObject.h"
#include "viewer/core/services/ServiceInterfaces.h"

// What the core and the player ask of scene classes that other folders provide. One that exists once in a layout
// stores itself in `engine.singletons` in its `onLoaded`.

namespace tessarine::viewer {

/// The in-app store. The game takes no input while a purchase runs.
class IStore : public GObject {
public:
    static constexpr int kStateBuying = 1;
    static constexpr int kStateRestoring = 2;

    using GObject::GObject;
    virtual void buy(const std::string& buyId, const StateTarget& bought, const StateTarget& failed) = 0;
    virtual void restore() = 0;
    virtual void consumePurchases() = 0;
    /// The player's tick, on every screen.
    virtual void advance(int elapsedMs) = 0;
    /// Whether the player shows the activity animation.
    [[nodiscard]] virtual bool purchaseInProgress() const { return getState() == kStateBuying; }
};

/// A field that the player types a name into.
class ITextField {
public:
    /// How a text that the game sets is treated.
    enum class Origin { Generated = 1, Stored = 2 };

    virtual ~ITextField() = default;
    [[nodiscard]] virtual std::string getText() const = 0;
    [[nodiscard]] virtual std::string getDefaultText() const = 0;
    virtual void setText(const std::string& text, Origin origin) = 0;
};

/// A list of texts from which the player picks one.
class ITextList {
public:
    virtual ~ITextList() = default;
    virtual void setRows(const std::vector<std::string>& rows, int selected) = 0;
    /// -1 when there is none.
    [[nodiscard]] virtual int selectedRow() const = 0;
};

/// A counter, timer or progress bar.
class IValueDisplay {
public:
    virtual ~IValueDisplay() = default;
    /// A `max` that is not above 0 leaves the maximum as it is.
    virtual void showValue(std::int64_t value, std::int64_t max) = 0;
    /// Where the options have the value, as scripts name it there. Others that show the same one give the same place.
    [[nodiscard]] virtual std::string place() const = 0;
    /// Takes over what somebody else has made of the value, or another player's.
    virtual void follow() = 0;
};

/// Shows a value on an object that can; does nothing for any other, or for none.
inline void setObjectValue(GObject* object, std::int64_t value, std::int64_t max = 0) {
    if (auto* display = object ? object->ensureInit().as<IValueDisplay>() : nullptr)
        display->showValue(value, max);
}

} // namespace tessarine::viewer
