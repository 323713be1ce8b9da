package com.tarvelmont.extensions.extNotifications;

import stage.Stage;

public class extNotifications {
    public int extNotificationsGetLaunchNotification() { return (int) Stage.number(); }
    public int extNotificationsGetScheduleSize() { return (int) Stage.number(); }
    public void extNotificationsCreate(String a, String b, String c, long d, int e, String f) {
        Stage.called(a, b, c, d, e, f);
    }
    public int extNotificationsErase(String a, String b) { return (int) Stage.number(a, b); }
    public void extNotificationsSetAppBadge(short a) { Stage.called(a); }
    public void extNotificationsTerminate() { Stage.called(); }
}
