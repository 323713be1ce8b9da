#pragma once

namespace tessarine::assets {

/// What has happened to a base, which alone decides when its file is written. The later ones are the more urgent.
enum class Change {
    /// The stored file is behind, but all that it says holds. It is written at most every few seconds.
    Values,
    /// Files that the stored file names have moved, gone or been replaced, or folders have changed their kind. It is
    /// written as soon as the edit is over, before Export, the Viewer or a crash can meet it.
    Files,
    /// Resources have come in that LevelComposer is about to read by itself. It is written at once, without a notice.
    Import,
};

} // namespace tessarine::assets
