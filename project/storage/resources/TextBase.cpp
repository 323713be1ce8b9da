/*
 * Reads the texts and languages of a texts base. `TextBase::read` walks the list of texts and lets
 * `readText` condense each into one name, one shown text and the ids of its images and voices.
 * Texts are added to those present, while a list of languages replaces the old one.
 */
#include "project/storage/resources/TextBase.h"

#include "project/model/Messages.h"
#include "project/model/ValueCodec.h"

namespace tessarine::level {

namespace {

TextInfo readText(const XmlElement& record, const QString& shownLanguage) {
    TextInfo info{.name = record.attribute("n"), .imageIds = idListFromText(record.attribute("rid"))};
    const QStringList imageSlots = record.attribute("tps").split(',');
    // Runs over the ids, so both lists end up equally long: an image without a slot in "tps" gets
    // slot 0, and surplus slots are ignored.
    for (int i = 0; i < info.imageIds.size(); ++i)
        info.imageSlots << imageSlots.value(i).toInt();

    for (const XmlElement* language : record.children("l")) {
        // Comes before the `continue` below, so that voices of languages that are not shown count
        // as well.
        info.soundIds << idListFromText(language->attribute("r"));
        const XmlElement* field = language->child("c");
        // The first text found is kept until the shown language turns up. With "Ja" for de and
        // then "Yes" for en, showing en gives "Yes" and showing fr gives "Ja".
        if (!field || (!info.text.isEmpty() && language->attribute("n") != shownLanguage))
            continue;
        // "v" has an Arabic text as it is drawn, and "o" as it was typed.
        const QString typed = field->attribute("o");
        info.text = typed.isEmpty() ? field->attribute("v") : typed;
    }
    return info;
}

} // namespace

QStringList TextBase::read(const XmlElement& root, const QString& shownLanguage) {
    nextId = root.intAttribute("iid");
    if (const XmlElement* list = root.child("ls")) {
        // Cleared only when the file has a list; otherwise the languages read before remain.
        languages.clear();
        for (const XmlElement* language : list->children("l"))
            languages.append({language->attribute("n"), language->attribute("e") == "1"});
    }
    QStringList problems;
    if (const XmlElement* list = root.child("ts")) {
        for (const XmlElement* record : list->children("t")) {
            // The first text of an id stays, and the later one is not even parsed.
            if (const int id = record->intAttribute("iid"); texts.contains(id))
                problems << message(Message::DoubleTextId).arg(id);
            else
                texts.insert(id, readText(*record, shownLanguage));
        }
    }
    return problems;
}

} // namespace tessarine::level
