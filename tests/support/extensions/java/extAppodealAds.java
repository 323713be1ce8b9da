package com.tarvelmont.extAppodealAds;

import stage.Stage;

public class extAppodealAds {
    public void s3eAppodealInitialize(String a, int b) { Stage.called(a, b); }
    public boolean s3eAppodealShow(int a) { return Stage.flag(a); }
    public void s3eAppodealConfirm(int a) { Stage.called(a); }
    public void s3eAppodealHide(int a) { Stage.called(a); }
    public void s3eAppodealCache(int a) { Stage.called(a); }
    public boolean s3eAppodealIsLoaded(int a) { return Stage.flag(a); }
    public boolean s3eAppodealIsPrecache(int a) { return Stage.flag(a); }
    public void s3eAppodealSetAutoCache(int a, boolean b) { Stage.called(a, b); }
    public void s3eAppodealSetOnLoadedTriggerBoth(int a, boolean b) { Stage.called(a, b); }
    public void s3eAppodealDisableNetwork(String a) { Stage.called(a); }
    public void s3eAppodealDisableLocationCheck() { Stage.called(); }
    public void s3eAppodealDisableWriteExternalStorageCheck() { Stage.called(); }
    public void s3eAppodealSetTesting(boolean a) { Stage.called(a); }

    public native void nativeCallback(int a);
}
