#pragma once

#include <map>
#include <string>

namespace tessarine::viewer {

/// A file that the resource index lists.
struct GResFile {
    enum class Kind { Texture = 0, Video = 2, HitMask = 3, AlphaChannel = 4, Font = 5 };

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

/// A font of the project.
struct GFontFile : GResFile {
    GFontFile() : GResFile(Kind::Font) {}

    int number = 0;
    /// By language; the usual one has an empty name.
    std::map<std::string, float> sizeFactors;
};

} // namespace tessarine::viewer
