import stage.Stage;

public class extAndroidSystemUI {
    public void extAndroidSystemUISetVisibility(int a, boolean b) { Stage.called(a, b); }
}
