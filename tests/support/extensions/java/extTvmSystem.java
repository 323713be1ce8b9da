package com.tarvelmont.extensions.extTvmSystem;

import stage.Stage;

public class extTvmSystem {
    public static extTvmSystem instance = new extTvmSystem();

    public boolean extTvmSystemLocalDeviceSynchronizationAvailable() { return Stage.flag(); }
    public void extTvmSystemLoadStepCompleted(int a) { Stage.called(a); }
    public String extTvmSystemAppBundleID() { return Stage.text(); }
    public String extTvmSystemAppInstallReferrer() { return Stage.text(); }
    public void extTvmSystemSetAppStateParam(String a, String b, boolean c) { Stage.called(a, b, c); }
    public void extTvmSystemSetAppStateParamF(String a, float b, boolean c) { Stage.called(a, b, c); }
    public void extTvmSystemSetAppStateParamI(String a, int b, boolean c) { Stage.called(a, b, c); }
    public void extTvmSystemSendError(String a, String b) { Stage.called(a, b); }
    public void extTvmSystemPreventSleep(boolean a) { Stage.called(a); }
    public void extTvmSystemExit() { Stage.called(); }
    public boolean extTvmSystemMakeDirectory(String a) { return Stage.flag(a); }
    public java.util.ArrayList extTvmSystemGetFileListDirectory(String a) { return Stage.list(a); }
    public boolean extTvmSystemFileIsDir(String a) { return Stage.flag(a); }
    public boolean extTvmSystemFileIsFile(String a) { return Stage.flag(a); }
    public int extTvmSystemGetInt(int a) { return (int) Stage.number(a); }
    public String extTvmSystemGetString(int a) { return Stage.text(a); }
    public boolean extTvmSystemCanOpenURL(String a) { return Stage.flag(a); }
    public boolean extTvmSystemOpenURL(String a) { return Stage.flag(a); }
    public boolean extTvmSystemDeleteFile(String a) { return Stage.flag(a); }
    public boolean extTvmSystemDeleteDirectory(String a) { return Stage.flag(a); }
    public boolean extTvmSystemLoadLibrary(String a) { return Stage.flag(a); }
    public void extTvmSystemStartApp(String a, String b, String c, int d, String e, String f, String g, String h, String i) {
        Stage.called(a, b, c, d, e, f, g, h, i);
    }

    public native void extTvmSystemEventCallback(int a, String b);
}
