package com.vantorel.deviceAdapter;

import android.app.Activity;

public final class DeviceAdapter {
    public static String getScreenSafeArea(Activity activity) {
        return activity == null ? "" : "{\"left\":" + activity.notch + "}";
    }

    public static String callDeviceFunction(String function, String data) {
        return function + data;
    }

    private DeviceAdapter() {}
}
