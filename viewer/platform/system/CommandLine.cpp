/*
 * Turns the program's arguments into a CommandLine and copies part of it into the game's settings.
 * parse() splits the arguments into names and values, setOption() checks and stores each pair, and
 * the first bad one ends parsing with a message instead of a half-filled result. applyTo() writes
 * just the window size and the debugger's address; the other fields are left for the caller to
 * read.
 */
#include "viewer/platform/system/CommandLine.h"

#include "viewer/base/Text.h"

#include <charconv>
#include <ctime>
#include <iomanip>
#include <map>
#include <sstream>

namespace tessarine::viewer {
namespace {

std::optional<int> wholeNumber(std::string_view text) {
    int value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // Text left over after the number makes it invalid, so "12px" fails, as do an empty text and a
    // number too big for int. "-5" passes.
    return error == std::errc() && end == text.data() + text.size() ? std::optional(value) : std::nullopt;
}

std::optional<std::int64_t> secondsOf(const std::string& localTime) {
    // With -1, mktime() works out itself whether daylight saving time holds on that date.
    std::tm time{.tm_isdst = -1};
    if (!(std::istringstream(localTime) >> std::get_time(&time, "%d.%m.%Y %H:%M:%S")))
        return std::nullopt;
    return std::mktime(&time);
}

Status setOption(CommandLine& line, const std::string& name, const std::string& value) {
    const std::map<std::string, std::optional<int>*> numbers{{"--scr", &line.screen},
                                                             {"--lay", &line.layout},
                                                             {"--width", &line.width},
                                                             {"--height", &line.height},
                                                             {"--debugger_port", &line.debuggerPort}};
    // Decides for the folder and the host, which must not be empty. Numbers and the time are
    // judged by their own parsers, and --runner is accepted with whatever value and ignored.
    bool valid = !value.empty();
    if (const auto number = numbers.find(name); number != numbers.end())
        valid = (*number->second = wholeNumber(value)).has_value();
    else if (name == "--time")
        valid = (line.time = secondsOf(value)).has_value();
    else if (name == "--dir")
        line.folder = withForwardSlashes(value);
    else if (name == "--debugger_host")
        line.debuggerHost = value;
    else if (name == "--runner")
        return {};
    else
        return Failure{"Unknown option " + name};
    return valid ? Status() : Failure{"\"" + value + "\" is no value for " + name};
}

} // namespace

Result<CommandLine> CommandLine::parse(std::span<const std::string> arguments) {
    CommandLine line;
    for (std::size_t i = 0; i < arguments.size(); ++i) {
        const std::size_t equals = arguments[i].find('=');
        // Splits at the first "=", so "--dir=a=b" has the value "a=b".
        const std::string name = arguments[i].substr(0, equals);
        if (name == "--help") {
            line.help = true;
            continue;
        }
        std::string value;
        // A following argument that starts with "--" is taken as the next option: "--scr --lay 2"
        // leaves --scr without a value and fails, while "--scr -5" takes -5.
        if (equals != std::string::npos)
            value = arguments[i].substr(equals + 1);
        else if (i + 1 < arguments.size() && !arguments[i + 1].starts_with("--"))
            value = arguments[++i];
        if (const Status status = setOption(line, name, value); !status)
            return status.failure();
    }
    return line;
}

const char* CommandLine::usage() {
    return "Usage: viewer [options]\n"
           "Plays the game in the working folder.\n\n"
           "  --dir FOLDER                  where the device file and the project are\n"
           "  --scr N, --lay N              the first screen and the layout, counted from 0\n"
           "  --width N, --height N         the size of the window\n"
           "  --time \"dd.MM.yyyy hh:mm:ss\"  where the game's clock starts\n"
           "  --debugger_host HOST, --debugger_port PORT\n";
}

void CommandLine::applyTo(GameConfig& config) const {
    // An empty optional compares below every number, so a missing, zero or negative size leaves
    // the setting alone.
    if (width > 0)
        config.set("S3E", "WinWidth", std::to_string(*width));
    if (height > 0)
        config.set("S3E", "WinHeight", std::to_string(*height));
    if (!debuggerHost.empty())
        config.set("Game", "DebuggerIP", debuggerHost);
    if (debuggerPort)
        config.set("Game", "DebuggerPort", std::to_string(*debuggerPort));
}

} // namespace tessarine::viewer
