#pragma once
#include "core/value.h"
#include <QRect>

// What the application and its host say to each other about reading the screen. Each value tells
// what it allows.

/// An area of the screen, from the upper left of the first one.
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

/// What the host does at the moment.
struct GameOcrState {
    VALUE(GameOcrState)
    static constexpr auto kind = "state";
    FIELD(bool, running) = false;  // reads the screen again and again
    FIELD(int, generation) = 0;    // grows whenever that begins or ends
    FIELD(bool, busy) = false;     // with one picture, or the choice of the area
    FIELD(bool, overlayVisible) = false;
    FIELD(bool, shortcutsEnabled) = false;
    FIELD(QString, locale) = "ko";
    FIELD(QString, theme) = "system";
    FIELD(bool, screenPermissionGranted) = false;  // the screen can be read at all
    FIELD(bool, seesAllWindows) = true;            // or only those of some programs
    FIELD(bool, gameMissing) = false;              // so the reading waits for its window
    OPTIONAL(GameOcrRegion, region);
    OPTIONAL(QString, source);  // "screen" when an area has just been chosen

    bool isValid() const {
        return generation >= 0 && (!source || *source == "screen" || *source == "image");
    }
};

/// How the instances of the application are to look.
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

/// What was read, or why nothing was.
struct GameOcrResult {
    VALUE(GameOcrResult)
    static constexpr auto kind = "ocr";
    FIELD(QString, status);  // of these below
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

/// A word that somebody wants to have looked up.
struct GameOcrTerm {
    VALUE(GameOcrTerm)
    static constexpr auto kind = "term";
    FIELD(QString, term);

    bool isValid() const { return !term.isEmpty() && term.size() <= 100; }
};

/// What the overlay or a key wants the application to do while it reads by itself: "start", "once"
/// or "stop".
struct GameProfileCommand {
    VALUE(GameProfileCommand)
    static constexpr auto kind = "profileCommand";
    FIELD(QString, action);

    bool isValid() const { return QStringList{"start", "once", "stop"}.contains(action); }
};

/// A word of the text.
struct GameVocabularyRow {
    VALUE(GameVocabularyRow)
    QML_VALUE_TYPE(gameVocabularyRow)
    FIELD(QString, id);
    FIELD(QString, term);
    FIELD(QString, reading);
    FIELD(QString, meaning);
    // or "missing" in the dictionary, "failed" to be looked up, "saving", "saved"
    FIELD(QString, state) = "ready";

    bool isValid() const {
        return !id.isEmpty() && id.size() <= 100 && !term.isEmpty() && term.size() <= 100 &&
            reading.size() <= 200 && meaning.size() <= 1000 &&
            QStringList{"ready", "missing", "failed", "saving", "saved"}.contains(state);
    }
};

/// A wordbook into which words can go.
struct GameVocabularyBook {
    VALUE(GameVocabularyBook)
    QML_VALUE_TYPE(gameVocabularyBook)
    FIELD(QString, id);
    FIELD(QString, name);

    bool isValid() const { return !id.isEmpty() && id.size() <= 100 && name.size() <= 200; }
};

/// The words of the text that was read last, as every window shows them.
struct GameVocabularySnapshot {
    VALUE(GameVocabularySnapshot)
    QML_VALUE_TYPE(gameVocabularySnapshot)
    static constexpr auto kind = "vocabulary";
    FIELD(int, sequence) = 0;        // of the result that they belong to
    FIELD(int, revision) = 0;        // grows with every change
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

/// What the learner does with the words in another window.
struct GameWordAction {
    VALUE(GameWordAction)
    static constexpr auto kind = "wordAction";
    // of the words that it belongs to, as the revision
    FIELD(int, sequence) = 0;
    FIELD(int, revision) = 0;
    // "book", "add", "retry", "retryTranslation", "page", "reloadBooks"
    FIELD(QString, action);
    FIELD(QString, id);         // of the row
    OPTIONAL(QString, bookId);  // where it goes

    bool isValid() const {
        return sequence >= 0 && revision >= 0 &&
            QStringList{"book", "add", "retry", "retryTranslation", "page", "reloadBooks"}.contains(
                action) &&
            id.size() <= 100 &&
            (!bookId || bookId->isEmpty() || (action == "add" && bookId->size() <= 100));
    }
};
