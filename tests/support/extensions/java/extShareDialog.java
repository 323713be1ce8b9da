package com.tarvelmont.extensions.extShareDialog;

import stage.Stage;

public class extShareDialog {
    public void showShareDialog(String a, String b, String c) { Stage.called(a, b, c); }
}
