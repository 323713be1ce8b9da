/*
 * Decides whether a parameter's value is an image number without a clip, by setting it for a
 * moment and looking at what the object then requests.
 */
#include "viewer/core/scene/LostImages.h"

#include "viewer/core/Engine.h"
#include "viewer/media/images/IGResImg.h"

#include <algorithm>

namespace tessarine::viewer {

bool isLostImage(GObject& object, const std::string& path, const std::string& value) {
    const int image = toInt(value);
    if (!parseNumber(value) || image < 0 || object.engine().images.findClip(image))
        return false;
    // Only its class knows which of its parameters name images.
    const auto countRequests = [&] {
        ResourceLists lists;
        object.getResources(lists);
        return std::ranges::count(lists.video, image) + std::ranges::count(lists.memory, image);
    };
    GData& params = object.params();
    const std::string former = params.getValue(path);
    // Counts are compared because another parameter may request the same image: from 1 to 2 this
    // one names it too, from 1 to 1 it does not.
    const auto before = countRequests();
    params.setValue(path, value);
    const bool isRequested = countRequests() > before;
    params.setValue(path, former);
    return isRequested;
}

} // namespace tessarine::viewer
