#pragma once

#include "levelcomposer/editors/EditorServices.h"

namespace tessarine::level {

class ObjectEditorDialogs;

/// Makes the editor of every kind of special data known.
void registerSpecialEditors(ObjectEditorDialogs& editors, const EditorServices& services);

} // namespace tessarine::level
