package com.vantorel.sdk;

import com.vantorel.engine.Engine;

/** An SDK whose logins succeed. */
public final class SDKBaseActivity {
    public static String callSDKFunction(String function, String data) {
        System.out.println("sdk: " + function);
        switch (function) {
            case "sdkInit":
            case "sdkLogin":
                reply(function, "{\"uid\":\"7\"}");
                return "";
            case "getBatteryLevel":
                return "80";
            default:
                return null;
        }
    }

    public static void reply(String function, String data) {
        Engine.sendMessage("SDKMessageReceiver", "OnGameSDKCallback",
                "{\"callbackType\":\"" + function + "\",\"code\":0,\"data\":" + data + "}");
    }

    private SDKBaseActivity() {}
}
