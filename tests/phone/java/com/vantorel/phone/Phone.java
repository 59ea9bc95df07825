package com.vantorel.phone;

import android.app.Activity;
import com.vantorel.engine.Engine;
import com.vantorel.sdk.SDKBaseActivity;
import java.io.BufferedReader;
import java.io.InputStreamReader;

/**
 * An application that starts the game as docs/phone.md says, with `runMain` and `sendEvent` in place of SDLActivity. It
 * reads commands from its input: "pause", "resume", "logout" and "quit".
 */
public final class Phone {
    // SDL's numbers of these events.
    private static final int TERMINATING = 0x101;
    private static final int WILL_ENTER_BACKGROUND = 0x103;
    private static final int DID_ENTER_FOREGROUND = 0x106;

    /** Ends the process after the function, with its result. */
    private static native void runMain(String library, String function, String[] arguments);

    private static native void sendEvent(int type);

    /** Arguments: the library of runMain, the game's library, and what the game gets. */
    public static void main(String[] arguments) throws Exception {
        System.load(arguments[0]);
        Engine.currentActivity = new Activity();
        System.load(arguments[1]);
        final String[] forGame = java.util.Arrays.copyOfRange(arguments, 2, arguments.length);
        new Thread(() -> runMain(arguments[1], "main", forGame), "SDLThread").start();
        readCommands();
    }

    private static void readCommands() {
        try (BufferedReader input = new BufferedReader(new InputStreamReader(System.in, "UTF-8"))) {
            for (String line = input.readLine(); line != null; line = input.readLine()) {
                switch (line) {
                    case "pause":
                        sendEvent(WILL_ENTER_BACKGROUND);
                        break;
                    case "resume":
                        sendEvent(DID_ENTER_FOREGROUND);
                        break;
                    case "logout":
                        SDKBaseActivity.reply("sdkLogout", "{}");
                        break;
                    case "quit":
                        sendEvent(TERMINATING);
                        break;
                    default:
                        System.err.println("unknown command: " + line);
                }
            }
        } catch (java.io.IOException error) {
            System.err.println(error);
        }
    }

    private Phone() {}
}
