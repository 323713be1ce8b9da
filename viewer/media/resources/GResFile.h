#pragma once

#include <string>

namespace tessarine::viewer {

/// A file that the resource index lists.
struct GResFile {
    enum class Kind { Texture = 0, Video = 2, HitMask = 3, AlphaChannel = 4 };

    explicit GResFile(Kind kind) : kind(kind) {}
    virtual ~GResFile() = default;

    const Kind kind;
    int fid = -1;
    int pack = 0;
    std::string name;
    /// Below the pack's folder; empty or ending in "/".
    std::string dir;
    /// Of a video: its resource id.
    int id = 0;
};

} // namespace tessarine::viewer
