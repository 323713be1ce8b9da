package com.ideaworks3d.marmalade;

import stage.Stage;

public class extFacebook {
    public static extFacebook m_Activity = new extFacebook();

    public Object s3eFBInit(String a, String b) { return Stage.object(a, b); }
    public int s3eFBTerminate(Object a) { return (int) Stage.number(a); }
    public int s3eFBSession_Login(Object a, String[] b) { return (int) Stage.number(a, b); }
    public int s3eFBSession_Logout(Object a) { return (int) Stage.number(a); }
    public boolean s3eFBSession_LoggedIn(Object a) { return Stage.flag(a); }
    public String s3eFBSession_AccessToken(Object a) { return Stage.text(a); }
    public Object s3eFBDialog_WithAction(Object a, String b) { return Stage.object(a, b); }
    public int s3eFBDialog_Delete(Object a) { return (int) Stage.number(a); }
    public int s3eFBDialog_AddParamString(Object a, String b, String c) { return (int) Stage.number(a, b, c); }
    public int s3eFBDialog_AddParamNumber(Object a, String b, long c) { return (int) Stage.number(a, b, c); }
    public int s3eFBDialog_Show(Object a) { return (int) Stage.number(a); }
    public boolean s3eFBDialog_Error(Object a) { return Stage.flag(a); }
    public int s3eFBDialog_ErrorCode(Object a) { return (int) Stage.number(a); }
    public String s3eFBDialog_ErrorString(Object a) { return Stage.text(a); }
    public boolean s3eFBDialog_Complete(Object a) { return Stage.flag(a); }
    public String s3eFBDialog_DidCompleteWithUrl(Object a) { return Stage.text(a); }
    public String s3eFBDialog_DidNotCompleteWithUrl(Object a) { return Stage.text(a); }
    public Object s3eFBRequest_WithMethodName(Object a, String b, String c) { return Stage.object(a, b, c); }
    public Object s3eFBRequest_WithGraphPath(Object a, String b, String c) { return Stage.object(a, b, c); }
    public Object s3eFBRequest_WithURL(Object a, String b, String c) { return Stage.object(a, b, c); }
    public int s3eFBRequest_Delete(Object a) { return (int) Stage.number(a); }
    public int s3eFBRequest_AddParamString(Object a, String b, String c) { return (int) Stage.number(a, b, c); }
    public int s3eFBRequest_AddParamNumber(Object a, String b, long c) { return (int) Stage.number(a, b, c); }
    public int s3eFBRequest_Send(Object a) { return (int) Stage.number(a); }
    public boolean s3eFBRequest_Error(Object a) { return Stage.flag(a); }
    public int s3eFBRequest_ErrorCode(Object a) { return (int) Stage.number(a); }
    public String s3eFBRequest_ErrorString(Object a) { return Stage.text(a); }
    public boolean s3eFBRequest_Complete(Object a) { return Stage.flag(a); }
    public int s3eFBRequest_ResponseType(Object a) { return (int) Stage.number(a); }
    public String s3eFBRequest_ResponseRaw(Object a) { return Stage.text(a); }
    public String s3eFBRequest_ResponseAsString(Object a) { return Stage.text(a); }
    public long s3eFBRequest_ResponseAsNumber(Object a) { return Stage.number(a); }
    public int s3eFBRequest_ResponseArrayCount(Object a) { return (int) Stage.number(a); }
    public String s3eFBRequest_ResponseArrayItemAsString(Object a, int b) { return Stage.text(a, b); }
    public boolean s3eFBRequest_ResponseDictionaryContainsItem(Object a, String b) { return Stage.flag(a, b); }
    public String s3eFBRequest_ResponseDictionaryItemAsString(Object a, String b) { return Stage.text(a, b); }
    public boolean s3eFBAppEvents_Purchase(float a, String b) { return Stage.flag(a, b); }
    public boolean s3eFBAppEvents_Custom(String a, String[] b, String[] c) { return Stage.flag(a, b, c); }
    public int s3eFBSession_ReauthorizeWithReadPermissions(Object a, String[] b) { return (int) Stage.number(a, b); }
    public int s3eFBSession_ReauthorizeWithPublishPermissions(Object a, String[] b) { return (int) Stage.number(a, b); }

    public native void LoginCallback(Object a, boolean b);
    public native void DialogCallback(Object a, int b);
    public native void RequestCallback(Object a, boolean b);
    public native void PermissionsCallback(Object a, boolean b);
}
