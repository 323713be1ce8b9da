package com.zazidezadaz;

import stage.Stage;

public class extChartboost {
    public static extChartboost m_Activity = new extChartboost();

    public void extChartboostSetAppID(String a) { Stage.called(a); }
    public void extChartboostSetAppSignature(String a) { Stage.called(a); }
    public void extChartboostStartSession() { Stage.called(); }
    public void extChartboostRequestAd() { Stage.called(); }
    public void extChartboostCacheInterstitial(String a) { Stage.called(a); }
    public void extChartboostShowInterstitial(String a) { Stage.called(a); }
    public void extChartboostShowRewarded(String a) { Stage.called(a); }
    public void extChartboostCacheRewarded(String a) { Stage.called(a); }
    public void extChartboostCacheMoreApps(String a) { Stage.called(a); }
    public void extChartboostShowMoreApps(String a) { Stage.called(a); }

    public native void extChartboostInitCompleteCallback(int a);
    public native void extChartboostLocationStateChanged(int a, String b, String c);
}
