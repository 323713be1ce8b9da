package com.ideaworks3d.marmalade.extTvmAdColony;

import stage.Stage;

public class extTvmAdColony {
    public static extTvmAdColony sInstance = new extTvmAdColony();

    public void extTvmAdColonyConfigure(String a, String b, String[] c) { Stage.called(a, b, c); }
    public void extTvmAdColonyLoadAd(String a) { Stage.called(a); }
    public void extTvmAdColonyShowAd(String a) { Stage.called(a); }

    public native void native_INIT_RESULT(int a, String b);
    public native void native_ZONE_STATE_CHANGED(int a, String b, String c);
}
