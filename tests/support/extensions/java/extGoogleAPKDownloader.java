package com.zazidezadaz.extGoogleAPKDownloader;

import stage.Stage;

public class extGoogleAPKDownloader {
    public static extGoogleAPKDownloader m_Activity = new extGoogleAPKDownloader();

    public void extGoogleAPKDownloaderInitialize(int a, int b, boolean c) { Stage.called(a, b, c); }
    public void extGoogleAPKDownloaderCancelDownload() { Stage.called(); }

    public native void native_onResponseCallback(int a);
    public native void native_onDownloadUpdate(float a);
    public native void native_onDownloadCompleteCallback(String a);
}
