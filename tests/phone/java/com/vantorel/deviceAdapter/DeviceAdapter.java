package com.vantorel.deviceAdapter;

import android.app.Activity;

public final class DeviceAdapter {
    public static String getScreenSafeArea(Activity activity) {
        return "{\"left\":80,\"right\":0,\"top\":0,\"bottom\":0}";
    }

    public static void callDeviceFunction(String function, String data) {
        System.out.println("device: " + function);
    }

    private DeviceAdapter() {}
}
