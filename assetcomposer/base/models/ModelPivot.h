#pragma once

namespace tessarine::assets {

/// A model's pivot in the coordinates of its file. A new model has it in the middle of the cube from 0 to 100.
struct ModelPivot {
    static constexpr int kCentre = 50;

    int x = kCentre;
    int y = kCentre;
    int z = kCentre;
    bool operator==(const ModelPivot&) const = default;
};

} // namespace tessarine::assets
