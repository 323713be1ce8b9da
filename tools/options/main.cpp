// Turns the scrambled "options.xml" of the current folder into plain XML, or a plain one into its scrambled form.

#include "common/files/Files.h"
#include "common/files/LinkGuard.h"
#include "common/formats/Scrambling.h"

#include <cstdlib>
#include <iostream>

namespace tessarine {
namespace {

Status rewrite(const std::filesystem::path& file) {
    Result<std::string> bytes = readFile(file);
    if (std::error_code unknown; !bytes && !std::filesystem::exists(file, unknown) && !unknown)
        return {};
    if (!bytes)
        return bytes.failure();
    return bytes->empty() ? Status() : writeFile(file, scrambled(*std::move(bytes)));
}

} // namespace
} // namespace tessarine

int main() {
    // Saved games that somebody has passed on may hold links.
    tessarine::confineLinks(".");
    const tessarine::Status status = tessarine::rewrite("options.xml");
    if (!status)
        std::cout << status.reason() << '\n';
    return status ? EXIT_SUCCESS : EXIT_FAILURE;
}
