package com.ideaworks3d.marmalade.extgoogleplaygames;

import stage.Stage;

public class extGooglePlayGamesActivity {
    public static extGooglePlayGamesActivity m_Activity = new extGooglePlayGamesActivity();

    public static class ProxyPlayer {
        public String playerId, displayName, iconImageUrl, hiResImageUrl, data;
        public int score;
        public boolean installed;
    }

    public static class ProxyNativeRequest {
        public String id, senderId, receiverId, data;
        public int type, recipientStatus;
        public long creationTimestamp, expirationTimestamp;
        public boolean isConsumed;
    }

    public static class FitResult {
        public long timeSeconds;
        public int steps;
    }

    public int s3eGPGInitialize(boolean a, int b) { return (int) Stage.number(a, b); }
    public void s3eGPGDeInitialize() { Stage.called(); }
    public void s3eGPGUnlockAchievement(String a) { Stage.called(a); }
    public void s3eGPGUnlockIncrementalAchievement(String a, int b) { Stage.called(a, b); }
    public void s3eGPGShowAchievementsUI() { Stage.called(); }
    public void s3eGPGSubmitLeaderboardScore(String a, int b, String c) { Stage.called(a, b, c); }
    public void s3eGPGShowLeaderboardUI(String a) { Stage.called(a); }
    public boolean s3eGPGIsSignedIn() { return Stage.flag(); }
    public void s3eGPGShowAllLeaderBoardsUI() { Stage.called(); }
    public void s3eGPGShareOnWall(String a, String b) { Stage.called(a, b); }
    public void s3eGPGCloudSave(int a, String b) { Stage.called(a, b); }
    public void s3eGPGCloudLoad(int a) { Stage.called(a); }
    public void s3eGPGCloudDelete(int a) { Stage.called(a); }
    public void s3eGPGCloudResolve(int a, String b, String c) { Stage.called(a, b, c); }
    public void s3eGPGGetMe(String a) { Stage.called(a); }
    public void s3eGPGGetFriends(String a) { Stage.called(a); }
    public void s3eGPGGetInvitableFriends(int a) { Stage.called(a); }
    public void s3eGPGGetRequests() { Stage.called(); }
    public void s3eGPGPostRequest(int a, String b, String c, String d) { Stage.called(a, b, c, d); }
    public void s3eGPGDeleteRequest(String a) { Stage.called(a); }
    public boolean s3eGPGInstalled() { return Stage.flag(); }
    public void s3eGPGShowSettingsUI() { Stage.called(); }
    public void s3eGPGLogEvent(String a) { Stage.called(a); }
    public boolean s3eGPGFitnessAvailable() { return Stage.flag(); }
    public void s3eGPGFitnessDataRequest(int a) { Stage.called(a); }
    public void s3eGPGRegisterCallback() { Stage.called(); }
    public void s3eGPGUnRegisterCallback() { Stage.called(); }

    public native void native_INITIALIZATION(int a, String b);
    public native void native_CLOUD(int a, int b, int c, String d, String e, String f);
    public native void native_PLAYERS(int a, int b, ProxyPlayer[] c);
    public native void native_REQUESTS(int a, int b, ProxyNativeRequest[] c);
    public native void native_FITNESS_DATA(FitResult[] a);
}
