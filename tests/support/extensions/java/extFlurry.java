import stage.Stage;

public class extFlurry {
    public void extFlurryStart(String a) { Stage.called(a); }
    public void extFlurryEndSession() { Stage.called(); }
    public void extFlurrySetCrashReportingEnabled(boolean a) { Stage.called(a); }
    public void extFlurryLogEvent(String a, boolean b) { Stage.called(a, b); }
    public void extFlurryLogEventParams(String a, String[] b, String[] c, boolean d) { Stage.called(a, b, c, d); }
    public void extFlurryEndTimedEvent(String a) { Stage.called(a); }
    public void extFlurryLogError(String a, String b) { Stage.called(a, b); }
    public void extFlurrySetUserID(String a) { Stage.called(a); }
    public void extFlurrySetUserAge(int a) { Stage.called(a); }
    public void extFlurrySetUserGender(boolean a) { Stage.called(a); }
    public void extFlurrySetLocation() { Stage.called(); }
    public void extFlurrySetSessionReportOnClose() { Stage.called(); }
    public void extFlurrySetSessionReportOnPause() { Stage.called(); }
    public void extFlurryAppCircleEnable() { Stage.called(); }
    public void extFlurrySetDefaultText(String a) { Stage.called(a); }
    public void extFlurryShowAdBanner(boolean a) { Stage.called(a); }
    public void extFlurryShowOfferWall() { Stage.called(); }
    public void s3eDebugAdEnabled(boolean a) { Stage.called(a); }
    public void extFlurryShowAd(String a, int b) { Stage.called(a, b); }
    public void extFlurryShowAdInterstitial(String a, boolean b) { Stage.called(a, b); }
    public void extFlurryHideAd(String a) { Stage.called(a); }
    public void extFlurryHideAllAds() { Stage.called(); }

    public native void native_CALLBACK_BANNER_FAILED();
    public native void native_CALLBACK_BANNER_CLICKED();
    public native void native_INTERSTITIAL_FAILED(int a);
    public native void native_INTERSTITIAL_CLICKED();
    public native void native_INTERSTITIAL_DISPLAY();
    public native void native_INTERSTITIAL_REWARDED();
    public native void native_INTERSTITIAL_CLOSED();
}
