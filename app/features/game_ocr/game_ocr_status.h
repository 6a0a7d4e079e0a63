#pragma once
#include "game_note.h"

/// What is currently recognizing text. Determines the notices and actions of the page.
struct GameOcrStatus {
    bool hasProfile = false;     // regions of a game profile, instead of a screen area
    bool isPreparing = false;    // profiles are loading
    bool isHostBusy = false;     // with a request of the user
    bool isLive = false;         // continuous recognition
    bool isAsking = false;       // the language model is processing an image
    bool canAsk = false;         // there is an API key and a consent
    bool asksByItself = false;   // the language model does the continuous recognition
    bool hasPicture = false;     // a region was selected, or an image imported
    bool isReadable = true;      // the screen of this desktop
    bool isTextMissing = false;  // in what was recognized last

    // What each part reports
    GameNote::Value profileNote = GameNote::None, assistantNote = GameNote::None;
    GameNote::Value hostNote = GameNote::Ready, lookupNote = GameNote::Ready;

    /// The user is waiting for the language model. Continuous recognition doesn't count.
    bool isAsked() const { return isAsking && !isLive; }
    /// No other request can start before the current one has finished.
    bool isLocked() const { return isHostBusy || isAsked(); }
    /// About the recognition.
    GameNote::Value note() const;
    /// About the words, or why there are none.
    GameNote::Value wordsNote() const;
    /// Why the language model can't recognize the current image, or nothing.
    GameNote::Value askBlock() const;
};
