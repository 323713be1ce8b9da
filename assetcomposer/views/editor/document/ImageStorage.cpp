#include "assetcomposer/views/editor/document/ImageStorage.h"

#include "assetcomposer/base/BaseContext.h"
#include "assetcomposer/base/TRootBase.h"
#include "assetcomposer/base/resources/Pictures.h"

#include <QDebug>
#include <QTemporaryDir>

namespace tessarine::assets {
namespace {

/// Every encoding costs a JPEG some quality, which a new pivot or shape is no reason to spend.
bool isUntouchedJpeg(const ImageDocument& document, const TImageResource& image) {
    return isJpegName(image.fileName()) &&
           loadPicture(image.filePath()).valueOr({}).convertToFormat(QImage::Format_ARGB32) == document.image();
}

} // namespace

void loadImage(const TImageResource& image, ImageDocument& document) {
    const TFrame& frame = image.frame();
    document.load(loadPicture(frame.filePath()).valueOr({}), frame.bs, image.pivot(), readShapes(image.node()));
}

bool saveImage(const ImageDocument& document, TImageResource& image) {
    Prompts& prompts = image.context().prompts;
    if (document.image().isNull()) {
        prompts.critical("Error", "The image is empty and cannot be saved.");
        return false;
    }
    const QTemporaryDir folder;
    const bool keepsFile = isUntouchedJpeg(document, image);
    const QString path = keepsFile ? image.filePath() : folder.filePath(QFileInfo(image.fileName()).fileName());
    qInfo() << path;
    if (!keepsFile && (!folder.isValid() || !document.image().save(path))) {
        prompts.critical("Error", QString("Cannot write the edited image to %1").arg(path));
        return false;
    }
    const ImageParameters parameters{
        .pivot = document.pivot().toPoint(), .border = image.frame().bs, .keepSettings = true};
    if (!image.replaceImage({path, image.fileName()}, parameters))
        return false;
    writeShapes(document.shapes(), image.node());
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
