package com.ideaworks3d.marmalade.extVK;

import stage.Stage;

public class extVK {
    public static extVK sInstance = new extVK();

    public static class extVKResponse {
        public String m_data, m_id, m_from, m_to, m_message;
    }

    public void extVKAutorize(String[] a) { Stage.called((Object) a); }
    public void extVKCheckInitURL() { Stage.called(); }
    public void extVKInitSDK(int a) { Stage.called(a); }
    public void extVKSendRequest(String a, String b, String c) { Stage.called(a, b, c); }
    public void extVKLogout() { Stage.called(); }

    public native void extVKRequestCallback(String a);
    public native void extVKGiftRequestCallback(extVKResponse a);
    public native void extVKInfoRequestCallback(String a);
    public native void extVKInfoRequestErrorCallback(String a);
}
