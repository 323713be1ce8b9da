#pragma once

#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace tessarine::viewer {

/// The parameters that scripts and buttons have set, for the next time that an object reads its parameters or from the
/// last one.
class GivenParams {
public:
    using Keys = std::initializer_list<std::string_view>;

    /// `former` is what a "memo" object had that was given the value on another screen. One that has the same again in
    /// the end is given nothing new.
    void add(std::string_view path, std::string_view value, const std::optional<std::string>& former);
    /// The object reads its parameters. What is added afterwards is for the next time.
    void startReading();
    [[nodiscard]] bool empty() const { return m_params.empty(); }
    /// Whether one of the parameters, or one in them, is there.
    [[nodiscard]] bool hasAny(Keys keys) const;
    /// The same without those that are repeated.
    [[nodiscard]] bool hasAnother(Keys keys) const;
    [[nodiscard]] bool hasOtherThan(Keys keys) const;

private:
    struct Param {
        std::string path;
        std::optional<std::string> former;
        bool isRepeated = false;
    };
    std::vector<Param> m_params;
    bool m_isRead = false;
};

} // namespace tessarine::viewer
