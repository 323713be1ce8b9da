// Writes the object catalogue as a Markdown page: object_reference CATALOGUE PAGE

#include "common/files/qt/QtFiles.h"
#include "common/formats/xml/XmlText.h"

#include <QMap>
#include <QSet>

using namespace tessarine;

namespace {

QString cell(QString text) {
    return text.replace('|', "\\|").replace('<', "\\<");
}

void appendRows(QString& page, const XmlElement& owner, const QString& path, const QSet<QString>& skipped) {
    for (const XmlElement* property : owner.children("property")) {
        const QString id = property->attribute("id");
        if (skipped.contains(id))
            continue;
        QString meaning = property->attribute("hint");
        if (property->attribute("type") == "enum")
            meaning += ' ' + property->attribute("regexp").replace(',', ", ");
        page +=
            QString("| `%1` | %2 | %3 | %4 |\n")
                .arg(path + id, cell(property->attribute("name")), cell(property->attribute("value")), cell(meaning));
        appendRows(page, *property, path + id + '.', {});
    }
}

QString section(const QString& title, const XmlElement& type, const QSet<QString>& skipped = {}) {
    QString rows;
    appendRows(rows, type, {}, skipped);
    const QString table = rows.isEmpty() ? QString("Nothing but the common properties.\n")
                                         : "| Parameter | Caption | Default | Meaning |\n|---|---|---|---|\n" + rows;
    const QString purpose = type.attribute("hint");
    return "\n### " + title + "\n\n" + (purpose.isEmpty() ? purpose : purpose + "\n\n") + table;
}

QSet<QString> idsOf(const XmlElement& type) {
    QSet<QString> ids;
    for (const XmlElement* property : type.children("property"))
        ids << property->attribute("id");
    return ids;
}

QString referencePage(XmlElement& types) {
    const XmlElement& objects = types.ensureChild("objects");
    const XmlElement& image = *objects.child("image");
    QSet<QString> common = idsOf(image);
    for (const auto& type : objects.children())
        common &= idsOf(*type);

    QString page = "# Object types\n\nA dot in a parameter's name stands for a block that can be added.\n";
    page += section("Screens", types.ensureChild("screens").ensureChild("scr"));
    page += section("Scenes", types.ensureChild("stages").ensureChild("stg"));
    page += section("Every object", image, idsOf(image) - common);
    QMap<QString, QString> groups;
    for (const auto& type : objects.children())
        groups[type->attribute("group", "Other")] += section(type->name(), *type, common);
    for (auto group = groups.cbegin(); group != groups.cend(); ++group)
        page += "\n## " + group.key() + '\n' + group.value();
    return page;
}

Status writeReference(const QString& cataloguePath, const QString& pagePath) {
    const auto catalogue = readXmlFile(cataloguePath);
    if (!catalogue)
        return catalogue.failure();
    XmlElement& types = (*catalogue)->ensureChild("types");
    if (!types.ensureChild("objects").child("image"))
        return failure(cataloguePath + " is no object catalogue");
    return writeFile(pagePath, referencePage(types).toUtf8(), Durability::Derived);
}

} // namespace

int main(int argc, char** argv) {
    const Status written =
        argc == 3 ? writeReference(argv[1], argv[2]) : Failure{"Usage: object_reference CATALOGUE PAGE"};
    if (!written)
        qCritical("%s", written.reason().c_str());
    return written ? EXIT_SUCCESS : EXIT_FAILURE;
}
