#pragma once

namespace tessarine::viewer::match3 {

/// What sets the look and sound of one kind of board apart from those of the others.
struct Style {
    /// The board turns and is scaled about its centre, which is also the origin of its children.
    bool centred = false;
    /// Has edges and obstacles, bombs with their own images and effects, and cell frames that count the layers left.
    bool jewels = false;
    /// Reads the group "tokens".
    bool imagePerNumber = true;
    /// A layer for which the cell image has no frame shows the last one, rather than nothing.
    bool repeatsLastCellFrame = false;
    /// No links are drawn; the cursor points along the chain from beneath its token, and only selected tokens animate.
    bool showsChain = false;
    /// A removal sound starts again although it is still playing.
    bool soundsOverlap = false;
    enum class Landing { Silent, AtRest, AfterFirstCell };
    /// When falling tokens make their sound.
    Landing landing = Landing::AfterFirstCell;
};

inline constexpr Style kJewelStyle{.jewels = true, .soundsOverlap = true, .landing = Style::Landing::AtRest};
inline constexpr Style kCollapseStyle{.centred = true};
inline constexpr Style kMatchStyle{
    .imagePerNumber = false, .repeatsLastCellFrame = true, .soundsOverlap = true, .landing = Style::Landing::Silent};
inline constexpr Style kMatchTenStyle{.centred = true, .repeatsLastCellFrame = true, .showsChain = true};

} // namespace tessarine::viewer::match3
