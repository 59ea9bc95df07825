package com.vantorel.sdk;

import com.vantorel.engine.Engine;

/** An application's SDK that answers as its function's name says. */
public final class SDKBaseActivity {
    public static String callSDKFunction(String function, String data) throws InterruptedException {
        switch (function) {
            case "echo":
                return data;
            case "fail":
                throw new IllegalStateException(data);
            case "sdkLogin":
                final Thread replies = new Thread(() -> reply(data));
                replies.start();
                replies.join();
                return "asked";
            default:
                return null;
        }
    }

    private static void reply(String data) {
        for (int i = 0; i < 3; ++i) {
            Engine.sendMessage("SDKMessageReceiver", "OnGameSDKCallback",
                    "{\"callbackType\":\"onSdkLogin\",\"code\":" + i + ",\"data\":{\"name\":\"" + data + "\"}}");
        }
    }

    private SDKBaseActivity() {}
}
