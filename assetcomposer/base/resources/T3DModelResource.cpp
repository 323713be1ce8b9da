/*
 * Adds 3D models to a base: the geometry goes into the project's model database, the texture
 * becomes a file in the resource's directory, and the XML element is tied to the database by its
 * id. create and createFromElement share one path: storeModel stores geometry and texture and
 * yields the id, the element is made with it, and setTexture then fills the element. Pivots are
 * read and moved in the database, which is opened anew for each such call. A model that cannot be
 * stored gets no element.
 */
#include "assetcomposer/base/resources/T3DModelResource.h"

#include "assetcomposer/base/BaseFiles.h"
#include "assetcomposer/base/FilesInUse.h"
#include "assetcomposer/base/TProject.h"
#include "assetcomposer/base/TRootBase.h"
#include "assetcomposer/base/models/ModelDatabase.h"
#include "assetcomposer/base/models/ModelFiles.h"
#include "assetcomposer/base/resources/Pictures.h"
#include "common/files/qt/NumberedName.h"
#include "common/files/qt/QtFiles.h"
#include "common/files/qt/SameContent.h"

#include <bit>

namespace tessarine::assets {

namespace {

// 256 passes; 300 fails, and so does 0, which has no bit set.
bool isPowerOfTwo(int length) {
    return std::has_single_bit(static_cast<unsigned>(length));
}

Status checkPicture(const QString& texture) {
    const Result<QImage> picture = loadPicture(texture);
    if (!picture)
        return failure(QString("texture %1 is not found").arg(texture));
    if (!isPowerOfTwo(picture->width()) || !isPowerOfTwo(picture->height())) {
        return Failure{"texture is not brought to the power of 2!\nThis must be corrected or there will be problems "
                       "with texture display!"};
    }
    return {};
}

/// The path of the model's texture, when it is one that a graphics card takes.
Result<QString> checkTexture(const QString& modelPath, ModelFormat format) {
    // Follows the chain from model to material file to texture and stops at the first missing
    // link. create calls this before it stores anything, so a failure needs no undoing.
    const Material material = materialOf(modelPath, format);
    if (!QFileInfo(material.file).isFile()) {
        return Failure{"Config file for texture(*.mtl) is not found in library or on disc.\n Please check and add it "
                       "before importing 3d model."};
    }
    const QString texture = textureOf(material, format);
    if (!QFileInfo(texture).isFile())
        return failure(QString("texture %1 \nfor 3d model is not found.").arg(texture));
    const Status usable = checkPicture(texture);
    return usable ? Result<QString>(texture) : usable.failure();
}

/// Models share a texture only when their files are equal, whatever they are called.
SourceFile textureFor(const TTreeItem& model, const QString& source) {
    SourceFile file(source);
    const auto path = [&] { return model.directory() + '/' + file.name; };
    // The lambda reads file.name anew in each round. The loop ends at a free name, where
    // storeModel will copy the texture, or at a file with the same content, which storeModel will
    // reuse.
    while (QFileInfo::exists(path()) && !haveSameContent(source, path()))
        file.name = nextNumberedName(file.baseName()) + '.' + QFileInfo(file.name).suffix();
    return file;
}

std::optional<ModelDatabase> openDatabaseOf(const TTreeItem& item) {
    return ModelDatabase::open(item.project().folder(), item.context().prompts);
}

} // namespace

bool T3DModelResource::create(const SourceFile& file) {
    const ModelFormat format = file.name.endsWith(".obj") ? ModelFormat::Obj : ModelFormat::Group;
    const Result<QString> texture = checkTexture(file.path, format);
    if (!texture) {
        reportError(*this, reasonOf(texture));
        return false;
    }
    if (!mayTakeAlong(*this, file.path, partsOf(file.path, format) << *texture))
        return false;
    const SourceFile stored = textureFor(*this, *texture);
    const std::optional<int> id = storeModel(file.path, format, stored);
    if (!id)
        return false;
    // The element has to exist before setTexture, which replaces the children of node().
    createElement(id);
    setTexture(stored);
    return true;
}

// A file that already has the texture's name is reused without a comparison, so the caller has to
// settle the name first.
bool T3DModelResource::createFromElement(const XmlElement& element, const QString& objPath, const SourceFile& texture) {
    const std::optional<int> id = storeModel(objPath, ModelFormat::Obj, texture);
    if (!id)
        return false;
    importElement(element, id);
    setTexture(texture);
    // setPivots looks the model up by id(), so it has to wait until the model is in the database
    // and the element has its id.
    if (const std::optional<ModelPivot> pivot = readObjPivot(objPath))
        setPivots(pivot->x, pivot->y, pivot->z);
    return true;
}

bool T3DModelResource::replaceFile(const SourceFile& texture) {
    if (const Status usable = checkPicture(texture.path); !usable) {
        reportError(*this, reasonOf(usable));
        return false;
    }
    const QString old = m_texture.src;
    // A new name that another file already has is not taken over; the new content goes in under
    // the old name. If the texture is "a.png" and "b.png" exists, a chosen "b.png" is stored as
    // "a.png". If "b.png" is free, the resource takes that name.
    const bool keepsName = texture.name != old && QFileInfo::exists(directory() + '/' + texture.name);
    const SourceFile stored(texture.path, keepsName ? old : texture.name);
    if (!checkFileIsFree(*this, stored.name) || !m_texture.storeTexture(stored))
        return false;
    // The old file goes only when the name has changed and no other resource in the folder uses
    // it. m_texture still describes the old file here, so setTexture has to come later.
    if (stored.name != old && !enclosingFolder()->userOfFile(old, this))
        removeOnceSaved(*this, filePath());
    if (!keepsName)
        storeName(QFileInfo(texture.name).completeBaseName());
    setTexture(stored);
    rootBase().autoSave();
    return true;
}

void T3DModelResource::noteNewTexture() {
    // Only the size is compared: a redrawn texture of the same size causes no save, and an
    // unreadable one leaves the known values alone.
    if (const QSize size = pictureSize(filePath()); !size.isValid() || size == QSize(m_texture.cw, m_texture.ch))
        return;
    m_texture.refreshSizes();
    save();
}

std::optional<int> T3DModelResource::storeModel(const QString& modelPath, ModelFormat format,
                                                const SourceFile& texture) {
    // Geometry and database are settled before the texture is copied, so a failure in either
    // leaves no stray file.
    const std::optional<ModelGeometry> geometry = readGeometry(modelPath, format, context().prompts);
    std::optional<ModelDatabase> database = geometry ? openDatabaseOf(*this) : std::nullopt;
    if (!database)
        return std::nullopt;

    const QString target = directory() + '/' + texture.name;
    const bool copied = !QFileInfo::exists(target);
    if (copied && !m_texture.storeTexture(texture))
        return std::nullopt;

    // All bases share the database, though each counts its own ids.
    int id = rootBase().nextId();
    // pivotOf serves as the test for a taken id. If this base offers 7 and the database already
    // has a model 7, further ids are drawn until one is unknown there.
    while (database->pivotOf(id))
        id = rootBase().nextId();
    const Result<bool> whole = database->insertModel(id, geometry->parts);
    // A failure removes the texture only if this call copied it, since a file that was there
    // before may belong to other models. A result of false is no failure: the model stays with
    // what could be read, and the user is warned.
    if (!whole) {
        if (copied)
            removeFromBase(*this, target);
        reportError(*this, QString("The model %1 was not added.\n%2").arg(modelPath, reasonOf(whole)));
        return std::nullopt;
    }
    if (!*whole || !geometry->complete) {
        context().prompts.warn("Error",
                               QString("The model %1 is incomplete: a part of it could not be read.").arg(modelPath));
    }
    return id;
}

void T3DModelResource::setTexture(const SourceFile& texture) {
    // A fresh TFrame drops the values of the former texture. writeXml only fills children that
    // exist, so "img" has to be appended before it, or no texture would be written.
    m_texture = TFrame(*this);
    m_texture.name = texture.baseName();
    m_texture.src = texture.name;
    m_texture.bs = 0;
    m_texture.refreshSizes();
    node().removeChildren();
    node().append("img");
    writeXml();
}

std::optional<ModelPivot> T3DModelResource::readPivots() const {
    std::optional<ModelDatabase> database = openDatabaseOf(*this);
    if (!database)
        return std::nullopt;
    const std::optional<ModelPivot> pivot = database->pivotOf(id());
    if (!pivot)
        context().prompts.warn("Error", "This model is absent in database.\n Please add this model again!");
    return pivot;
}

void T3DModelResource::setPivots(int x, int y, int z) {
    std::optional<ModelDatabase> database = openDatabaseOf(*this);
    const std::optional<ModelPivot> old = database ? database->pivotOf(id()) : std::nullopt;
    if (!old)
        return;
    // The database moves a pivot by a distance, so the target is turned into a difference: from
    // 2.5 to 4 is a move of 1.5.
    const Status moved = database->moveModelPivot(id(), static_cast<double>(x) - old->x,
                                                  static_cast<double>(y) - old->y, static_cast<double>(z) - old->z);
    if (moved)
        save();
    else
        reportError(*this, "The pivot was not changed.\n" + reasonOf(moved));
}

void T3DModelResource::setAlphaEnabled(bool enabled) {
    m_alphaEnabled = enabled;
    save();
}

bool T3DModelResource::fileExists() const {
    return QFileInfo::exists(filePath());
}

void T3DModelResource::readXml(XmlElement& element) {
    TBaseResource::readXml(element);
    m_alphaEnabled = element.intAttribute("alphaEnabled") != 0;
    // writeXml gives every child the same texture, so reading one of them is enough. Without
    // children m_texture stays as it was.
    if (!element.children().empty())
        m_texture.readXml(*element.children().back());
}

void T3DModelResource::writeXml() {
    TBaseResource::writeXml();
    writeFlag(node(), "alphaEnabled", m_alphaEnabled);
    // Every child gets a file entry, so none may keep an old folder.
    for (const auto& texture : node().children())
        m_texture.writeXml(*texture, use());
}

// With Files::Keep the model leaves the database at once. Otherwise the root base only notes its
// id for later, so that a base read again from its stored file still finds the model.
void T3DModelResource::OnDelete(Files files) {
    // The stored base still names it, unless that goes as a whole.
    if (files != Files::Keep)
        rootBase().removeModelLater(id());
    else if (std::optional<ModelDatabase> database = openDatabaseOf(*this))
        database->deleteModel(id());
    TBaseResource::OnDelete(files);
    logDeletion("T3DModelResource", m_texture.src);
}

} // namespace tessarine::assets
