#pragma once

#include "viewer/media/images/ImageRecords.h"

#include <algorithm>
#include <memory>
#include <vector>

namespace tessarine::viewer {

/// The image resources by id. Slots may be empty, and a clip never moves.
class ClipTable {
public:
    [[nodiscard]] int size() const { return static_cast<int>(m_clips.size()); }
    [[nodiscard]] bool inRange(int id) const { return id >= 0 && id < size(); }
    [[nodiscard]] ImageClip* find(int id) const { return inRange(id) ? m_clips[id].get() : nullptr; }

    /// Leaves this many empty slots.
    void reset(int size) { m_clips = std::vector<std::unique_ptr<ImageClip>>(size); }
    /// Replaces the clip of an id, which is not negative.
    void put(int id, ImageClip clip) {
        m_clips.resize(std::max(size(), id + 1));
        m_clips[id] = std::make_unique<ImageClip>(std::move(clip));
    }
    int append(ImageClip clip) {
        m_clips.push_back(std::make_unique<ImageClip>(std::move(clip)));
        return size() - 1;
    }
    void remove(int id) { m_clips[id].reset(); }

private:
    std::vector<std::unique_ptr<ImageClip>> m_clips;
};

} // namespace tessarine::viewer
