#pragma once

// The file dialogs that several commands share. An empty answer means that the choice was cancelled.

#include "common/environment/FileChooser.h"

#include <QObject>

namespace tessarine::texts {

[[nodiscard]] inline QString openTextsTitle() {
    return QObject::tr("Open Texts File");
}

[[nodiscard]] inline QString textsFilter() {
    return QObject::tr("Texts xml files (*.xml)");
}

[[nodiscard]] inline QString textsFileToOpen(FileChooser& files) {
    return files.openFile(openTextsTitle(), {}, textsFilter());
}

[[nodiscard]] inline QString textsFileToSave(FileChooser& files, const QString& start = {}) {
    return files.saveFile(QObject::tr("Save Texts File"), start, textsFilter());
}

[[nodiscard]] inline QString resourceFileToOpen(FileChooser& files, const QString& title = openTextsTitle()) {
    return files.openFile(title, {}, QObject::tr("Texts vova files (*.vova)"));
}

} // namespace tessarine::texts
