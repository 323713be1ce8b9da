// Writes the object catalogue and the states of each type as a Markdown page: object_reference CATALOGUE STATES PAGE

#include "common/files/qt/QtFiles.h"
#include "common/formats/xml/XmlText.h"

#include <QMap>
#include <QSet>

using namespace tessarine;

namespace {

const QString kCommonState = "init";
/// What no property panel shows, since it is only ever set while the game runs.
const QString kRunTimeParameter =
    "| `vis` |  | 1 | Whether the object is shown. \"Set parameter\" sets it to 0 or 1. |\n";

// A bare bar would end the table cell and a bare "<" could start an HTML tag, so "a|b" becomes
// "a\|b".
QString cell(QString text) {
    return text.replace('|', "\\|").replace('<', "\\<");
}

// Adds a row for each property and then, by recursion, for those inside it. A named property
// lengthens the path: "speed" inside "move" is listed as `move.speed`. One without a name gets an
// empty first cell and passes its own path on unchanged.
void appendRows(QString& page, const XmlElement& owner, const QString& path, const QSet<QString>& skipped) {
    for (const XmlElement* property : owner.children("property")) {
        const QString id = property->attribute("id");
        if (skipped.contains(id))
            continue;
        QString meaning = property->attribute("hint");
        // For an enum the "regexp" attribute holds the choices, so "left,right" is added to the
        // hint as "left, right".
        if (property->attribute("type") == "enum")
            meaning += ' ' + property->attribute("regexp").replace(',', ", ");
        // Neither a heading nor the button of an editor stands in a file: what they hold lies in the object itself.
        const bool isNamed =
            !id.isEmpty() && (property->children().empty() || !property->attribute("type").endsWith("_editor"));
        // The four texts go into one arg() call, which fills all places in a single pass. With
        // chained calls, a "%2" inside a caption would be taken for a place to fill.
        page += QString("| %1 | %2 | %3 | %4 |\n")
                    .arg(isNamed ? '`' + path + id + '`' : QString(), cell(property->attribute("name")),
                         cell(property->attribute("value")), cell(meaning));
        // The skipped ids count at the top level alone: a nested property is listed even if its id
        // equals a common one.
        appendRows(page, *property, isNamed ? path + id + '.' : path, {});
    }
}

/// The states that a designer can set, without the one that every object has.
QString statesTable(const XmlElement* states) {
    // `states` is null for a type that the states file does not mention. Then, or when "init" is
    // the sole state, the result is empty and the page gets no table heading.
    QString rows;
    for (const XmlElement* state : states ? states->children("state") : std::vector<XmlElement*>()) {
        if (state->attribute("name") != kCommonState)
            rows += QString("| `%1` | %2 |\n").arg(state->attribute("name"), cell(state->attribute("hint")));
    }
    return rows.isEmpty() ? rows : "\n| State | What it does |\n|---|---|\n" + rows;
}

/// What a new object of the type begins with beside the defaults.
QString newObject(const XmlElement& type) {
    // Each attribute of "start" is an id with its value: x="5" is shown as `x` 5. Without any, the
    // whole sentence is left out.
    const XmlElement* start = type.child("start");
    QStringList values;
    for (const auto& [id, value] : start ? start->attributes() : std::vector<XmlElement::Attribute>())
        values << '`' + id + "` " + value;
    return values.isEmpty() ? QString() : "\nA new object begins with " + values.join(", ") + ".\n";
}

QString section(const QString& title, const XmlElement& type, const QSet<QString>& skipped = {}) {
    QString rows;
    appendRows(rows, type, {}, skipped);
    const QString table = rows.isEmpty() ? QString("Nothing but the common properties.\n")
                                         : "| Parameter | Caption | Default | Meaning |\n|---|---|---|---|\n" + rows;
    const QString purpose = type.attribute("hint");
    return "\n### " + title + "\n\n" + (purpose.isEmpty() ? purpose : purpose + "\n\n") + table;
}

// Takes the top level only, which is also the level where appendRows() compares ids.
QSet<QString> idsOf(const XmlElement& type) {
    QSet<QString> ids;
    for (const XmlElement* property : type.children("property"))
        ids << property->attribute("id");
    return ids;
}

// Parameters that all types share are described once. If "image" has x, y and file, and the one
// other type has x, y and text, the common set is x and y: "Every object" leaves out file, and
// each type's own section leaves out x and y. The caller must have checked that "image" exists,
// since it is dereferenced here.
QString referencePage(XmlElement& types, const XmlElement& states) {
    const XmlElement& objects = types.ensureChild("objects");
    const XmlElement& image = *objects.child("image");
    QSet<QString> common = idsOf(image);
    for (const auto& type : objects.children())
        common &= idsOf(*type);

    QString page = "# Object types\n\nA dot in a parameter's name stands for a block that can be added.\n";
    page += section("Screens", types.ensureChild("screens").ensureChild("scr"));
    page += section("Scenes", types.ensureChild("stages").ensureChild("stg"));
    // A section ends with its table, so the extra row joins that table. Any text or blank line
    // between them would cut it off.
    page += section("Every object", image, idsOf(image) - common) + kRunTimeParameter;
    page += "\nEvery object also has the state `" + kCommonState + "`, which makes it read its parameters anew.\n";
    // QMap sorts the groups by name, while the types in a group keep the order of the catalogue.
    // Types that name no group gather under "Other".
    QMap<QString, QString> groups;
    for (const auto& type : objects.children())
        groups[type->attribute("group", "Other")] +=
            section(type->name(), *type, common) + newObject(*type) + statesTable(states.child(type->name()));
    for (auto group = groups.cbegin(); group != groups.cend(); ++group)
        page += "\n## " + group.key() + '\n' + group.value();
    return page;
}

Status writeReference(const QString& cataloguePath, const QString& statesPath, const QString& pagePath) {
    const auto catalogue = readXmlFile(cataloguePath);
    const auto states = readXmlFile(statesPath);
    if (!catalogue || !states)
        return catalogue ? states.failure() : catalogue.failure();
    XmlElement& types = (*catalogue)->ensureChild("types");
    // referencePage() relies on this check when it dereferences "image".
    if (!types.ensureChild("objects").child("image"))
        return failure(cataloguePath + " is no object catalogue");
    return writeFile(pagePath, referencePage(types, **states).toUtf8(), Durability::Derived);
}

} // namespace

int main(int argc, char** argv) {
    const Status written = argc == 4 ? writeReference(argv[1], argv[2], argv[3])
                                     : Failure{"Usage: object_reference CATALOGUE STATES PAGE"};
    // The reason is passed as an argument to "%s", so a percent sign in a path is not read as a
    // format.
    if (!written)
        qCritical("%s", written.reason().c_str());
    return written ? EXIT_SUCCESS : EXIT_FAILURE;
}
