/*
 * Makes copies of template objects for a table's cells and fills in their text and image. Each
 * copy carries the id of its original as a parameter, which serves both to find the template again
 * and to detect a template that contains itself.
 */
#include "viewer/widgets/table/cells/TemplateItem.h"

#include "viewer/core/scene/Cloning.h"
#include "viewer/widgets/basic/GImage.h"
#include "viewer/widgets/basic/text/GText.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

constexpr std::string_view kTemplateKey = "cellTemplate";

// Walks up from the object and stops at the original or at a copy of it, so a table inside its own
// template gets no further copy.
bool isInside(const GObject* object, const GObject& original) {
    for (; object; object = object->parent()) {
        if (object == &original || object->getParamInt(kTemplateKey, kNoId) == original.id())
            return true;
    }
    return false;
}

} // namespace

GObject* createFromTemplate(GObject& table, int templateId) {
    GObject* original = table.getObject(templateId);
    if (!original || original->getType() == TypeCode::Stage || original->getType() == TypeCode::Screen ||
        isInside(&table, *original))
        return nullptr;
    original->visible = false;
    GObject* item = cloneTemplate(*original);
    if (!item)
        return nullptr;
    // Marked before it starts, so that a table inside the copy can find the mark among its
    // parents.
    item->params().setValueInt(kTemplateKey, original->id());
    table.addChild(*item);
    item->ensureInit().start();
    return item;
}

void hideTemplateOf(const GObject* item) {
    if (GObject* original = item ? item->getParamObject(kTemplateKey) : nullptr)
        original->visible = false;
}

void setTemplateText(GObject& item, std::string_view text, Marks marks) {
    if (const auto texts = item.findByType<GText>(); !texts.empty())
        texts.front()->setText(text, marks);
}

void setTemplateImage(GObject& item, int image) {
    if (const auto images = item.findByType<GImage>(); !images.empty()) {
        // The parameter and the clip are set together so that both name the same image.
        images.front()->setParamInt("res", image);
        images.front()->clip.setRes(image);
    }
}

} // namespace tessarine::viewer
