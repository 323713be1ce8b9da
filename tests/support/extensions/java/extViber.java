package com.ideaworks3d.marmalade.extViber;

import stage.Stage;

public class extViber {
    public static extViber sInstance = new extViber();

    public static class extViberResponse {
        public String m_data, m_id, m_from, m_to, m_message;
    }

    public void extViberAutorize(String a, String b, String c) { Stage.called(a, b, c); }
    public void extViberCheckInitURL() { Stage.called(); }

    public native void extViberRequestCallback(String a);
    public native void extViberGiftRequestCallback(extViberResponse a);
}
