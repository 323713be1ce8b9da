package com.tarvelmont.extensions.extTvmGoogleMobileAds;

import stage.Stage;

public class extTvmGoogleMobileAds {
    public static extTvmGoogleMobileAds m_Activity = new extTvmGoogleMobileAds();

    public void extTvmGoogleMobileAdsSetup(String[] a, int b) { Stage.called(a, b); }
    public void extTvmGoogleMobileAdsLoadAd(String a) { Stage.called(a); }
    public void s3eTvmGoogleMobileLoadRewardedVideoAd(String a) { Stage.called(a); }
    public void s3eTvmGoogleMobileShowRewardedVideoAd() { Stage.called(); }
    public void s3eTvmGoogleMobileShowInterstitialAd() { Stage.called(); }

    public native void native_AD_CLOSED_CALLBACK();
    public native void native_AD_FAILED_TO_LOAD_CALLBACK();
    public native void native_AD_LEFT_APPLICATION_CALLBACK();
    public native void native_AD_OPENED_CALLBACK();
    public native void native_AD_LOADED_CALLBACK();
    public native void native_REWARDED_CALLBACK();
    public native void native_REWARDED_VIDEO_AD_CLOSED_CALLBACK();
    public native void native_REWARDED_VIDEO_AD_FAILED_TO_LOAD_CALLBACK();
    public native void native_REWARDED_VIDEO_AD_LEFT_APPLICATION_CALLBACK();
    public native void native_REWARDED_VIDEO_AD_LOADED_CALLBACK();
    public native void native_REWARDED_VIDEO_AD_OPENED_CALLBACK();
    public native void native_REWARDED_VIDEO_STARTED_CALLBACK();
    public native void native_REWARDED_VIDEO_FAILED_TO_SHOW_CALLBACK();
}
