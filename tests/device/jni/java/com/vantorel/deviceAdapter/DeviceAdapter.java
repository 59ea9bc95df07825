package com.vantorel.deviceAdapter;

import android.app.Activity;
import com.vantorel.engine.Engine;

public final class DeviceAdapter {
    public static String getScreenSafeArea(Activity activity) {
        return activity == null ? "" : "{\"left\":" + activity.notch + "}";
    }

    public static void callDeviceFunction(String function, String data) {
        if (data.isEmpty()) throw new IllegalArgumentException();
        Engine.sendMessage("receiver", function, data);
    }

    private DeviceAdapter() {}
}
