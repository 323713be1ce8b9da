#pragma once

namespace tessarine::exporting {

/// The Export program's own preferences.
struct OptionsForExport {
    [[nodiscard]] static OptionsForExport readOptionsForExport();
    void writeOptionsForExport() const;

    /// The reports of an export go to its log alone.
    bool skipErrors = true;
};

} // namespace tessarine::exporting
