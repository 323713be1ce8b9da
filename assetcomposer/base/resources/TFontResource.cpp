/*
 * Keeps a font's id and size coefficients in step with its XML element. The default coefficient is
 * an attribute of the element itself; the others get a child element each, with the locale's name
 * and value. A new id passes from changeFontId, which compares it with the project's other fonts,
 * to setFontId, which stores it.
 */
#include "assetcomposer/base/resources/TFontResource.h"

#include "assetcomposer/base/TProject.h"
#include "assetcomposer/base/TRootBase.h"

#include <QSet>

namespace tessarine::assets {

namespace {

constexpr char kDefaultKey[] = "koef";
constexpr char kLocalePrefix[] = "koef_";

} // namespace

void TFontResource::setFontId(int id) {
    // The element is written in either case, but a save is requested only when the id differs from
    // the former one.
    const bool changed = std::exchange(m_fontId, id) != id;
    writeXml();
    if (changed)
        rootBase().autoSave();
}

bool TFontResource::changeFontId(int id) {
    for (const TFontResource* font : project().all<TFontResource>()) {
        if (font != this && font->fontId() == id) {
            context().prompts.critical(
                "Wrong font id",
                QString("Font with id:%1 already exist! \n Existing font objID: %2").arg(id).arg(font->id()));
            return false;
        }
    }
    setFontId(id);
    return true;
}

void TFontResource::applyCoefficients(const Coefficients& values) {
    m_coefficients = values;
    save();
}

QString TFontResource::iconName() const {
    return suffix() == "ttf" ? "font" : "";
}

void TFontResource::readXml(XmlElement& element) {
    TFileResource::readXml(element);
    m_fontId = element.intAttribute("fntid");
    if (element.hasAttribute("koef"))
        m_coefficients.insert(kDefaultKey, element.doubleAttribute("koef"));
    // A child named fr with koef 1.2 becomes the entry koef_fr with 1.2; writeXml takes the prefix
    // off again.
    for (const auto& locale : element.children())
        m_coefficients.insert(kLocalePrefix + locale->attribute("name"), locale->doubleAttribute("koef"));
}

void TFontResource::writeXml() {
    TFileResource::writeXml();
    node().setAttribute("fntid", m_fontId);
    // The loop below appends the children anew, so without this a second write would repeat the
    // locales.
    node().removeChildren();
    for (auto entry = m_coefficients.cbegin(); entry != m_coefficients.cend(); ++entry) {
        XmlElement* holder = &node();
        if (entry.key() != kDefaultKey) {
            holder = &node().append("locale");
            holder->setAttribute("name", QString(entry.key()).remove(kLocalePrefix));
        }
        holder->setAttribute("koef", QString::number(entry.value()));
    }
}

void TFontResource::OnDelete(Files files) {
    TFileResource::OnDelete(files);
    logDeletion("TFontResource", fileName());
}

int freeFontId(TProject& project, int wanted) {
    QSet<int> taken;
    for (const TFontResource* font : project.all<TFontResource>())
        taken << font->fontId();
    if (!taken.contains(wanted))
        return wanted;
    // Ids are tried upwards from 0, so a gap is filled first: with 0, 1 and 3 taken, a wanted 3
    // gives 2.
    int id = 0;
    while (taken.contains(id))
        ++id;
    return id;
}

} // namespace tessarine::assets
