import stage.Stage;

public class extAdjust {
    public void adjust_Start(String a, String b, String c, String d, double e, boolean f, boolean g, boolean h, String i, String j, String k, boolean l, boolean m, boolean n, boolean o, boolean p, boolean q, boolean r, boolean s, boolean t) {
        Stage.called(a, b, c, d, e, f, g, h, i, j, k, l, m, n, o, p, q, r, s, t);
    }
    public void adjust_TrackEvent(String a, String b, String c, String d, double e, java.util.Map f, java.util.Map g, boolean h) {
        Stage.called(a, b, c, d, e, f, g, h);
    }
    public void adjust_SetEnabled(boolean a) { Stage.called(a); }
    public boolean adjust_IsEnabled() { return Stage.flag(); }
    public void adjust_SetOfflineMode(boolean a) { Stage.called(a); }
    public void adjust_SetReferrer(String a) { Stage.called(a); }
    public void adjust_SetDeviceToken(String a) { Stage.called(a); }
    public void adjust_SendFirstPackages() { Stage.called(); }
    public void adjust_AddSessionCallbackParameter(String a, String b) { Stage.called(a, b); }
    public void adjust_AddSessionPartnerParameter(String a, String b) { Stage.called(a, b); }
    public void adjust_RemoveSessionCallbackParameter(String a) { Stage.called(a); }
    public void adjust_RemoveSessionPartnerParameter(String a) { Stage.called(a); }
    public void adjust_ResetSessionCallbackParameters() { Stage.called(); }
    public void adjust_ResetSessionPartnerParameters() { Stage.called(); }
    public void adjust_GetGoogleAdId() { Stage.called(); }
    public void adjust_GetIdfa() { Stage.called(); }

    public native void attributionCallback(String a);
    public native void eventSuccessCallback(String a);
    public native void eventFailureCallback(String a);
    public native void sessionSuccessCallback(String a);
    public native void sessionFailureCallback(String a);
    public native void deeplinkCallback(String a);
    public native void deferredDeeplinkCallback(String a);
    public native void googleAdIdCallback(String a);
    public native void idfaCallback(String a);
}
