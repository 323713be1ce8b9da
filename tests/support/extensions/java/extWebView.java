package com.tarvelmont.extensions.extWebView;

import stage.Stage;

public class extWebView {
    public int extWebViewCreate(boolean a) { return (int) Stage.number(a); }
    public int extWebViewNavigate(int a, String b) { return (int) Stage.number(a, b); }
    public int extWebViewCreateModal(String a) { return (int) Stage.number(a); }
    public int extWebViewRelease(int a) { return (int) Stage.number(a); }
    public int extWebViewHide(int a) { return (int) Stage.number(a); }
    public int extWebViewShow(int a, int b, int c, int d, int e) { return (int) Stage.number(a, b, c, d, e); }
    public int extWebViewClearCache(int a) { return (int) Stage.number(a); }
    public int extWebViewSendJavaScript(int a, String b) { return (int) Stage.number(a, b); }
    public int extWebViewResize(int a, int b, int c, int d, int e) { return (int) Stage.number(a, b, c, d, e); }
    public int extWebViewGetHandleProperty(int a, int b) { return (int) Stage.number(a, b); }
    public int extWebViewSetHandleProperty(int a, int b, int c) { return (int) Stage.number(a, b, c); }

    public native boolean extWebViewLoading(int a, String b);
    public native boolean extWebViewLoaded(int a, String b);
    public native void extWebViewFailed(int a, String b);
    public native void extWebViewExec(int a, String b);
}
