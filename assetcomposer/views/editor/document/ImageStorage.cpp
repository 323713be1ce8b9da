#include "assetcomposer/views/editor/document/ImageStorage.h"

#include "assetcomposer/base/BaseContext.h"
#include "assetcomposer/base/TRootBase.h"
#include "assetcomposer/base/resources/Pictures.h"
#include "common/files/qt/QtFiles.h"

#include <QDebug>
#include <QTemporaryDir>

namespace tessarine::assets {
namespace {

bool isOpaque(const QImage& picture) {
    return picture.convertToFormat(QImage::Format_RGB32).convertToFormat(picture.format()) == picture;
}

/// The name of a file that can hold all of the picture; empty when the user wants no other than the present one.
QString fileNameFor(const QImage& picture, const TImageResource& image) {
    if (!isJpegName(image.fileName()) || isOpaque(picture))
        return image.fileName();
    const QString question =
        "The picture is transparent in places, which a JPEG file cannot store. Make it a PNG file?";
    return image.context().prompts.confirm(image.fileName(), question) ? replaceSuffix(image.fileName(), "png")
                                                                       : QString();
}

/// Gives the image the document's picture and pivot. False after telling the user.
bool replacePicture(const ImageDocument& document, TImageResource& image, const std::function<bool()>& mayReplace) {
    const QString name = fileNameFor(document.image(), image);
    if (name.isEmpty())
        return false;
    const QTemporaryDir folder;
    const QString path = folder.filePath(QFileInfo(name).fileName());
    qInfo() << path;
    const QByteArray encoded = encodePicture(document.image(), path);
    if (encoded.isEmpty() || !folder.isValid() || !writeFile(path, encoded, Durability::Derived)) {
        image.context().prompts.critical("Error", QString("Cannot write the edited image to %1").arg(path));
        return false;
    }
    return mayReplace() && image.replaceImage({path, name}, {.pivot = document.pivot().toPoint(),
                                                             .formerPivot = document.formerPivot().toPoint(),
                                                             .border = image.frame().bs,
                                                             .keepName = true});
}

} // namespace

void loadImage(const TImageResource& image, ImageDocument& document) {
    document.load(image.shownPicture(), 0, image.pivot(), readShapes(image.node()));
}

bool saveImage(const ImageDocument& document, TImageResource& image, const std::function<bool()>& mayReplace) {
    if (document.image().isNull()) {
        image.context().prompts.critical("Error", "The image is empty and cannot be saved.");
        return false;
    }
    // A new pivot or shape is no reason to encode a JPEG again, to cut off margins that a game may need, or to undo
    // what a paint program has saved meanwhile.
    const bool keepsPicture = document.isImageAsLoaded() && image.fileExists();
    if (!keepsPicture && !replacePicture(document, image, mayReplace))
        return false;
    const QPointF start = keepsPicture ? document.loadedStart() : QPointF();
    HitShapes shapes = document.shapes();
    shapes.translate(start);
    writeShapes(shapes, image.node());
    if (keepsPicture)
        image.keepPicture((document.pivot() + start).toPoint());
    image.writeImageXml();
    image.rootBase().autoSave();
    return true;
}

std::vector<TImageResource*> morphUnderlayImages(const TImageResource& image) {
    std::vector<TImageResource*> found;
    const TTreeItem& folder = *image.parent();
    if (folder.type() != ItemType::Folder)
        return found;
    for (int row = 0; row < folder.childCount(); ++row) {
        auto* sibling = dynamic_cast<TImageResource*>(folder.child(row));
        if (sibling && !readShapes(sibling->node()).morphPolygon.isEmpty())
            found.push_back(sibling);
    }
    return found;
}

} // namespace tessarine::assets
