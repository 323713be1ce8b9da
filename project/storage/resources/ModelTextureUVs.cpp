/*
 * Moves a model's texture coordinates into its rectangle of the atlas, each as offset plus old
 * value times scale, all in shares of the atlas size.
 */
#include "project/storage/resources/ModelTextureUVs.h"

namespace tessarine::level {

Status updateModelTextureUVs(sql::Database& database, int modelId, const ImageResourceInfo& texture, QSize atlasSize) {
    if (atlasSize.isEmpty())
        return Failure{"The atlas of model " + std::to_string(modelId) + " has no size"};
    const double width = atlasSize.width();
    const double height = atlasSize.height();
    // A texture 256 wide at 512 in an atlas of 1024 has offset 0.5 and scale 0.25, so X = 1
    // becomes 0.75.
    const double uScale = texture.cw == 0 ? 1 : texture.cw / width;
    const double vScale = texture.ch == 0 ? 1 : texture.ch / height;
    // Through IN, a row that several surfaces share is moved only once.
    return database.run("UPDATE UVs SET X = ? + X * ?, Y = ? + Y * ? WHERE UVsID IN ("
                        "SELECT UVs.UVsID FROM Model JOIN Mesh USING (ModelID) JOIN Surface USING (MeshID) "
                        "JOIN SurfaceUVs USING (SurfaceID) JOIN UVs ON UVs.UVsID BETWEEN FirstUVID AND LastUVID "
                        "WHERE Model.ResID = ?)",
                        texture.tx / width, uScale, texture.ty / height, vScale, modelId);
}

} // namespace tessarine::level
