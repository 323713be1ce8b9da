#pragma once

// The texts of a build.

#include "common/formats/xml/XmlElement.h"
#include "export/assets/state/ExportContext.h"

namespace tessarine::exporting {

inline constexpr char kTextBaseName[] = "text";

/// Where a layout's folder has its texts; empty for that folder itself.
[[nodiscard]] QString textsFolderName(const ExportSettings& settings);

/// Gives a layout's folder the texts: all of them as XML and SQLite, or the selected ones as XML and JSON.
[[nodiscard]] bool copyTexts(ExportContext& context, const QString& targetFolder);
/// Copies the SQLite file of all texts. The user may go on without one that was never written.
[[nodiscard]] bool copyTextsDatabase(ExportContext& context, const QString& targetFolder);

enum class SystemTexts { Included, SelectedOnly };

/// The project's texts file with only the selected texts. Null when it cannot be read, which is reported.
[[nodiscard]] std::unique_ptr<XmlElement> readSelectedTexts(ExportContext& context, SystemTexts systemTexts);

} // namespace tessarine::exporting
