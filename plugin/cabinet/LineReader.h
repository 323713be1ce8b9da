#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace tessarine::plugin {

/// Joins the pieces in which a stream arrives and hands on each line that is not empty.
class LineReader {
public:
    using Handler = std::function<void(std::string_view line)>;
    /// A longer line is dropped up to its end.
    static constexpr std::size_t kLongestLine = 64 * 1024;

    explicit LineReader(Handler handler) : m_handler(std::move(handler)) {}

    /// A carriage return, a line feed or a NUL ends a line.
    void add(std::string_view bytes);
    [[nodiscard]] bool hasRest() const { return !m_line.empty(); }
    /// Takes what has come since the last line end as a line, for a server that sends none.
    void takeRest();

private:
    Handler m_handler;
    std::string m_line;
    bool m_dropping = false;
};

} // namespace tessarine::plugin
