package android.app;

public class Activity {
    public int notch = 30;
}
