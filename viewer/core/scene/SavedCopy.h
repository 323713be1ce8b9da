#pragma once

#include <filesystem>

namespace tessarine::viewer {

class GObject;

/// The file in the user folder that carries a "persist" object's parameters over to the next start of the game. For
/// any other object it does nothing.
class SavedCopy {
public:
    /// The values of "persist".
    enum class Kind { None = 0, Own = 1, OwnAndChildren = 2, Children = 3 };

    SavedCopy(const GObject& object, Kind kind) : m_object(object), m_kind(kind) {}

    /// Replaces the parameters that are kept, when there is a file. Failures of this and of `save` are logged.
    void restore() const;
    void save() const;
    void forget() const;

private:
    [[nodiscard]] bool isKept() const;
    [[nodiscard]] std::filesystem::path path() const;

    const GObject& m_object;
    Kind m_kind;
};

} // namespace tessarine::viewer
