import stage.Stage;

public class extGameCircle {
    public void extGameCircleInitialize(int a) { Stage.called(a); }
    public void extGameCircleTerminate() { Stage.called(); }
    public boolean extGameCircleIsReady() { return Stage.flag(); }
    public void extGameCircleShowSignInPage() { Stage.called(); }
    public void extGameCircleGetPlayerAlias() { Stage.called(); }
    public void extGameCircleGetPlayerID() { Stage.called(); }
    public void extGameCircleShowAchievementsOverlay() { Stage.called(); }
    public void extGameCircleUpdateAchievementProgress(String a, int b) { Stage.called(a, b); }
    public void extGameCircleGetAllAchievements() { Stage.called(); }
    public void extGameCircleGetAchievement(String a) { Stage.called(a); }
    public void extGameCircleSetPopUpLocation(int a) { Stage.called(a); }
    public void extGameCircleShowLeaderboardOverlay(String a) { Stage.called(a); }
    public void extGameCircleGetLeaderboardsList() { Stage.called(); }
    public void extGameCircleSubmitScore(String a, int b) { Stage.called(a, b); }
    public void extGameCircleGetScores(String a, int b) { Stage.called(a, b); }
    public void extGameCircleGetLocalPlayerScore(String a, int b) { Stage.called(a, b); }
    public void extGameCircleWhispersyncFlush() { Stage.called(); }
    public void extGameCircleWhispersyncSynchronize() { Stage.called(); }
    public void extGameCircleWhispersyncGetKeys(int a) { Stage.called(a); }
    public void extGameCircleWhispersyncSetAccumulatingNumber(String a, double b) { Stage.called(a, b); }
    public void extGameCircleWhispersyncSetHighestNumber(String a, double b) { Stage.called(a, b); }
    public void extGameCircleWhispersyncSetHighNumberList(String a, double b) { Stage.called(a, b); }
    public void extGameCircleWhispersyncSetLatestNumber(String a, double b) { Stage.called(a, b); }
    public void extGameCircleWhispersyncSetLatestNumberList(String a, double b) { Stage.called(a, b); }
    public void extGameCircleWhispersyncSetLatestString(String a, String b) { Stage.called(a, b); }
    public void extGameCircleWhispersyncSetLatestStringList(String a, String b) { Stage.called(a, b); }
    public void extGameCircleWhispersyncSetLowestNumber(String a, double b) { Stage.called(a, b); }
    public void extGameCircleWhispersyncSetLowNumberList(String a, double b) { Stage.called(a, b); }
    public void extGameCircleWhispersyncSetStringSet(String a, String b) { Stage.called(a, b); }
    public double extGameCircleWhispersyncGetAccumulatingNumber(String a) { return Stage.number(a); }
    public double extGameCircleWhispersyncGetHighestNumber(String a) { return Stage.number(a); }
    public double extGameCircleWhispersyncGetLatestNumber(String a) { return Stage.number(a); }
    public String extGameCircleWhispersyncGetLatestString(String a) { return Stage.text(a); }
    public double extGameCircleWhispersyncGetLowestNumber(String a) { return Stage.number(a); }
    public void extGameCircleWhispersyncGetHighNumberList(String a) { Stage.called(a); }
    public void extGameCircleWhispersyncGetLatestNumberList(String a) { Stage.called(a); }
    public void extGameCircleWhispersyncGetLatestStringList(String a) { Stage.called(a); }
    public void extGameCircleWhispersyncGetLowNumberList(String a) { Stage.called(a); }
    public void extGameCircleWhispersyncGetStringSet(String a) { Stage.called(a); }

    public native void native_INITIALIZATION(int a);
    public native void native_WHISPERSYNC_STATUS(int a);
    public native void native_GET_PLAYER_ALIAS(String a);
    public native void native_GET_PLAYER_ID(String a);
    public native void native_ACHIEVEMENTS_OVERLAY(int a);
    public native void native_ACHIEVEMENT_UPDATE_PROGRESS(int a, boolean b);
    public native void native_GET_ACHIEVEMENTS(String[] a, String[] b, String[] c, String[] d, int[] e, int[] f, float[] g, String[] h, boolean[] i, boolean[] j);
    public native void native_LEADERBOARDS_OVERLAY(int a);
    public native void native_GET_LEADERBOARS(String[] a, String[] b, String[] c, String[] d);
    public native void native_LEADERBOAR_SUBMIT_SCORE(boolean[] a, int[] b);
    public native void native_LEADERBOARD_GET_SCORES(int[] a, int[] b, String[] c);
    public native void native_LEADERBOAR_LOCAL_PLAYER_SCORE(int a, int b);
    public native void native_WHISPERSYNC_KEYS(String[] a);
    public native void native_WHISPERSYNC_GOT_NUMBER_LIST(double[] a, int b);
    public native void native_WHISPERSYNC_GOT_STRING_LIST(String[] a, int b);
}
