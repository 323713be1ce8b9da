/*
 * Follows the references between an artist's model files, from the model to its material and from
 * there to the texture, and reads the geometry into block trees. An ".obj" file and a group take
 * separate branches but end in the same types: materialOf gives the Material that textureOf needs,
 * and readGeometry gives "CIwModel" blocks for both. Names written in the files are resolved
 * through besides, relative to the file that holds them. Problems with the geometry are shown
 * through the prompts, while a missing material or texture just gives an empty result.
 */
#include "assetcomposer/base/models/ModelFiles.h"

#include "assetcomposer/base/models/TGeoModel.h"
#include "common/files/OtherComputers.h"
#include "common/files/qt/OldText.h"
#include "common/files/qt/QtFiles.h"

#include <QDir>
#include <QFileInfo>
#include <QRegularExpression>

#include <algorithm>
#include <cstdio>

namespace tessarine::assets {

namespace {

constexpr char kNormalizationText[] =
    "Normalization of this object is broken. The object must be inscribed in a cube with dimensions of 100x100x100. "
    "Refer to the artist to re-arrange the object. If you want, we can normalize the object automatically, but then "
    "the integrity can be broken.";

QString pathText(const QByteArray& written) {
    return oldText(written).replace('\\', '/');
}

/// The path that a file names, taken from that file's folder. What would lie on another computer is looked for there.
QString besides(const QString& file, const QByteArray& written) {
    // An absolute path passes through filePath unchanged, and cleanPath folds any ".." before the
    // path is checked.
    const QDir folder = QFileInfo(file).dir();
    const QString path = QDir::cleanPath(folder.filePath(pathText(written)));
    return checkComputer(toPath(folder.path()), toPath(path)) ? path : folder.filePath(QFileInfo(path).fileName());
}

// A file that cannot be read gives a single empty line, so the loops over the result simply find
// nothing.
QByteArrayList linesOf(const QString& path) {
    return readModelFile(path).value_or(QByteArray()).split('\n');
}

/// What stands behind a line's keyword: a name, which may have blanks in it.
QByteArray nameIn(const QByteArray& line) {
    // The trim puts the keyword at the front, so cutting off its length leaves the name: "usemtl
    // dark wood" gives "dark wood", with the inner blank kept.
    return line.trimmed().mid(fieldsOf(line).front().size()).trimmed();
}

// The search for the keyword anywhere is a quick filter; the first word decides. A line such as "#
// mtllib old.mtl" is therefore passed over, its first word being "#".
QByteArray firstName(const QByteArrayList& lines, const char* keyword) {
    for (const QByteArray& line : lines) {
        if (line.contains(keyword) && fieldsOf(line).front() == keyword)
            return nameIn(line);
    }
    return {};
}

/// The file in the value of a "map_Kd", which may begin with options such as "-s 1 1 1".
QByteArray withoutOptions(const QByteArray& value) {
    // Takes an option word, the numbers or on/off words after it, and repeats. In "-s 1 1 1
    // wood.png" it matches up to the last blank, because "wood.png" is no number, and the file
    // name remains.
    static const QRegularExpression options(R"(^(-\w+\s+((on|off|[-+\d.eE]+)\s+)*)+)");
    return oldText(value).remove(options).toUtf8();
}

/// The "map_Kd" of the named material, else the file's first.
QByteArray diffuseMap(const Material& material) {
    // The file is walked once with the latest "newmtl" in mind. For the material "wood", a map
    // under "newmtl metal" is skipped and the one under "newmtl wood" is returned.
    const QByteArrayList lines = linesOf(material.file);
    QByteArray current;
    for (const QByteArray& line : lines) {
        const QByteArrayList fields = fieldsOf(line);
        if (fields.front() == "newmtl")
            current = nameIn(line);
        else if (fields.front() == "map_Kd" && current == material.name)
            return nameIn(line);
    }
    return firstName(lines, "map_Kd");
}

void reportUnreadable(Prompts& prompts, const QString& path, const QString& reason) {
    prompts.critical("Error", QString("The model %1 was not added.\n%2").arg(path, reason));
}

void printGeoFailure(const QString& path) {
    std::printf("Error load geo file %s", qUtf8Printable(path));
}

std::optional<TGeoParser> loadObj(const QString& path, Prompts& prompts) {
    const std::optional<QByteArray> text = readModelFile(path);
    if (!text) {
        reportUnreadable(prompts, path, "The file is empty or cannot be read.");
        return std::nullopt;
    }
    TGeoModel model;
    // The text is judged before the user is asked anything, so the question about normalising
    // comes up only for a model that can be used.
    switch (model.read(*text)) {
    case TGeoModel::Outcome::WrongCornerCount:
        prompts.warn("Wrong vertix number", "Vertix number more than 4");
        return std::nullopt;
    case TGeoModel::Outcome::CornerWithoutTexture:
        reportUnreadable(prompts, path, "A face has a corner without texture coordinates.");
        return std::nullopt;
    case TGeoModel::Outcome::Read:
        break;
    }
    // Must come before toBlocks, which copies the vertices as they are at that moment. Any answer
    // but Apply drops the model.
    if (!model.isNormalized()) {
        if (prompts.ask({Severity::Warning, "Normalization warning", kNormalizationText, Answer::Apply | Answer::Cancel,
                         Answer::Apply}) != Answer::Apply)
            return std::nullopt;
        model.normalize();
    }
    return model.toBlocks();
}

std::optional<ModelGeometry> readGroup(const QString& path, Prompts& prompts) {
    ModelGeometry geometry;
    // An unreadable file marks the geometry as incomplete and the others are still read. A
    // readable file with another kind of block is left out without affecting that mark.
    for (const QString& file : partsOf(path, ModelFormat::Group)) {
        std::optional<TGeoParser> part = TGeoParser::loadFile(file);
        if (!part) {
            printGeoFailure(file);
            geometry.complete = false;
        } else if (part->className == "CIwModel") {
            geometry.parts.push_back(*std::move(part));
        }
    }
    // Keeps the promise that there is at least one part, on which ModelDatabase::insertModel
    // relies when it takes the first.
    if (geometry.parts.empty()) {
        reportUnreadable(prompts, path, "The group lists no \".geo\" model that can be read.");
        return std::nullopt;
    }
    return geometry;
}

int wholePart(const QByteArray& number) {
    constexpr double kFarthest = 1e9;
    const double value = number.toDouble();
    // The value is clamped before the cast, because converting a double that an int cannot hold is
    // undefined. Infinity and NaN become 0, as does text that is no number, and a fraction is cut
    // off: 49.9 gives 49.
    return qIsFinite(value) ? static_cast<int>(std::clamp(value, -kFarthest, kFarthest)) : 0;
}

} // namespace

Material materialOf(const QString& modelPath, ModelFormat format) {
    if (format == ModelFormat::Obj) {
        const QByteArrayList lines = linesOf(modelPath);
        const QByteArray written = firstName(lines, "mtllib");
        // Some name several files.
        const QString file = besides(modelPath, written);
        // The whole rest of the line is tried first, since a file name may have blanks. For "a.mtl
        // b.mtl" no such file is likely to exist, and the first word, "a.mtl", is used.
        return {QFileInfo::exists(file) ? file : besides(modelPath, fieldsOf(written).front()),
                firstName(lines, "usemtl")};
    }
    const std::optional<TGeoParser> group = TGeoParser::loadFile(modelPath);
    if (!group || group->strings.empty())
        return {};
    const QByteArray& first = group->strings.front();
    // The material is expected under the name of the first listed file: "models/tree.geo" leads to
    // "models/tree.mtl". The name stays empty, as textureOf does not use it for a group.
    return {besides(modelPath, first.left(first.lastIndexOf('.')) + ".mtl"), {}};
}

QString textureOf(const Material& material, ModelFormat format) {
    if (format == ModelFormat::Obj) {
        const QByteArray written = withoutOptions(diffuseMap(material));
        if (written.isEmpty())
            return {};
        // Exporters write the path of the artist's machine; the file often travels beside the model.
        const QString named = besides(material.file, written);
        return QFileInfo::exists(named) ? named : besides(material.file, QFileInfo(named).fileName().toUtf8());
    }
    if (const std::optional<TGeoParser> block = TGeoParser::loadFile(material.file)) {
        // Only the entries of the outermost block are looked at, and the first match wins.
        for (const auto& [key, value] : block->lines) {
            if (key.contains("texture0"))
                return besides(material.file, value.trimmed());
        }
    }
    return {};
}

QStringList partsOf(const QString& modelPath, ModelFormat format) {
    QStringList parts;
    if (format != ModelFormat::Group)
        return parts;
    const std::optional<TGeoParser> group = TGeoParser::loadFile(modelPath);
    // A group that cannot be loaded gives an empty list, which readGroup then reports to the user.
    if (!group)
        std::printf("Error load file %s", qUtf8Printable(modelPath));
    for (const QByteArray& listed : group ? group->strings : std::vector<QByteArray>()) {
        if (listed.contains(".geo"))
            parts << besides(modelPath, listed);
    }
    return parts;
}

std::optional<ModelGeometry> readGeometry(const QString& modelPath, ModelFormat format, Prompts& prompts) {
    if (format == ModelFormat::Group)
        return readGroup(modelPath, prompts);
    std::optional<TGeoParser> model = loadObj(modelPath, prompts);
    if (!model) {
        printGeoFailure(modelPath);
        return std::nullopt;
    }
    ModelGeometry geometry;
    geometry.parts.push_back(*std::move(model));
    return geometry;
}

std::optional<ModelPivot> readObjPivot(const QString& objPath) {
    const std::optional<QByteArray> text = readModelFile(objPath);
    if (!text)
        return std::nullopt;
    ModelPivot pivot;
    // The loop runs on after a match, so the last complete pivot comment counts. One with fewer
    // than three numbers ends the search and keeps what was found until then, at first the centre.
    for (const QByteArray& line : text->split('\n')) {
        if (!line.contains("#tessarinecreator_pivot"))
            continue;
        const QByteArrayList fields = fieldsOf(line);
        if (fields.size() < 4)
            break;
        pivot = {wholePart(fields[1]), wholePart(fields[2]), wholePart(fields[3])};
    }
    return pivot;
}

} // namespace tessarine::assets
