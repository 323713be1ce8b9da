import stage.Stage;

public class extAndroidAppirater {
    public int AppiraterInit(String a, String b, String c, String d, String e, boolean f, int g, int h, int i) {
        return (int) Stage.number(a, b, c, d, e, f, g, h, i);
    }
    public int AppiraterEventOccured() { return (int) Stage.number(); }

    public native void native_onButtonClickCallback(int a);
}
