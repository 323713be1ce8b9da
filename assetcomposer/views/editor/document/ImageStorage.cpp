#include "assetcomposer/views/editor/document/ImageStorage.h"

#include "assetcomposer/base/BaseContext.h"
#include "assetcomposer/base/TRootBase.h"
#include "assetcomposer/base/resources/Pictures.h"
#include "common/files/qt/QtFiles.h"

#include <QDebug>
#include <QTemporaryDir>

namespace tessarine::assets {
namespace {

/// Gives the image the document's picture and pivot. False after telling the user.
bool replacePicture(const ImageDocument& document, TImageResource& image) {
    const QTemporaryDir folder;
    const QString path = folder.filePath(QFileInfo(image.fileName()).fileName());
    qInfo() << path;
    const QByteArray encoded = encodePicture(document.image(), path);
    if (encoded.isEmpty() || !folder.isValid() || !writeFile(path, encoded, Durability::Derived)) {
        image.context().prompts.critical("Error", QString("Cannot write the edited image to %1").arg(path));
        return false;
    }
    return image.replaceImage({path, image.fileName()},
                              {.pivot = document.pivot().toPoint(), .border = image.frame().bs, .keepSettings = true});
}

} // namespace

void loadImage(const TImageResource& image, ImageDocument& document) {
    const TFrame& frame = image.frame();
    document.load(loadPicture(frame.filePath()).valueOr({}), frame.bs, image.pivot(), readShapes(image.node()));
}

bool saveImage(const ImageDocument& document, TImageResource& image) {
    if (document.image().isNull()) {
        image.context().prompts.critical("Error", "The image is empty and cannot be saved.");
        return false;
    }
    // A new pivot or shape is no reason to encode a JPEG again, or to undo what a paint program has saved meanwhile.
    if (document.isImageAsLoaded() && image.fileExists())
        image.keepPicture(document.pivot().toPoint());
    else if (!replacePicture(document, image))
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
