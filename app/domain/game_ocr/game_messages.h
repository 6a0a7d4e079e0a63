#pragma once
#include "core/value.h"
#include <QRect>

// Messages between application and host for reading text on the screen. `isValid` checks their
// content.

/// A screen area, relative to the upper left corner of the first screen.
struct GameOcrRegion {
    VALUE(GameOcrRegion)
    FIELD(int, x);
    FIELD(int, y);
    FIELD(int, width);
    FIELD(int, height);

    static GameOcrRegion of(const QRect &rect) {
        return {.x = rect.x(), .y = rect.y(), .width = rect.width(), .height = rect.height()};
    }
    QRect rect() const { return {x, y, width, height}; }
    bool isValid() const {
        const int far = 131072;
        return x >= -far && y >= -far && width >= 8 && width <= 16384 && height >= 8 &&
            height <= 16384 && x + width <= far && y + height <= far;
    }
};

/// The state of the text recognition in the host.
struct GameOcrState {
    VALUE(GameOcrState)
    static constexpr auto kind = "state";
    FIELD(bool, running) = false;  // reads the screen continuously
    FIELD(int, generation) = 0;    // incremented at each start and stop
    FIELD(bool, busy) = false;     // recognizing, or selecting an area
    FIELD(bool, overlayVisible) = false;
    FIELD(bool, shortcutsEnabled) = false;
    FIELD(QString, locale) = "ko";
    FIELD(QString, theme) = "system";
    FIELD(bool, screenPermissionGranted) = false;  // the screen can be captured
    FIELD(bool, seesAllWindows) = true;            // false if native Wayland windows are invisible
    FIELD(bool, gameMissing) = false;              // so the reading waits for its window
    FIELD(bool, textAppearing) = false;            // letter by letter: it isn't whole yet
    OPTIONAL(GameOcrRegion, region);
    OPTIONAL(QString, source);  // "screen" after an area was selected

    bool isValid() const {
        return generation >= 0 && (!source || *source == "screen" || *source == "image");
    }
};

/// Language and theme for all windows.
struct GameOcrLook {
    VALUE(GameOcrLook)
    static constexpr auto kind = "config";
    FIELD(QString, locale) = "ko";
    FIELD(QString, theme) = "system";

    bool isValid() const {
        return QStringList{"ko", "en"}.contains(locale) &&
            QStringList{"system", "light", "dark"}.contains(theme);
    }
};

/// Recognized text or an error.
struct GameOcrResult {
    VALUE(GameOcrResult)
    static constexpr auto kind = "ocr";
    FIELD(QString, status);  // one of those in `isValid`
    FIELD(QString, text);
    FIELD(QString, code);
    FIELD(int, sequence) = 0;
    FIELD(QString, source) = "screen";  // or "image"

    bool isValid() const {
        return QStringList{"ok", "empty", "cancelled", "error", "permission_required"}.contains(
                   status) &&
            text.size() <= 10'000 && sequence >= 0 && (source == "screen" || source == "image");
    }
};

/// A request to look up a word.
struct GameOcrTerm {
    VALUE(GameOcrTerm)
    static constexpr auto kind = "term";
    FIELD(QString, term);

    bool isValid() const { return !term.isEmpty() && term.size() <= 100; }
};

/// A command of the overlay or a shortcut while a game profile is active: "start", "once" or
/// "stop".
struct GameProfileCommand {
    VALUE(GameProfileCommand)
    static constexpr auto kind = "profileCommand";
    FIELD(QString, action);

    bool isValid() const { return QStringList{"start", "once", "stop"}.contains(action); }
};

/// A word found in the text.
struct GameVocabularyRow {
    VALUE(GameVocabularyRow)
    QML_VALUE_TYPE(gameVocabularyRow)
    FIELD(QString, id);
    FIELD(QString, term);
    FIELD(QString, reading);
    FIELD(QString, meaning);
    // or "missing" in the dictionary, "failed" lookup, "saving", "saved"
    FIELD(QString, state) = "ready";

    bool isValid() const {
        return !id.isEmpty() && id.size() <= 100 && !term.isEmpty() && term.size() <= 100 &&
            reading.size() <= 200 && meaning.size() <= 1000 &&
            QStringList{"ready", "missing", "failed", "saving", "saved"}.contains(state);
    }
};

/// A wordbook to add words to.
struct GameVocabularyBook {
    VALUE(GameVocabularyBook)
    QML_VALUE_TYPE(gameVocabularyBook)
    FIELD(QString, id);
    FIELD(QString, name);

    bool isValid() const { return !id.isEmpty() && id.size() <= 100 && name.size() <= 200; }
};

/// The words of the latest text, for all windows.
struct GameVocabularySnapshot {
    VALUE(GameVocabularySnapshot)
    QML_VALUE_TYPE(gameVocabularySnapshot)
    static constexpr auto kind = "vocabulary";
    FIELD(int, sequence) = 0;        // of the `GameOcrResult`
    FIELD(int, revision) = 0;        // incremented with each change
    FIELD(QString, phase) = "idle";  // or "loading", "ready", "error"
    FIELD(QString, code) = "ready";
    FIELD(QString, sourceText);
    OPTIONAL(QString, translationStatus);  // "loading", "ready", "error"
    OPTIONAL(QString, translation);
    FIELD(QList<GameVocabularyRow>, rows);
    FIELD(QList<GameVocabularyBook>, books);
    FIELD(QString, bookId);
    FIELD(QString, bookStatus) = "signedOut";  // or "loading", "ready", "empty", "error"
    FIELD(int, page) = 0;
    FIELD(int, pages) = 1;
    FIELD(int, total) = 0;

    bool isValid() const;
};

/// An action on the words, sent from another window.
struct GameWordAction {
    VALUE(GameWordAction)
    static constexpr auto kind = "wordAction";
    // of the snapshot that it refers to, like `revision`
    FIELD(int, sequence) = 0;
    FIELD(int, revision) = 0;
    // "book", "add", "retry", "retryTranslation", "page", "reloadBooks"
    FIELD(QString, action);
    FIELD(QString, id);         // of the row
    OPTIONAL(QString, bookId);  // target wordbook

    bool isValid() const {
        return sequence >= 0 && revision >= 0 &&
            QStringList{"book", "add", "retry", "retryTranslation", "page", "reloadBooks"}.contains(
                action) &&
            id.size() <= 100 &&
            (!bookId || bookId->isEmpty() || (action == "add" && bookId->size() <= 100));
    }
};
