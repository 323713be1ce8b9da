/*
 * Passes each piece straight on to an `AtomicFile`, and commits once the writer has returned.
 */
#include "common/files/qt/TextWriter.h"

namespace tessarine {

Status writeFile(const QString& path, const TextWriter& write, Durability durability,
                 const BeforeReplacing& mayReplace) {
    AtomicFile file(toPath(path), durability);
    write([&](std::string_view piece) { file.write(piece); });
    return file.commit(mayReplace);
}

} // namespace tessarine
