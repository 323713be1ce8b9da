#pragma once

#include "viewer/core/GObject.h"
#include "viewer/widgets/basic/text/TextLayout.h"

namespace tessarine::viewer {

/// A cell's own copy of a template object, as a started child of the table. The template itself is hidden. Null when
/// there is no such template, or when it would hold itself without end.
[[nodiscard]] GObject* createFromTemplate(GObject& table, int templateId);
/// Hides the template that an item, if any, was copied from.
void hideTemplateOf(const GObject* item);
/// These act on the first text and the first image below the item.
void setTemplateText(GObject& item, std::string_view text, Marks marks = Marks::All);
void setTemplateImage(GObject& item, int image);

} // namespace tessarine::viewer
