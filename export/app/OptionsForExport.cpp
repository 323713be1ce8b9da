/*
 * Loads and stores Export's preferences, opening the program's settings anew for each call.
 */
#include "export/app/OptionsForExport.h"

#include "common/environment/Programs.h"

namespace tessarine::exporting {

namespace {

constexpr char kSkipErrorsKey[] = "skip_error";

} // namespace

OptionsForExport OptionsForExport::readOptionsForExport() {
    OptionsForExport options;
    // The member's default serves as the fallback, so skipErrors stays true until a value has been
    // stored.
    options.skipErrors = openSettings(Program::Export)->value(kSkipErrorsKey, options.skipErrors).toBool();
    return options;
}

void OptionsForExport::writeOptionsForExport() const {
    openSettings(Program::Export)->setValue(kSkipErrorsKey, skipErrors);
}

} // namespace tessarine::exporting
