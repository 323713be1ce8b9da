/*
 * Takes the command line from the system in UTF-16 and gives the words after the program's name in
 * UTF-8.
 */
#include "common/desktop/Arguments.h"

#include <memory>
#include <windows.h>

#include <shellapi.h>

namespace tessarine {

/// What `main` gets has lost every character that the local code page lacks.
std::vector<std::string> programArguments(int, char**) {
    int count = 0;
    const std::unique_ptr<wchar_t*, decltype(&LocalFree)> words(CommandLineToArgvW(GetCommandLineW(), &count),
                                                                LocalFree);
    std::vector<std::string> arguments;
    for (int i = 1; i < count; ++i) {
        const wchar_t* word = words.get()[i];
        // The first call measures: with -1 for the length, the count includes the closing null,
        // which `pop_back` removes below. "é" takes 3 bytes here and ends with 2.
        std::string& text =
            arguments.emplace_back(WideCharToMultiByte(CP_UTF8, 0, word, -1, nullptr, 0, nullptr, nullptr), '\0');
        WideCharToMultiByte(CP_UTF8, 0, word, -1, text.data(), static_cast<int>(text.size()), nullptr, nullptr);
        text.pop_back();
    }
    return arguments;
}

} // namespace tessarine
