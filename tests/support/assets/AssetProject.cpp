/*
 * Drives a resource project in a temporary folder: the constructor creates and saves it, the file
 * helpers write sources below "art", and the reading helpers look at what lies on disk afterwards.
 * The project borrows the shared context, so a platform set there holds for the projects opened
 * later. What the disk shows depends on what has been saved before.
 */
#include "tests/support/assets/AssetProject.h"

#include "common/formats/models/ModelTables.h"
#include "common/formats/xml/XmlText.h"

#include <QBuffer>
#include <QPainter>

namespace tessarine::test {

AssetProject::AssetProject() : project(std::make_unique<assets::TProject>(context)) {
    EXPECT_TRUE(project->createProject(folder / "project"));
    project->addBase("main");
    project->saveProjectFile();
}

void AssetProject::reopen(const QString& platformTag) {
    // Saving comes first, while the context still names the former platform.
    project->saveBases();
    context.platformTag = platformTag;
    restart();
}

void AssetProject::restart() {
    // Nothing is saved here, so unsaved changes are lost. Items and bases taken from the former
    // project dangle afterwards.
    project = std::make_unique<assets::TProject>(context);
    EXPECT_TRUE(project->open(folder / "project"));
}

QString AssetProject::picture(const QString& name, QSize size, QRect opaque) const {
    QImage image(size, QImage::Format_ARGB32);
    image.fill(Qt::transparent);
    // The painter is a temporary that ends with this statement, so it has let go of the image
    // before the image is saved.
    QPainter(&image).fillRect(opaque.isNull() ? image.rect() : opaque, Qt::red);
    QBuffer encoded;
    image.save(&encoded, name.endsWith(".jpg") ? "jpg" : "png");
    return artFile(name, encoded.data());
}

QString AssetProject::artFile(const QString& name, const QByteArray& bytes) const {
    return folder.write("art/" + name, bytes);
}

QString AssetProject::objModel(const QString& name, const QByteArray& geometry, QSize textureSize) const {
    picture("skin.png", textureSize);
    // The wanted material comes second and names its texture by a Windows path, while the picture
    // itself lies beside the model.
    artFile("skin.mtl", "newmtl other\nmap_Kd other.png\nnewmtl skin\nmap_Kd C:\\work\\skin.png\n");
    const QByteArray triangle = "v 10 20 30\nv 60 70 80\nv 0 0 100\nvt 0.25  0.75\nf 1/1  2/1 3/1\n";
    return artFile(name, "mtllib skin.mtl\nusemtl skin\n" + (geometry.isEmpty() ? triangle : geometry));
}

QStringList AssetProject::baseFiles() const {
    const QString prefix = "project/main/";
    QStringList files;
    for (const std::string& file : folder.files()) {
        // A file "project/main/a/b.png" is listed as "a/b.png".
        if (const QString path = QString::fromStdString(file); path.startsWith(prefix) && !path.contains(".vova"))
            files << path.mid(prefix.size());
    }
    files.sort();
    return files;
}

std::unique_ptr<XmlElement> AssetProject::storedBase() const {
    return parseXml(folder.read("project/main/main.vova"));
}

QStringList AssetProject::rows(const char* query) const {
    Result<sql::Database> database = openViewerDatabase(toPath(folder / "project"));
    Result<sql::Statement> statement = database->prepare(query);
    QStringList found;
    while (statement && statement->next()) {
        QStringList columns;
        for (int column = 0; column < statement->columnCount(); ++column)
            columns << QString::fromStdString(statement->text(column));
        found << columns.join(' ');
    }
    // A query that cannot be prepared gives its reason as the single row, which a failing
    // comparison then prints.
    return statement ? found : QStringList(reasonOf(statement));
}

QString attributesOf(const XmlElement& element, const QString& names) {
    QStringList pairs;
    for (const QString& name : names.split(' '))
        pairs << name + '=' + element.attribute(name, "-");
    return pairs.join(' ');
}

} // namespace tessarine::test
