/*
 * Lets the game drive web views that live in Java, and turns Java's loading events into callbacks
 * for the view concerned. Calls on a view check their arguments and pass Java its number; the
 * natives end in report, which enqueues the callback. Both directions share registeredUrl:
 * navigate and createModal must store the address before they call Java, so that reportLoading
 * does not offer the game its own request.
 */
#include "extensions/webview/extWebView.h"

#include "extensions/glue/java/Calls.h"
#include "extensions/glue/java/Natives.h"
#include <mutex>

using namespace tessarine::extensions;

namespace {

/// The address that the game has asked for last, in any view. Java's thread reads it too.
class RegisteredUrl {
public:
    void set(Text url) {
        const std::lock_guard lock(m_mutex);
        m_url = std::move(url);
    }
    // No address is held before the first set and after the bridge has ended. The first test is
    // needed then: two empty optionals compare equal, so a missing address from Java would count
    // as asked for.
    [[nodiscard]] bool is(const Text& url) {
        const std::lock_guard lock(m_mutex);
        return m_url && m_url == url;
    }

private:
    std::mutex m_mutex;
    Text m_url;
} registeredUrl;

// A handle is Java's number for the view.
extWebView* viewOf(jint number) {
    // The pointer is only a number and is not dereferenced. Java's 0 becomes a null handle, which
    // onView refuses.
    return reinterpret_cast<extWebView*>(std::intptr_t{number});
}

jint numberOf(const extWebView* view) {
    return static_cast<jint>(reinterpret_cast<std::intptr_t>(view));
}

s3eResult fail(extWebViewError error = EXT_WEBVIEW_ERR_PARAM) {
    s3eEdkErrorSet(error);
    return S3E_RESULT_ERROR;
}

// A text goes out with its terminator, so "abc" has size 4; a missing one is null with size 0.
void report(extWebViewCallback notification, extWebView* view, const char* line, const Text& text) {
    const char* data = text ? text->c_str() : nullptr;
    trace("%s %s", line, printable(data));
    s3eEdkCallbacksEnqueue({notification, data, text ? text->size() + 1 : 0, view});
}

/// Whether the game takes the address over, so that Java does not load it.
bool reportLoading(extWebView* view, const Text& url) {
    // After navigate to A, a load of A reports only the start and answers false. A load of B, with
    // an override callback registered for the view, reports the override, then the start, and
    // answers true.
    const bool isOffered =
        s3eEdkCallbacksIsRegistered(EXT_WEBVIEW_OVERRIDE_URL_NAVIGATION, view) && !registeredUrl.is(url);
    if (isOffered)
        report(EXT_WEBVIEW_OVERRIDE_URL_NAVIGATION, view,
               "extWebViewLoading calling registered callback with url:", url);
    const bool isCustom = url && url->starts_with("s3e://");
    if (isCustom)
        report(EXT_WEBVIEW_CUSTOM_URL_LOADING, view, "extWebViewLoading loading custom url:", url);
    else
        report(EXT_WEBVIEW_STARTED_LOADING, view, "extWebViewLoading:", url);
    return isOffered || isCustom;
}

jboolean onLoading(Jni jni, jint view, jstring url) {
    return reportLoading(viewOf(view), jni.text(url));
}

jboolean onLoaded(Jni jni, jint view, jstring url) {
    report(EXT_WEBVIEW_FINISHED_LOADING, viewOf(view), "extWebViewLoaded", jni.text(url));
    return JNI_TRUE;
}

void onFailed(Jni jni, jint view, jstring url) {
    report(EXT_WEBVIEW_FAILED_LOADING, viewOf(view), "extWebViewFailed", jni.text(url));
}

void onExec(Jni jni, jint view, jstring text) {
    report(EXT_WEBVIEW_FROM_JAVASCRIPT, viewOf(view), "extWebViewExec", jni.text(text));
}

extWebView* create(s3eBool transparent) {
    return viewOf(callJava<"extWebViewCreate", jint>(transparent));
}

// The signature of the slot decides More: it is empty for Release, while place passes four ints. A
// null view sets EXT_WEBVIEW_ERR_PARAM without a call to Java.
template <Name name, typename... More>
s3eResult onView(extWebView* view, More... more) {
    return view ? callJava<name, s3eResult>(numberOf(view), more...) : fail();
}

s3eResult navigate(extWebView* view, const char* url) {
    if (!view || !url)
        return fail();
    trace("extWebViewNavigate_platform %s", url);
    registeredUrl.set(url);
    // The address was stored just above, so this reports a start or a custom address and offers no
    // override.
    reportLoading(view, url);
    return onView<"extWebViewNavigate">(view, url);
}

s3eResult navigateCmd(const extWebView* view, extWebViewNavigationCommand) {
    // The view only decides which error is set; the command is refused either way.
    return view ? fail(EXT_WEBVIEW_ERR_UNSUPPORTED) : fail();
}

s3eResult createModal(const char* url) {
    if (!url)
        return fail();
    // No load is reported here, unlike in navigate: there is no handle to report it for.
    registeredUrl.set(url);
    return callJava<"extWebViewCreateModal", s3eResult>(url);
}

s3eResult registerForView(extWebViewCallback notification, extWebViewCallbackFn callback, void* userData,
                          extWebView* view) {
    return s3eEdkCallbacksRegisterSpecific(notification, asCallback<s3eEdkCallbackSpecific>(callback), userData, view);
}

s3eResult unregisterForView(extWebViewCallback notification, extWebViewCallbackFn callback, extWebView* view) {
    return s3eEdkCallbacksUnRegister(notification, asCallback<s3eCallback>(callback), view);
}

// Serves both Show and Resize. The flags of Show are taken to fit its slot and go no further.
template <Name name, typename... Flags>
s3eResult place(extWebView* view, int x, int y, int w, int h, Flags...) {
    // One negative value refuses the whole rectangle: -1, 0, 100, 100 has the minimum -1 and
    // fails, while 0, 0, 0, 0 passes.
    if (std::min({x, y, w, h}) >= 0)
        return onView<name>(view, x, y, w, h);
    trace("Bad coordinates for webview: %d %d %d %d", x, y, w, h);
    return fail();
}

s3eResult sendJavaScript(extWebView* view, const char* script) {
    if (!view || !script)
        return fail();
    trace("extWebViewSendJavaScript_platform %s", script);
    return onView<"extWebViewSendJavaScript">(view, script);
}

int32 getProperty(extWebView* view, extWebViewHandleProperty property) {
    // Refuses before Java is asked, and sets no error code: EXT_WEBVIEW_URL, which is 15, simply
    // gives -1.
    if (property < EXT_WEBVIEW_WIDTH || property > EXT_WEBVIEW_TOP)
        return -1;
    const int32 value = callJava<"extWebViewGetHandleProperty", int32>(numberOf(view), property);
    trace("extWebViewGetHandleProperty_platform property: %d value: %d", property, value);
    return value;
}

int32 setProperty(extWebView* view, extWebViewHandleProperty property, int value) {
    const auto result = callJava<"extWebViewSetHandleProperty", IntOrMinusOne>(numberOf(view), property, value);
    trace("extWebViewSetHandleProperty_platform Set property: %d with value: %d", property, value);
    return static_cast<int32>(result);
}

s3eResult setInt(extWebView* view, extWebViewHandleProperty property, int value) {
    // Only -1 counts as a failure; 0 or any other number is a success.
    return setProperty(view, property, value) == -1 ? S3E_RESULT_ERROR : S3E_RESULT_SUCCESS;
}

s3eResult setString(const extWebView*, extWebViewHandleProperty, const char*) {
    return fail(EXT_WEBVIEW_ERR_UNSUPPORTED);
}

} // namespace

void RegisterExt(s3eEdkExternalFuncsT funcs) {
    const extWebViewFunctions table{
        always<nullptr>, // GetErrorString
        lastError,
        create,
        navigate,
        navigateCmd,
        createModal,
        onView<"extWebViewRelease">,
        registerForView,
        unregisterForView,
        onView<"extWebViewHide">,
        place<"extWebViewShow">,
        onView<"extWebViewClearCache">,
        sendJavaScript,
        place<"extWebViewResize">,
        getProperty,
        setProperty,
        getProperty,
        setInt,
        always<nullptr>, // GetString
        setString,
        always<S3E_RESULT_ERROR>, // DevToolsShow
        always<S3E_RESULT_ERROR>, // DevToolsClose
        always<false>,            // IsDevToolsShown
        always<S3E_RESULT_ERROR>, // NotifyCharEvent
        doesNothing,              // Update
    };
    // The terminate hook clears the stored address, so that one from before the end does not keep
    // a later load from being offered to the game.
    registerBridge(funcs, {"extWebView", 0x19E0CCBC, EXT_WEBVIEW_CALLBACK_MAX, "WEBVIEW"}, table,
                   {.javaClass = "com/tarvelmont/extensions/extWebView/extWebView",
                    .natives = {native<onLoading>("extWebViewLoading"), native<onLoaded>("extWebViewLoaded"),
                                native<onFailed>("extWebViewFailed"), native<onExec>("extWebViewExec")},
                    .traces = {{InitStep::Begun, "Initializing web view"},
                               {InitStep::NativesRefused, "Register natives failed"},
                               {InitStep::Succeeded, "extWebView init success"},
                               {InitStep::Failed, "extWebView init failure"},
                               {InitStep::ExceptionLeft, kMethodsMissing}},
                    .terminate = [] { registeredUrl.set(std::nullopt); }});
}
