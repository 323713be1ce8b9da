#include "extensions/social/viber/extViber.h"

#include "extensions/glue/java/Calls.h"
#include "extensions/social/SocialNatives.h"

using namespace tessarine::extensions;

namespace {

constexpr Name kClass = "com/ideaworks3d/marmalade/extViber/extViber";

} // namespace

void RegisterExt(s3eEdkExternalFuncsT funcs) {
    const extViberFunctions table{
        registerCallback,
        unregisterCallback,
        forward<"extViberAutorize">,
        forward<"extViberCheckInitURL">,
    };
    registerBridge(
        funcs, {"extViber", 0xE74B9AA8, EXT_VIBER_CALLBACK_MAX, "VIBER"}, table,
        {.javaClass = kClass.text,
         .instanceField = "sInstance",
         .natives = {textNative<EXT_VIBER_AUTORIZE_CB>("extViberRequestCallback"),
                     responseNative<EXT_VIBER_REQUEST_CB, kClass + "$extViberResponse">("extViberGiftRequestCallback")},
         .traces = {kTestChannelRefusal, {InitStep::Succeeded, "VIBER init success"}},
         .terminate = releaseInstance});
}
