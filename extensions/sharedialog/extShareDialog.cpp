#include "extensions/sharedialog/extShareDialog.h"

#include "extensions/glue/java/Calls.h"

using namespace tessarine::extensions;

namespace {

// Hosts are given these two different counts of notifications.
constexpr int kCountForRegistering = 1;
constexpr int kCountForUnregistering = 2;

s3eResult unregister(extShareDialogCallback notification, s3eCallback callback) {
    return s3eEdkCallbacksUnRegister(notification, callback, nullptr, kCountForUnregistering);
}

void showShareDialog(const char* picture, const char* firstText, const char* secondText) {
    trace("SHAREDIALOG ShowShareDialog");
    callJava<"showShareDialog">(picture, firstText, secondText);
    trace("SHAREDIALOG ShowShareDialog success");
}

} // namespace

void RegisterExt(s3eEdkExternalFuncsT funcs) {
    const extShareDialogFunctions table{registerCallback, unregister, showShareDialog};
    registerBridge(funcs, {"extShareDialog", 0x2BE07CBA, kCountForRegistering, "SHAREDIALOG"}, table,
                   {.javaClass = "com/tarvelmont/extensions/extShareDialog/extShareDialog",
                    .traces = {{InitStep::Begun, "SHAREDIALOG init starts"},
                               {InitStep::Begun, "SHAREDIALOG Getting the extension class"},
                               {InitStep::ClassFound, "SHAREDIALOG Getting the Constructor"},
                               {InitStep::WayToInstanceFound, "SHAREDIALOG Getting the Obj"},
                               {InitStep::InstanceFound, "SHAREDIALOG Getting the all methods"},
                               {InitStep::Succeeded, "SHAREDIALOG init success"}},
                    .terminate = [] { trace("SHAREDIALOG terminate"); }});
}
