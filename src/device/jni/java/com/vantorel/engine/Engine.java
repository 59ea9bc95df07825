package com.vantorel.engine;

import android.app.Activity;

/** The game, as the Android application around it sees it. */
public final class Engine {
    /** Set by the application before the game starts, and whenever it changes. */
    public static volatile Activity currentActivity;

    /**
     * Calls a method of one of the game's objects, with one text. From any thread; it returns at once, and the
     * game takes the messages in their order.
     */
    public static native void sendMessage(String object, String method, String text);

    private Engine() {}
}
