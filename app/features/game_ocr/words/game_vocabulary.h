#pragma once
#include "core/rows.h"
#include "core/view_model.h"
#include "domain/game_ocr/game_messages.h"
#include "features/game_ocr/game_note.h"
#include <QMetaEnum>

/// State of a lookup.
namespace GamePhase {
Q_NAMESPACE
QML_ELEMENT
enum Value { Idle, Loading, Ready, Empty, Error, SignedOut };
Q_ENUM_NS(Value)
}  // namespace GamePhase

/// State of a word.
namespace GameWordState {
Q_NAMESPACE
QML_ELEMENT
enum Value { Ready, Missing, Failed, Saving, Saved };
Q_ENUM_NS(Value)
}  // namespace GameWordState

/// Converts names of enum values, which messages write as "signedOut".
template <class Enum>
int valueNamed(QString name) {
    if (!name.isEmpty()) name[0] = name[0].toUpper();
    return QMetaEnum::fromType<Enum>().keyToValue(qPrintable(name));
}

/// A row of the word list, identified by its index, so that new text updates the rows instead of
/// replacing them.
struct GameWordPlace {
    VALUE(GameWordPlace)
    QML_VALUE_TYPE(gameWordPlace)
    FIELD(QString, place);
    FIELD(GameVocabularyRow, word);
    FIELD(int, state) = GameWordState::Ready;
};

/// The words of the recognized text, as windows display them.
class GameVocabulary : public ViewModel {
    QML_CREATED_IN_CPP
    Q_PROPERTY(GameVocabularySnapshot state READ state NOTIFY changed FINAL)
    Q_PROPERTY(RowModel *words READ words CONSTANT FINAL)
    Q_PROPERTY(int phase READ phase NOTIFY changed FINAL)
    Q_PROPERTY(int note READ note NOTIFY changed FINAL)
    Q_PROPERTY(int bookPhase READ bookPhase NOTIFY changed FINAL)
    Q_PROPERTY(int translationPhase READ translationPhase NOTIFY changed FINAL)
    Q_PROPERTY(bool incomplete READ isIncomplete NOTIFY changed FINAL)
public:
    const GameVocabularySnapshot &state() const { return state_; }
    RowModel *words() { return &words_; }
    int phase() const { return valueNamed<GamePhase::Value>(state_.phase); }
    GameNote::Value note() const { return noteOf(state_.code); }
    int bookPhase() const { return valueNamed<GamePhase::Value>(state_.bookStatus); }
    int translationPhase() const {
        return valueNamed<GamePhase::Value>(state_.translationStatus.value_or("idle"));
    }
    /// Whether a retry may find more words.
    bool isIncomplete() const {
        return phase() == GamePhase::Error ||
            std::ranges::count(state_.rows, "failed", &GameVocabularyRow::state);
    }
    /// Executes a `GameWordAction` on the displayed words.
    Q_INVOKABLE void act(
        const QString &action, const QString &id = {}, const QString &bookId = {}) {
        perform({.sequence = state_.sequence,
            .revision = state_.revision,
            .action = action,
            .id = id,
            .bookId = nonEmpty(bookId)});
    }

protected:
    GameVocabulary() : ViewModel(Ready) {}
    virtual void perform(const GameWordAction &action) = 0;
    void show(GameVocabularySnapshot next, const QList<GameVocabularyRow> &words) {
        state_ = std::move(next);
        QList<GameWordPlace> places;
        for (const GameVocabularyRow &word : words)
            places += {.place = QString::number(places.size()),
                .word = word,
                .state = valueNamed<GameWordState::Value>(word.state)};
        words_.show(places);
        emit changed();
    }

private:
    GameVocabularySnapshot state_;
    Rows<GameWordPlace> words_{this, &GameWordPlace::place};
};
