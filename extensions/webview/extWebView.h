/*
 * Lays down what the host and extWebView.cpp agree on: a table of function pointers, and the
 * numeric codes for notifications, errors, commands and properties. A view is created first; its
 * handle then goes into the calls that act on it and comes back as the first argument of a
 * callback. Calls tell of failure through their result, and some also set an error code.
 */
#pragma once

// Web pages in Android's web views.

#include "extensions/glue/s3eTypes.h"

/// Each comes with an address, or with the text that a page has sent.
enum extWebViewCallback : int32 {
    EXT_WEBVIEW_STARTED_LOADING = 0,
    EXT_WEBVIEW_FINISHED_LOADING = 1,
    EXT_WEBVIEW_FAILED_LOADING = 2,
    EXT_WEBVIEW_CUSTOM_URL_LOADING = 3,
    EXT_WEBVIEW_FROM_JAVASCRIPT = 4,
    EXT_WEBVIEW_CLOSED = 5,
    // Enqueued ahead of the started or custom notification of the same load, and only when the
    // view has a callback for it.
    EXT_WEBVIEW_OVERRIDE_URL_NAVIGATION = 6,
    EXT_WEBVIEW_ON_PAINT = 7,
    // A count and not a notification: RegisterExt hands it to registerBridge, so a new value
    // belongs before it and has to raise it.
    EXT_WEBVIEW_CALLBACK_MAX = 8
};

enum extWebViewError : int32 {
    EXT_WEBVIEW_ERR_NONE = 0,
    // What a null view, address or script gives, and a negative coordinate.
    EXT_WEBVIEW_ERR_PARAM = 1,
    EXT_WEBVIEW_ERR_NOT_FOUND = 4,
    EXT_WEBVIEW_ERR_UNAVAIL = 5,
    EXT_WEBVIEW_ERR_DEVICE = 6,
    EXT_WEBVIEW_ERR_UNSUPPORTED = 7,
    EXT_WEBVIEW_ERR_MEM = 8,
    EXT_WEBVIEW_ERR_ACCESS = 13,
    EXT_WEBVIEW_ERR_CANCELLED = 1001
};

enum extWebViewFlags : int32 { EXT_WEBVIEW_USE_SEPARATE_WINDOW = 1 };

enum extWebViewNavigationCommand : int32 {
    EXT_WEBVIEW_NAVIGATE_BACK = 0,
    EXT_WEBVIEW_NAVIGATE_FORWARD = 1,
    EXT_WEBVIEW_NAVIGATE_RELOAD = 2,
    EXT_WEBVIEW_NAVIGATE_STOP = 3
};

/// Only the first four can be read.
enum extWebViewHandleProperty : int32 {
    // getProperty checks the range from here to EXT_WEBVIEW_TOP, so another readable property
    // needs a value next to these or a change to that check.
    EXT_WEBVIEW_WIDTH = 1,
    EXT_WEBVIEW_HEIGHT = 2,
    EXT_WEBVIEW_LEFT = 3,
    EXT_WEBVIEW_TOP = 4,
    EXT_WEBVIEW_JAVASCRIPT = 5,
    EXT_WEBVIEW_SCROLLING = 11,
    EXT_WEBVIEW_ZOOMING = 12,
    EXT_WEBVIEW_MIN_FONT_SIZE = 13,
    EXT_WEBVIEW_TITLE = 14,
    EXT_WEBVIEW_URL = 15,
    EXT_WEBVIEW_USERAGENT_APPNAME = 16,
    EXT_WEBVIEW_ESTIMATED_PROGRESS = 17,
    EXT_WEBVIEW_IS_SECURE = 18,
    EXT_WEBVIEW_MEDIA = 19,
    EXT_WEBVIEW_PRIVATEMODE = 20,
    EXT_WEBVIEW_INLINEMEDIAPLAYBACK = 21,
    EXT_WEBVIEW_AUTOPLAY = 22,
    EXT_WEBVIEW_DEBUG_ENABLE = 23,
    EXT_WEBVIEW_WINDOWLESS_FRAMERATE = 24,
    EXT_WEBVIEW_WINDOWLESS_TURN_ON = 25
};

/// A handle.
struct extWebView;

using extWebViewCallbackFn = int32 (*)(extWebView* view, void* systemData, void* userData);

/// The slots, in the order in which the host gets them.
struct extWebViewFunctions {
    const char* (*extWebViewGetErrorString)();
    extWebViewError (*extWebViewGetError)();
    // Null when Java answers with the number 0.
    extWebView* (*extWebViewCreate)(s3eBool transparentBackground);
    s3eResult (*extWebViewNavigate)(extWebView* view, const char* url);
    s3eResult (*extWebViewNavigateCmd)(const extWebView* view, extWebViewNavigationCommand cmd);
    s3eResult (*extWebViewCreateModal)(const char* url);
    // Reaches Java under the name extWebViewRelease.
    s3eResult (*extWebViewDestroy)(extWebView* view);
    s3eResult (*extWebViewRegister)(extWebViewCallback cbid, extWebViewCallbackFn fn, void* userData, extWebView* view);
    s3eResult (*extWebViewUnRegister)(extWebViewCallback cbid, extWebViewCallbackFn fn, extWebView* view);
    s3eResult (*extWebViewHide)(extWebView* view);
    s3eResult (*extWebViewShow)(extWebView* view, int x, int y, int w, int h, extWebViewFlags flags);
    s3eResult (*extWebViewClearCache)(extWebView* view);
    s3eResult (*extWebViewSendJavaScript)(extWebView* view, const char* javascript);
    s3eResult (*extWebViewResize)(extWebView* view, int x, int y, int w, int h);
    int32 (*extWebViewGetHandleProperty)(extWebView* view, extWebViewHandleProperty property);
    int32 (*extWebViewSetHandleProperty)(extWebView* view, extWebViewHandleProperty property, int value);
    int32 (*extWebViewGetInt)(extWebView* view, extWebViewHandleProperty property);
    s3eResult (*extWebViewSetInt)(extWebView* view, extWebViewHandleProperty property, int value);
    /// Android offers none of the rest.
    const char* (*extWebViewGetString)(const extWebView* view, extWebViewHandleProperty property);
    // Sets EXT_WEBVIEW_ERR_UNSUPPORTED whatever the arguments are.
    s3eResult (*extWebViewSetString)(const extWebView* view, extWebViewHandleProperty property, const char* value);
    s3eResult (*extWebViewDevToolsShow)(const extWebView* view);
    s3eResult (*extWebViewDevToolsClose)(const extWebView* view);
    s3eBool (*extWebViewIsDevToolsShown)(const extWebView* view);
    s3eResult (*extWebViewNotifyCharEvent)(const extWebView* view, int character, int modifier);
    void (*extWebViewUpdate)();
};
