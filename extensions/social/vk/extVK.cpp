#include "extensions/social/vk/extVK.h"

#include "extensions/glue/java/Calls.h"
#include "extensions/social/SocialNatives.h"

using namespace tessarine::extensions;

namespace {

constexpr Name kClass = "com/ideaworks3d/marmalade/extVK/extVK";

void authorize(const char** permissions, int count) {
    callJava<"extVKAutorize">(TextList{permissions, count});
}

} // namespace

void RegisterExt(s3eEdkExternalFuncsT funcs) {
    const extVKFunctions table{
        registerCallback,
        unregisterCallback,
        authorize,
        forward<"extVKCheckInitURL">,
        forward<"extVKInitSDK">,
        forward<"extVKSendRequest">,
        forward<"extVKLogout">,
    };
    registerBridge(
        funcs, {"extVK", 0x58C66625, EXT_VK_CALLBACK_MAX, "VK"}, table,
        {.javaClass = kClass.text,
         .instanceField = "sInstance",
         .natives = {textNative<EXT_VK_AUTORIZE_CB>("extVKRequestCallback"),
                     responseNative<EXT_VK_REQUEST_CB, kClass + "$extVKResponse">("extVKGiftRequestCallback"),
                     textNative<EXT_VK_INFO_REQUEST_CB>("extVKInfoRequestCallback"),
                     textNative<EXT_VK_INFO_REQUEST_ERROR_CB>("extVKInfoRequestErrorCallback")},
         .traces = {kTestChannelRefusal, {InitStep::Succeeded, "VK init success"}},
         .terminate = releaseInstance});
}
