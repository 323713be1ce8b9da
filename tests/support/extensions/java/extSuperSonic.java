package com.tarvelmont.extensions;

import stage.Stage;

public class extSuperSonic {
    public static extSuperSonic sInstance = new extSuperSonic();

    public void extSuperSonicStartSession() { Stage.called(); }
    public boolean extSuperSonicIsRewardedVideoAwalable() { return Stage.flag(); }
    public void extSuperSonicShowRewardedVideo() { Stage.called(); }
    public boolean extSuperSonicIsInterstitialAwalable() { return Stage.flag(); }
    public void extSuperSonicShowInterstitial() { Stage.called(); }
    public void extSuperSonicSetAppId(String a) { Stage.called(a); }
    public void extSuperSonicSetPlacement(String a) { Stage.called(a); }

    public native void native_SESSION_STARTED();
    public native void native_REWARDED_VIDEO_INIT_FAIL();
    public native void native_REWARDED_VIDEO_OPENED();
    public native void native_REWARDED_VIDEO_CLOSED();
    public native void native_REWARDED_VIDEO_START();
    public native void native_REWARDED_VIDEO_END();
    public native void native_REWARDED_VIDEO_REWARDED();
    public native void native_REWARDED_VIDEO_AVAILABILITY_CHANGED(boolean a);
    public native void native_INTERSTITIAL_INIT_FAIL();
    public native void native_INTERSTITIAL_SHOW_SUCCESS();
    public native void native_INTERSTITIAL_SHOW_FAIL();
    public native void native_INTERSTITIAL_AD_CLICKED();
    public native void native_INTERSTITIAL_AD_CLOSED();
    public native void native_INTERSTITIAL_AVAILABILITY_CHANGED(boolean a);
}
