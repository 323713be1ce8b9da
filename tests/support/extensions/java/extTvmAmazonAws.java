package com.tarvelmont.amazonaws;

import stage.Stage;

public class extTvmAmazonAws {
    public void extTvmAmazonAwsAnalyticsSendEvent(extTvmAmazonAwsEvent a) { Stage.called(a); }
    public void extTvmAmazonAwsAnalyticsStart(String a, String b) { Stage.called(a, b); }
    public void extTvmAmazonAwsStartMessaging(boolean a) { Stage.called(a); }
    public String extTvmAmazonAwsGetToken() { return Stage.text(); }

    public native void ext_TVMAMAZONAWS_TOKEN_RECIEVED_CALLBACK(String a);
    public native void ext_TVMAMAZONAWS_MESSAGE_RECIEVED_CALLBACK(String a, String b, String c);
    public native void ext_TVMAMAZONAWS_APP_LAUNCHED_WITH_DATA_CALLBACK(String a);
}
