#pragma once
#include "game_note.h"

/// Who reads the game at the moment. Decides what the page offers meanwhile.
struct GameReadingStatus {
    bool hasProfile = false;    // its regions are read, instead of a part of the screen
    bool isPreparing = false;   // the profiles are being loaded
    bool isHostBusy = false;    // with a request of the user
    bool isLive = false;        // continuous reading
    bool isAsking = false;      // the assistant is reading a picture
    bool canAsk = false;        // there is a key, and the user has agreed
    bool asksByItself = false;  // the assistant does the continuous reading
    bool hasPicture = false;    // a region was selected, or an image imported

    /// The user waits for the assistant. Continuous reading doesn't count.
    bool isAsked() const { return isAsking && !isLive; }
    /// Nothing else can be started before the current request has finished.
    bool isLocked() const { return isHostBusy || isAsked(); }
    /// Why the assistant can't be asked to read the current picture, or nothing.
    GameNote::Value askBlock() const;
};
